// The first hour of play: a scripted player with a real finger, against the game server in the same process,
// with the clock running as fast as the machine allows.
#include <malloc.h>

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
#include "client/ui/ui_system.h"
#include "engine/system/preferences.h"
#include "tests/support/player.h"

using namespace VelGame;

// What there is of everything that could pile up.
struct Load {
  size_t objects, routines, tweens, listeners, bytes;
};

class Road : public PlayTest {
 protected:
  Road() { enemies = true; }

  // Whatever lies in front: in a fight, things come and go.
  void Touch(engine::Object& object) { TapAt(Vec2(object.WorldPosition())); }
  void Drag(engine::Object& from, engine::Object& to) {
    DragAt(Vec2(from.WorldPosition()), Vec2(to.WorldPosition()));
  }

  // --- what a player does ---
  void HearTheStory() {
    const auto listen = [&] {
      for (int line = 0; line < 3; ++line) {
        Run(1);
        Tap("Taps");
      }
    };
    listen();
    RunUntil([] { return StorySetSystem::Instance().memStorySet->shotId == 3; }, 300);
    listen();
  }
  void TapDialogsAway() {
    for (auto& dialog : UISystem::Instance().panelDlg->GetOpenDlgArr({"DlgNewRecord", "DlgPassStage"})) {
      const auto lost = dialog->object().Find<DlgFailureStage>();
      losses += bool(lost);
      if (dialog->Name() == "DlgGetNewDragon") Touch(dialog->object());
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
    for (const double end = Calendar() + minutes * 60; Calendar() < end && !done();) {
      TapDialogsAway();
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
  const double start = Calendar();
  BeNewcomer();
  Launch();
  Run(2);
  Tap("Consent/Question/Panel/Ok");
  Reach("StorySetScene");
  Run(1);
  Tap("Skip");
  Reach("GamePlayScene");

  // The same on another device, whose player wants to know.
  engine::Preferences::SetInt("EnterStorySet", 1);
  Launch();
  Reach("StorySetScene");
  HearTheStory();
  Reach("GamePlayScene");

  // One little dragon alone doesn't get far.
  Run(2);
  Touch(GamePlayScene::Instance->btnEgg->imageTouch->object());
  RunUntil([&] { return TapDialogsAway(), losses > 0; }, 600);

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
  Launch();
  Skip(day);
  Reach("GamePlayScene");
  Run(1);
  EXPECT_EQ(StageSystem::Instance().memData->StageNum, stage);
  EXPECT_EQ(GamePlayScene::Instance->memData->playerLitDragonList.size(), little);
  ASSERT_EQ(Team().size(), 1u);
  EXPECT_EQ(Team()[0]->stData->id(), dragon);
  EXPECT_EQ(Team()[0]->GridId, cell);

  ASSERT_TRUE(PlayUntil([&] { return Best() >= 30; }, 60));
  std::cout << "Stage 30 was won after " << int(Calendar() - day - start) / 60 << " minutes.\n";

  // To the end of the hour nothing piles up but what a larger team needs.
  std::map<size_t, std::vector<Load>> byTeam;
  while (Calendar() < start + day + hour) {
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
