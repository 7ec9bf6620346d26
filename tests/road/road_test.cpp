// The first hour of play: a scripted player with a real finger, against the game server in the same process,
// with the clock running as fast as the machine allows.
#include <malloc.h>

#include <atomic>

#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/hud/panel_game_play_top_info.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/stages/stage_result_dialogs.h"
#include "client/stages/stage_system.h"
#include "client/stages/story_set_system.h"
#include "client/ui/panel_dialog_controller.h"
#include "engine/system/clock.h"
#include "tests/startup/start.h"

static std::atomic<double> gameTime = 1.8e9;  // the calendar of the server and of the client

// What there is of everything that could pile up.
struct Load {
  size_t objects, routines, tweens, listeners, bytes;
};

class Road : public Start {
 protected:
  Road() : Start(InGameTime()) {
    engine::Clock::Replace([] { return gameTime.load(); });
  }
  ~Road() override { engine::Clock::Replace(nullptr); }
  static server::GameServer::Options InGameTime() {
    auto options = WithTables();
    options.clock = [] { return gameTime.load(); };
    return options;
  }
  void Begin() {
    StartProgram();
    GameServerConfig::mySeverConfig->PingTimeout = 1000;  // less than a second of real time
  }

  // A frame isn't shorter than the way to the server and back.
  void Frame() {
    const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(300);
    world->Tick();
    gameTime = gameTime + engine::World::stepLength;
    std::this_thread::sleep_until(next);
  }
  void Run(float seconds) {
    for (float passed = 0; passed < seconds; passed += engine::World::stepLength) Frame();
  }
  template <class F>
  bool Await(F done, float seconds = 60) {
    for (float passed = 0; passed < seconds && !done(); passed += engine::World::stepLength) Frame();
    return done();
  }
  bool Arrives(const std::string& scene) {
    return Await([&] { return engine::Scenes::Get().ActiveName() == scene; });
  }

  // --- the finger ---
  void Touch(engine::Object& object) {
    const engine::Vec2 middle(object.WorldPosition());
    engine::Pointer::Get().Press(middle);
    engine::Pointer::Get().Release(middle);
    Frame();
  }
  void Drag(engine::Object& from, engine::Object& to) {
    const engine::Vec2 start(from.WorldPosition()), end(to.WorldPosition());
    engine::Pointer::Get().Press(start);
    for (int step = 1; step <= 4; ++step) engine::Pointer::Get().Move(glm::mix(start, end, float(step) / 4));
    Frame();
    engine::Pointer::Get().Release(end);
    Frame();
  }

  // --- what a player does ---
  void HearTheStory() {
    const auto listen = [&] {
      for (int line = 0; line < 3; ++line) {
        Run(1);
        Tap("Canvas/Taps");
      }
    };
    listen();
    ASSERT_TRUE(Await([] { return StorySetSystem::Instance().memStorySet->shotId == 3; }, 300));
    listen();
  }
  void CloseDialogs() {
    for (auto& dialog : UISystem::Instance().panelDlg->GetOpenDlgArr({"DlgNewRecord", "DlgPassStage"})) {
      const auto lost = dialog->object().Find<DlgFailureStage>();
      losses += bool(lost);
      if (const auto button = lost ? lost->ContinueBtn : dialog->btnClose) Touch(button->object());
    }
  }
  void MergeOrHatch() {
    const auto& scene = *GamePlayScene::Instance;
    const auto& little = scene.memData->playerLitDragonList;
    for (size_t i = 0; i < little.size(); ++i)
      for (size_t j = i + 1; j < little.size(); ++j) {
        if (little[i]->toDel || little[j]->toDel || little[i]->stData->step() != little[j]->stData->step())
          continue;
        const auto from = scene.Dragon->GetDragonUI(little[i]), to = scene.Dragon->GetDragonUI(little[j]);
        if (from && to && from->IsTouch() && to->IsTouch()) return Drag(from->object(), to->object());
      }
    if (scene.memData->IsCanHatch(false, false)) Touch(scene.btnEgg->imageTouch->object());
  }
  template <class F>
  bool PlayUntil(F done, float minutes) {
    for (const double end = gameTime + minutes * 60; gameTime < end && !done();) {
      CloseDialogs();
      const auto& top = *GamePlayScene::Instance->uiTopGPInfo;
      if (top.challengeBoss->IsActive()) Touch(top.challengeBossBtn->object());
      MergeOrHatch();
      Run(0.5f);
    }
    return done();
  }

