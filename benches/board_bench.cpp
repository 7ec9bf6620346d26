#include "benches/bench.h"
#include "client/battle/bullet_object_controller.h"
#include "client/battle/npc_controller.h"
#include "client/board/game_play_scene.h"
#include "client/board/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "engine/objects/scene.h"

using namespace VelGame;

// The whole play scene with its frame around it: 12 little and 6 super dragons fire at 8 enemies that don't
// fall.
FIGURE("frame of a full board: 18 dragons firing", 2) {
  engine::World world;
  DataSystem::Instance().memPlayer->unlockTypes.clear();  // no merging by itself
  auto& stage = DataSystem::Instance().memPlayer->extInfo;
  stage.Clear();
  const auto place = [](auto& entry, int id, int cell) {
    entry.set_id(id);
    entry.set_gridindex(cell);
  };
  for (int i = 0; i < 12; ++i) place(*stage.add_stagelitdragons(), i % 9 + 1, i);
  constexpr int supers[] = {32, 35, 41, 46, 51, 54};
  for (int i = 0; i < 6; ++i) place(*stage.add_stagesupdragons(), supers[i], i);

  engine::Scenes::Get().Load("GamePlayScene");
  for (int i = 0; i < 3; ++i) world.Tick();
  const auto scene = GamePlayScene::Instance;
  scene->object().Find<NPCController>()->SetEnabled(false);
  constexpr int64_t immortal = int64_t(1) << 60;
  for (int i = 0; i < 8; ++i) {
    const auto enemy = scene->memData->CreateNPCDragonEvent(1004, "", 1, 0, 0, nullptr);
    enemy->nowHp = enemy->nowMaxHp = immortal;
    scene->Dragon->GetDragonUI(enemy)->SetUIPos({150 + 240 * (i % 4), 1600 + 250 * (i / 4), 0});
  }
  for (auto& dragon : scene->memData->playerDragonList) dragon->nowHp = dragon->nowMaxHp = immortal;
  for (int i = 0; i < 300; ++i) world.Tick();
  if (scene->Dragon->All().size() != 26) return state.SkipWithError("not everybody is there");
  size_t flying = 0;
  for (auto& bullet : world.Root().FindAllBelow<BulletObjectController>()) flying += bullet->IsFlying();
  if (flying < 20) return state.SkipWithError(("only " + std::to_string(flying) + " bullets fly").c_str());
  for (auto _ : state) world.Tick();
}
