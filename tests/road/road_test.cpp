// A new player who does what the tutorial says: a script with a real finger, against the game server in the
// same process, with the clock running as fast as the machine allows.
#include <malloc.h>

#include <iostream>

#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/stages/stage_system.h"
#include "client/stages/story_set_system.h"
#include "engine/scene/model.h"
#include "engine/system/preferences.h"
#include "tests/tutorial/pupil.h"

using namespace VelGame;

// What there is of everything that could pile up.
struct Load {
  size_t objects, routines, tweens, listeners, bytes;
};

class Road : public Pupil {
 protected:
  Road() { enemies = true; }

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

  static const MemGamePlay::DragonList& Team() {
    return GamePlayScene::Instance->memData->playerSupDragonList;
  }
  int32_t Best() { return server.State().player().mapmaxstagenum(0) + 1; }
  // Meshes come and go with the waves, a megabyte each, which would hide what stays.
  size_t BytesBesideMeshes() const {
    std::set<const engine::Mesh*> meshes;
    for (const auto& model : world->Root().FindAllBelow<engine::Model>(true))
      if (model->Shape()) meshes.insert(model->Shape().get());
    engine::Model::ForgetUnusedMeshes();
    size_t bytes = mallinfo2().uordblks + mallinfo2().hblkhd;
    const auto leaveOut = [&](const auto& list) { bytes -= std::span(list).size_bytes(); };
    for (const auto* mesh : meshes) {
      for (const auto* shape : {&mesh->near, &mesh->far}) leaveOut(shape->vertices), leaveOut(shape->indices);
      for (const auto& clip : mesh->clips) leaveOut(clip.keys);
    }
    return bytes;
  }
  Load Weigh() const {
    const auto& scene = *GamePlayScene::Instance;
    return {world->ObjectCount(), engine::RoutineCount(), engine::TweenCount(),
            DataSystem::Instance().memPlayer->ListenerCount() + scene.memData->ListenerCount() +
                StageSystem::Instance().memData->ListenerCount(),
            BytesBesideMeshes()};
  }
};

TEST_F(Road, LeadsFromTheFirstTapToTheEndOfTheTutorial) {
  const double start = Calendar();
  Begin();

  // The same on another device, whose player wants to know.
  engine::Preferences::SetInt("EnterStorySet", 1);
  Launch();
  Reach("StorySetScene");
  HearTheStory();
  Reach("GamePlayScene");

  // Two hatches and one merge don't get far.
  ASSERT_TRUE(PlayUntil([&] { return Step() > 1; }, 1));
  Await("DlgFailureStage", 600);

  ASSERT_TRUE(PlayUntil([&] { return Best() >= 10; }, 30)) << "the first boss";
  ASSERT_TRUE(PlayUntil([&] { return Step() > 15 && GamePlayScene::Guide->CanBeginGuide(); }, 30));
  EXPECT_TRUE(followed.contains("TEXT_LESSON_SCROLL_BEGIN"));
  EXPECT_EQ(Sent<Msg::ActiveMergeScroll>(), 1) << "he begins no scroll unless a lesson tells him to";
  const size_t team = Team().size();
  ASSERT_THAT(team, testing::AnyOf(1u, 2u));
  const int32_t dragon = Team()[0]->stData->id(), cell = Team()[0]->GridId == 4 ? 3 : 4;
  DragAt(Place(GamePlayScene::Instance->Dragon->GetDragonUI(Team()[0])),
         Place(GamePlayScene::Instance->supDragonGrid->gridList[size_t(cell)]));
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
  ASSERT_EQ(Team().size(), team);
  EXPECT_TRUE(std::ranges::any_of(
      Team(), [&](auto& one) { return one->stData->id() == dragon && one->GridId == cell; }));

  ASSERT_TRUE(PlayUntil([&] { return Best() >= 30; }, 60));
  std::cout << "Stage 30 was won after " << int(Calendar() - day - start) / 60 << " minutes.\n";

  // To the end of the tutorial nothing piles up but what a larger team needs.
  std::map<size_t, std::vector<Load>> byTeam;
  while (!IsTaught()) {
    ASSERT_LT(Calendar(), start + day + 3 * hour) << "still at step " << Step() << " and stage " << Best();
    PlayUntil([] { return false; }, 0.5f);
    byTeam[Team().size()].push_back(Weigh());
  }
  std::cout << "The tutorial was over after " << int(Calendar() - day - start) / 60 << " minutes.\n";
  ExpectAllUnlocked();
  for (auto& [team, loads] : byTeam) {
    if (loads.size() < 8) continue;
    SCOPED_TRACE("a team of " + std::to_string(team));
    const auto least = [&](size_t from, size_t to, size_t Load::* what) {
      size_t found = loads[from].*what;
      for (size_t i = from; i < to; ++i) found = std::min(found, loads[i].*what);
      return double(found);
    };
    const size_t half = loads.size() / 2;
    for (auto& [what, name, limit] : {std::tuple(&Load::objects, "objects", 1.15),
                                      {&Load::routines, "routines", 1.5},
                                      {&Load::tweens, "tweens", 3.},
                                      {&Load::listeners, "listeners", 1.},
                                      {&Load::bytes, "bytes", 1.06}})
      EXPECT_LE(least(half, loads.size(), what), limit * least(0, half, what)) << name;
  }
}
