// What each tool does.
#include <sstream>
#include <thread>

#include "client/battle/scenes/fight_scene.h"
#include "client/battle/scenes/movers.h"
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/mem_stage_chapter.h"
#include "client/devtools/game_play_demo1_scene.h"
#include "client/devtools/overlays.h"
#include "engine/system/files.h"
#include "platform/stand_ins.h"
#include "tests/devtools/dev_scene.h"

namespace VelGame {
namespace {

using engine::Files;
using testing::ElementsAre, testing::HasSubstr, testing::Not;

// Reads the ids in list order, so a test can compare a team with ElementsAre, which checks number
// and order together.
std::vector<int32_t> Ids(const MemGamePlay::DragonList& dragons) {
  std::vector<int32_t> ids;
  for (const auto& dragon : dragons) ids.push_back(dragon->stData->id());
  return ids;
}
// Follows the live table without a look, so a scene that sets one up has to be started first.
MemGamePlay& Table() { return *MemGamePlay::live; }

// --- the designer's hooks ---

TEST_F(DevScene, ADesignersTeamsFightWithHisCurves) {
  StartIn("DesignerScene");
  EXPECT_THAT(Ids(Table().npcDragonList), ElementsAre(24, 26, 28, 29));
  // The bonus on top of 8122 is 4000 while the scene's curves apply and 400 once their controller
  // is gone, which is what tells the two apart below.
  EXPECT_NEAR(DragonFormula::GetPlayerDragonHp(2, 2, 0), 8122 + 4000, 1);

  FightScene::live->Dragon->SetDragonFire(false);
  Run(4);
  Tap("Tools/Info");
  // The front dragon of the supporting list is taken by reference to the shared object, so its
  // nowHp can be read again after the tap.
  const auto dragon = Table().playerSupDragonList[0];
  const int64_t before = dragon->nowHp;
  Tap(FightScene::live->Dragon->GetDragonUI(dragon)->object().FindBelow("Hurt"));
  EXPECT_EQ(dragon->nowHp, before - 10);

  // Destruction waits for the end of a frame, so the formula may only be asked again after Frame.
  engine::Destroy(At("DesignerCtrl"));
  Frame();
  EXPECT_NEAR(DragonFormula::GetPlayerDragonHp(2, 2, 0), 8122 + 400, 1);
}

TEST_F(DevScene, TheDrawersEggHatchesEveryAppearance) {
  StartIn("EggDebugScene");
  GamePlayScene::Instance->uiMergeView->btnEgg->HatchEgg();
  // All three share id 25, so ids alone cannot show that they differ. The assertion also fixes the
  // length, and the loop below then runs three times.
  ASSERT_THAT(Ids(Table().playerSupDragonList), ElementsAre(25, 25, 25));
  // The counter is raised before it is compared, so the dragons must have the indices 1, 2 and 3
  // in list order.
  for (int32_t appearance = 0; const auto& dragon : Table().playerSupDragonList)
    EXPECT_EQ(GamePlayScene::Instance->Dragon->GetPlayerDragonUIIdx(dragon, 3), ++appearance);
}

// --- the panels ---

TEST_F(DevScene, ThePanelSaysWhatTheEggHatches) {
  StartIn("DebugScene");
  // The dialog is closed once and opened again through the menu, so that the way into it is
  // covered too.
  Tap("DlgDebug/Close");
  Tap("Tools/Entry");
  Tap("Menu/Open/Button");
  Tap("Menu/=调试");
  Tap("HatchTab");
  Tap("Hatch/Debug");
  Tap("Hatch/Apply");
  Look("debug_hatch");
  EXPECT_THAT(Alerts(), ElementsAre("孵化龙调试信息更新"));
  Tap("DlgDebug/Close");
  // The egg is tapped only after the settings were applied and the dialog is out of the way.
  Tap(GamePlayScene::Instance->btnEgg);
  ASSERT_THAT(Ids(Table().playerSupDragonList), ElementsAre(25));
  EXPECT_EQ(Table().playerSupDragonList[0]->nowStar, 5);
  EXPECT_EQ(Table().playerSupDragonList[0]->nowBreakLv, 260);
  // No HatchEgg message has gone out, so the dragon came from the panel's settings and not from a
  // request.
  EXPECT_EQ(Sent<Msg::HatchEgg>(), 0);
}

// The fields are applied one after another. The good EggCD before the bad Step is kept, and 3
// typed there is stored as 300.
TEST_F(DevScene, ThePanelSetsEggsUpToTheFirstThingThatIsNoNumber) {
  StartIn("DebugScene");
  Tap("EggsTab");
  Type("Eggs/EggCD", "3");
  Type("Eggs/Step", "x");
  Look("debug_eggs");
  // An expected error has to be announced before the tap that causes it.
  ExpectError("Step needs a whole number");
  Tap("Eggs/Ok");
  EXPECT_EQ(Player().GetRes(EPlayerResType::EggCD), 300);
  // Values outside the range are drawn to its ends: 0 becomes 1 and 12 becomes 10. Typing also
  // replaces the x left in the field.
  for (const auto& [typed, step] : {std::pair{"0", 1}, {"12", 10}}) {
    Type("Eggs/Step", typed);
    Tap("Eggs/Ok");
    EXPECT_EQ(GameCfg::MaxDragonStep, step);
  }
}

TEST_F(DevScene, ThePanelBeginsAStageWithAnotherTeam) {
  BeRich();
  enemies = true;
  StartIn("DebugScene");
  Tap("Stage/Begin");
  Tap("Stage/Begin");
  Tap("DlgDebug/Close");  // to watch
  Run(2);
  EXPECT_EQ(MemStageChapter::running->StageNum, 24);
  EXPECT_THAT(Ids(Table().playerSupDragonList), ElementsAre(23, 25, 32));
  // The enemies have to be there before the end of the stage is awaited. The second wait gets a
  // limit of 200, as it spans the whole fight.
  RunUntil([] { return !Table().npcDragonList.empty(); });
  RunUntil([] { return MemStageChapter::running->StageNum != 24; }, 200);
}

TEST_F(DevScene, NoLessonCoversTheToolsOfANewAccount) {
  BeNewcomer();
  // The consent is written before the scene starts, so that the start already finds it.
  Files::WriteSafely(Files::DataFolder() + "/consent", "yes\n");
  StartIn("DebugScene");
  Run(3);
  Tap("DlgDebug/Close");
  // The dialog is gone only if the tap reached its button, so nothing lay over it.
  EXPECT_FALSE(Sees("DlgDebug"));
}

// --- the printers ---

std::vector<std::string> Printed(const std::string& name) {
  // A file that is not there reads as no lines, and the size checks of the caller then report it.
  std::istringstream text(Files::Read(Files::DataFolder() + "/SteamPrint/" + name).value_or(""));
  std::vector<std::string> lines;
  for (std::string line; std::getline(text, line);) lines.push_back(line);
  return lines;
}
// Reads the number right behind the word, which has to be in the line. Whatever follows the number
// is ignored, and text that is no number throws.
double After(const std::string& line, const std::string& word) {
  return std::stod(line.substr(line.find(word) + word.size()));
}

TEST_F(DevScene, ThePrintersWriteTheirFiles) {
  StartIn("BalanceScene");
  // All printers run before any file is read, since the count of 18 covers the output of the three
  // together.
  for (const char* printer : {"Tools/Bosses", "Tools/Tower", "Tools/Levels"}) Tap(printer);
  const auto bosses = Printed("boss战斗力.txt"), floors = Printed("挑战塔信息3");
  const auto levels = Printed(TableText("TEXT_QUALITY_1") + "_3星");
  EXPECT_EQ(Files::List(Files::DataFolder() + "/SteamPrint").size(), 18u);
  // These sizes are asserted, because the first line of each list is read afterwards.
  ASSERT_EQ(bosses.size(), 100u);
  ASSERT_EQ(floors.size(), 200u);
  ASSERT_EQ(levels.size(), 99u);
  // Floor 401: six heroes of levels 238 to 262, whose breaks and fifth star make them 1.9 times as strong.
  EXPECT_NEAR(After(floors[0], "是:"), 715'787, 20);
  // Stage 10 by hand: a boss and four small ones, of 13,324.55 and 875.52 defence, each with 24.914 DPS.
  EXPECT_NEAR(After(levels[0], "敌人Defense="), 16826.6, 0.1);
  // The defence is 13,324.55 + 4 * 875.52 = 16,826.63. Two hundredths of it are 336.53, and half
  // the DPS of five enemies is 62.29, so about 398.82 is expected.
  EXPECT_NEAR(After(bosses[0], "是:"), 16826.6 * 0.02 + 5 * 24.914 * 0.5, 0.01);
}

// --- the overlays ---

TEST_F(DevScene, TheLogOverlayKeepsThirtyLines) {
  StartIn("OverlayScene");
  for (int line = 1; line <= 30; ++line) Zero::GUILog::Show("line " + std::to_string(line) + ".");
  Zero::GUIDeviceInfo::Show();
  Look("overlays");
  Tap("GUILog");
  EXPECT_FALSE(Sees("GUILog"));
  Zero::GUILog::Show("new");
  EXPECT_THAT(Text("GUILog"),
              testing::AllOf(testing::StartsWith("new\nline 30."), Not(HasSubstr("line 1."))));
  Zero::GUILog::Clear();
  Run(2);
  EXPECT_EQ(Text("GUIDeviceInfo"), "FPS:30");
}

TEST_F(DevScene, AnErrorOnAnotherThreadOpensTheLogWindow) {
  StartIn("OverlayScene");
  engine::Log::Warning("only a warning");
  Frame();
  EXPECT_FALSE(Sees("Log/Panel"));
  ExpectError("from afar");
  // The join makes sure that the error is logged before the checks. The window still stays shut
  // until the main thread runs its next frame.
  std::thread([] { engine::Log::Error("from afar"); }).join();
  EXPECT_FALSE(Sees("Log/Panel"));
  Frame();
  EXPECT_THAT(Text("Log/Panel"), HasSubstr("from afar"));
}

// --- the prototype and the trials ---

TEST_F(DevScene, TheSnakesTailMergesAndFollowsItsHead) {
  StartIn("GamePlayScene2");
  // Two of a kind become the next one, so seven eggs give 4 + 2 + 1, which is one dragon each of
  // the ids 3, 2 and 1.
  for (int i = 0; i < 7; ++i) Tap("Canvas/Egg");
  Run(3);
  const auto snake = GamePlayDemo1Scene::Instance;
  ASSERT_THAT(Ids(snake->litDragon), ElementsAre(3, 2, 1));
  // The last of the tail is watched, because it moves only if the whole chain passes the movement
  // on.
  const auto last = GamePlayScene::Instance->Dragon->GetDragonUI(snake->litDragon.back());
  const Vec2 before = Middle(last);
  PressAt({200, 300});
  MoveTo({200, 300}, {400, 1000}, 60);
  Release();
  Look("snake");
  EXPECT_GT(Middle(last).y, before.y + 50);
  Tap("Reset");
  Run(0.2f);
  // Instance is asked again, as the pointer taken above dates from before the reset.
  EXPECT_THAT(GamePlayDemo1Scene::Instance->litDragon, testing::IsEmpty());
}

TEST_F(DevScene, AClickIsTracedIntoTheWorld) {
  StartIn("Click3DScene");
  // The flower's place is projected through the camera, so the tap meets it wherever the view puts
  // it.
  TapAt(Vec2(engine::Camera::Main()->WorldToScreen(At("Peony").WorldPosition())));
  TapAt({20, 1000});
  Frame();
  EXPECT_THAT(Text("Log"), testing::ContainsRegex("Click Object:Peony.*Click Null"));
}

TEST_F(DevScene, TheHundredthContactRemovesTheDragon) {
  StartIn("TestCollisionScene");
  Tap("Buttons/Bullet");
  Run(3);
  EXPECT_TRUE(Sees("Target"));
  // The target has to outlive three seconds and be gone half a second later, so both a contact too
  // few and one too many would show.
  Run(0.5f);
  EXPECT_FALSE(Sees("Target"));
}

TEST_F(DevScene, BothServicesSignIn) {
  auto& services = platform::OutsideServices::Get();
  auto games = std::make_unique<platform::StandInGames>();
  games->accepts = true;
  games->userName = "Ruby";
  services.games = std::move(games);
  StartIn("GamesSignInScene");
  Tap("SignIn");
  EXPECT_EQ(Text("Info"), "登录成功 Ruby");
  Tap("=登出");
  EXPECT_FALSE(services.games->IsSignedIn());
  services.games = std::make_unique<platform::StandInGames>();

  StartIn("SocialSignInScene");
  // The cast to a reference throws if another kind of service is in place. The reference ends with
  // the replacement at the bottom of this test.
  auto& social = dynamic_cast<platform::StandInSocial&>(*services.social);
  social.userId = "7";
  Tap("SignIn");
  EXPECT_EQ(Text("User"), "text:7\npermission=   public_profile  permission=   email  ");
  social.showGame(false);
  // While the service covers the game, the clock stands still.
  EXPECT_EQ(world->clock.scale, 0);
  services.social = std::make_unique<platform::StandInSocial>();
}

TEST_F(DevScene, SkillsAreCastInTheirScene) {
  StartIn("SkillScene");
  for (const char* effect : {"flames_effect", "storm_effect", "frost_effect", "guard_effect"}) {
    // Each effect is awaited in turn, so the list has to keep the order in which the scene casts
    // them.
    Await(effect, 10);
    Look(effect);
  }
}

}  // namespace
}  // namespace VelGame
