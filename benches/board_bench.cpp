/*
 * Measures the whole play scene in a fight, first as bare ticks and then drawn in a window.
 * FullBoard sets up the player's stage, loads the scene, adds enemies and checks that the fight is
 * really going on. DrawnBoard puts a window around it, after DrawingCores has limited the
 * processor cores, and adds the map. Both Enter methods must succeed before a figure starts its
 * loop; a failure ends the figure with a message. The drawn figures report wall time, processor
 * time, draw calls or graphics memory.
 */
#include <sched.h>

#include <cstdlib>
#include <ctime>

#include "benches/bench.h"
#include "client/battle/scenes/npc_controller.h"
#include "client/battle/weapons/bullet_object_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "engine/draw/window.h"
#include "engine/objects/scene.h"
#include "engine/scene/display.h"
#include "engine/scene/material.h"

using namespace VelGame;

namespace {

// The whole play scene with its frame around it: 12 little and 6 super dragons fire at 8 enemies that don't
// fall.
struct FullBoard {
  engine::World world;
  engine::Ref<GamePlayScene> scene;

  // Empty when everybody is there, else what is missing.
  std::string Enter() {
    DataSystem::Instance().memPlayer->unlockTypes.clear();  // no merging by itself
    // The stage is written before the scene is loaded, as the scene takes its 18 dragons from the
    // player's data.
    auto& stage = DataSystem::Instance().memPlayer->extInfo;
    stage.Clear();
    const auto place = [](auto& entry, int id, int cell) {
      entry.set_id(id);
      entry.set_gridindex(cell);
    };
    // Twelve dragons over nine ids: cells 0 to 8 get the ids 1 to 9, and cells 9 to 11 get 1 to 3
    // again.
    for (int i = 0; i < 12; ++i) place(*stage.add_stagelitdragons(), i % 9 + 1, i);
    constexpr int supers[] = {32, 35, 41, 46, 51, 54};
    for (int i = 0; i < 6; ++i) place(*stage.add_stagesupdragons(), supers[i], i);

    engine::Scenes::Get().Load("GamePlayScene");
    for (int i = 0; i < 3; ++i) world.Tick();
    scene = GamePlayScene::Instance;
    // Switched off so that the eight enemies made below are the whole other side; one more would
    // break the count of 26.
    scene->object().Find<NPCController>()->SetEnabled(false);
    constexpr int64_t immortal = int64_t(1) << 60;
    for (int i = 0; i < 8; ++i) {
      const auto enemy = scene->memData->CreateNPCDragonEvent(1004, "", 1, 0, 0, nullptr);
      enemy->nowHp = enemy->nowMaxHp = immortal;
      scene->Dragon->GetDragonUI(enemy)->SetUIPos({150 + 240 * (i % 4), 1650 + 250 * (i / 4), 0});
    }
    for (auto& dragon : scene->memData->playerDragonList) dragon->nowHp = dragon->nowMaxHp = immortal;
    for (int i = 0; i < 300; ++i) world.Tick();
    // 12 little dragons, 6 supers and 8 enemies make 26.
    if (scene->Dragon->All().size() != 26) return "not everybody is there";
    size_t flying = 0;
    for (auto& bullet : world.Root().FindAllBelow<BulletObjectController>()) flying += bullet->IsFlying();
    return flying < 20 ? "only " + std::to_string(flying) + " bullets fly" : "";
  }
};

// Lets the processor draw, and leaves this process so many of its cores.
struct DrawingCores {
  explicit DrawingCores(int count) {
    cpu_set_t all, few;
    CPU_ZERO(&few);
    sched_getaffinity(0, sizeof all, &all);
    // Takes the first cores that this process may use: from 4, 5, 6 and 7, a count of 2 leaves 4
    // and 5. If fewer are allowed than asked for, it takes those there are.
    for (int core = 0; core < CPU_SETSIZE && CPU_COUNT(&few) < count; ++core)
      if (CPU_ISSET(core, &all)) CPU_SET(core, &few);
    // Threads started later inherit this set, so it has to be in place before the window and its
    // driver start theirs.
    sched_setaffinity(0, sizeof few, &few);
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
  }
};

// The same over its map, in a window of 540 x 1200.
struct DrawnBoard {
  DrawingCores cores;  // before the window asks for its driver
  engine::Window window;
  // Declared after the window, so its world is destroyed while the window still exists.
  FullBoard board;

  explicit DrawnBoard(int coreCount = 1) : cores(coreCount) {}

  bool Enter(benchmark::State& state, int32_t quality) {
    if (const std::string missing = board.Enter(); !missing.empty()) {
      state.SkipWithError(missing.c_str());
      return false;
    }
    // 0 is full quality and gives the models the shader "Standard"; the figures for the lower one
    // pass 1.
    engine::Display::quality = quality;
    engine::Material::Find("model")->SetShader(quality ? "Unlit/Texture" : "Standard");
    engine::Scenes::Get().LoadAdditive("CanyonScene");
    // Ten frames are drawn before the measurement, so first-time work in them doesn't count.
    for (int i = 0; i < 10; ++i) Frame();
    return true;
  }
  void Frame() { window.Frame(board.world); }
};

}  // namespace

FIGURE("frame of a full board: 18 dragons firing", 2) {
  FullBoard board;
  if (const std::string missing = board.Enter(); !missing.empty())
    return state.SkipWithError(missing.c_str());
  for (auto _ : state) board.world.Tick();
}

FIGURE("the same drawn on one thread, at the lower quality", 55) {
  DrawnBoard drawn;
  if (!drawn.Enter(state, 1)) return;
  const std::clock_t start = std::clock();
  for (auto _ : state) drawn.Frame();
  // std::clock adds up the processor time of all threads in the process, so work that the driver
  // gives to threads of its own counts too. For example, 0.9 s over 20 frames gives 45 ms. As a
  // counter, it takes the place of the wall time in the report.
  state.counters["ms"] = double(std::clock() - start) / CLOCKS_PER_SEC * 1000 / double(state.iterations());
}

FIGURE("the same drawn on two cores, at full quality", 33) {
  DrawnBoard drawn(2);
  if (!drawn.Enter(state, 0)) return;
  for (auto _ : state) drawn.Frame();
}

FIGURE("the same: draws in a frame", 60) {
  DrawnBoard drawn;
  if (!drawn.Enter(state, 1)) return;
  for (auto _ : state) drawn.Frame();
  // Read once after the loop, so it tells of the state after the last frame.
  state.counters["draws"] = drawn.window.DrawCount();
}

FIGURE("graphics memory of the play scene, at full quality", 64) {
  DrawnBoard drawn;
  if (!drawn.Enter(state, 0)) return;
  for (auto _ : state) drawn.Frame();
  state.counters["MB"] = double(drawn.window.GraphicsBytes()) / 1e6;
}
