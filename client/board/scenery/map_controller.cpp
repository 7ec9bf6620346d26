#include "client/board/scenery/map_controller.h"

#include "client/net/client_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

void MapController::OnCreated() {
  if (ClientSystem::Instance().Connected()) return;
  sceneName = testSceneName;
  if (!sceneName.empty()) engine::Scenes::Get().LoadAdditive(sceneName);
}

FIELDS(MapController, testSceneName)

}  // namespace VelGame