  static const MemGamePlay::DragonList& Team() {
    return GamePlayScene::Instance->memData->playerSupDragonList;
  }
  int32_t Best() { return server.State().player().mapmaxstagenum(0) + 1; }
  Load Weigh() const {
    const auto& scene = *GamePlayScene::Instance;
    return {world->ObjectCount(), engine::RoutineCount(), engine::TweenCount(),
            DataSystem::Instance().memPlayer->ListenerCount() + scene.memData->ListenerCount() +
                StageSystem::Instance().memData->ListenerCount(),
            mallinfo2().uordblks};
  }

  int losses = 0;
};

TEST_F(Road, LeadsFromTheFirstTapThroughAnHourOfPlay) {
  constexpr double hour = 3600, day = 24 * hour;
  const double start = gameTime;
  Begin();
  Run(2);
  Tap("Canvas/Consent/Question/Panel/Ok");
  ASSERT_TRUE(Arrives("StorySetScene"));
  Run(1);
  Tap("Canvas/Skip");
  ASSERT_TRUE(Arrives("GamePlayScene"));

  // The same on another device, whose player wants to know.
  engine::Preferences::SetInt("EnterStorySet", 1);
  Begin();
  ASSERT_TRUE(Arrives("StorySetScene"));
  HearTheStory();
  ASSERT_TRUE(Arrives("GamePlayScene"));

  // One little dragon alone doesn't get far.
  Run(2);
  Touch(GamePlayScene::Instance->btnEgg->imageTouch->object());
  ASSERT_TRUE(Await([&] { return CloseDialogs(), losses > 0; }, 600));

  ASSERT_TRUE(PlayUntil([&] { return Best() >= 10; }, 30)) << "the first boss";
  ASSERT_TRUE(
      PlayUntil([&] { return !Team().empty() && GamePlayScene::Instance->Dragon->EnterDragonNum == 0; }, 30));
  const int32_t dragon = Team()[0]->stData->id(), cell = Team()[0]->GridId == 4 ? 3 : 4;
  Run(1);
  Drag(GamePlayScene::Instance->Dragon->GetDragonUI(Team()[0])->object(),
       *GamePlayScene::Instance->supDragonGrid->gridList[size_t(cell)]);
  EXPECT_EQ(Team()[0]->GridId, cell);
  Run(1);

  // Tomorrow everything is where it was.
  const int32_t stage = StageSystem::Instance().memData->StageNum;
  const size_t little = GamePlayScene::Instance->memData->playerLitDragonList.size();
  Begin();
  gameTime = gameTime + day;
  ASSERT_TRUE(Arrives("GamePlayScene"));
  Run(1);
  EXPECT_EQ(StageSystem::Instance().memData->StageNum, stage);
  EXPECT_EQ(GamePlayScene::Instance->memData->playerLitDragonList.size(), little);
  ASSERT_EQ(Team().size(), 1u);
  EXPECT_EQ(Team()[0]->stData->id(), dragon);
  EXPECT_EQ(Team()[0]->GridId, cell);

  ASSERT_TRUE(PlayUntil([&] { return Best() >= 30; }, 60));
  std::cout << "Stage 30 was won after " << int(gameTime - day - start) / 60 << " minutes.\n";

  // To the end of the hour nothing piles up but what a larger team needs.
  std::map<size_t, std::vector<Load>> byTeam;
  while (gameTime < start + day + hour) {
    PlayUntil([] { return false; }, 0.5f);
    byTeam[Team().size()].push_back(Weigh());
  }
  for (auto& [team, loads] : byTeam) {
    if (loads.size() < 8) continue;
    SCOPED_TRACE("a team of " + std::to_string(team));
    const auto least = [&](size_t from, size_t to, size_t Load::* what) {
      size_t found = loads[from].*what;
      for (size_t i = from; i < to; ++i) found = std::min(found, loads[i].*what);
      return double(found);
    };
    const size_t half = loads.size() / 2;
    for (auto& [what, name, limit] :
         {std::tuple(&Load::objects, "objects", 1.15),
          {&Load::routines, "routines", 1.5},
          {&Load::tweens, "tweens", 3.},
          {&Load::listeners, "listeners", 1.},
          {&Load::bytes, "bytes", 1.06}})  // later stages bring models of their own
      EXPECT_LE(least(half, loads.size(), what), limit * least(0, half, what)) << name;
  }
}
