/*
 * On creation, loads a test map if there is no connection, and switches on the one of three
 * backdrops that fits sceneType.
 */
#include "client/board/scenery/map_controller.h"

#include "client/data/dragon_system.h"
#include "client/net/client_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

void MapController::OnCreated() {
  if (ClientSystem::Instance().Connected()) return;
  sceneName = testSceneName;
  // Additive, so that the scene which holds this object stays loaded. Without a test name
  // sceneName ends up empty and nothing is loaded.
  if (!sceneName.empty()) engine::Scenes::Get().LoadAdditive(sceneName);
}

void FightBackdrop::OnCreated() {
  using enum DragonSystem::DragonSceneType;
  const auto scene = DragonSystem::Instance().sceneType;
  tower->SetActive(scene == BattleScene);
  arena->SetActive(scene == ArenaScene);
  elsewhere->SetActive(scene != BattleScene && scene != ArenaScene);
}

FIELDS(MapController, testSceneName)
FIELDS(FightBackdrop, tower, arena, elsewhere)

}  // namespace VelGame
