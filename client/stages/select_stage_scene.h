// The scene in which a player chooses a map.
#pragma once
#include "client/startup/game_main_scene.h"

namespace VelGame {

// Hands over to the loading scene.
class SelectStageScene : public engine::Component {
  COMPONENT(SelectStageScene)
 public:
  // Set by whoever loads the scene.
  static inline std::shared_ptr<GameMainScene::GameMainLoginMsgData> LoadData;

 protected:
  void OnStarted() override;
};

}  // namespace VelGame
