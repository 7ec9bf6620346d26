#pragma once
#include "client/devtools/scene_starter.h"
#include "client/net/game_server_config.h"
#include "engine/objects/scene.h"
#include "tests/support/player.h"

namespace VelGame {

// Starts as ./play --scene does.
class DevScene : public PlayTest {
 protected:
  void StartIn(const std::string& file) {
    LaunchEmpty();
    scene = engine::Scenes::BuildAsleep(file)->name;
    ASSERT_TRUE(StartInScene(file));
    engine::Scenes::Get().AfterFrame();
    if (const auto address = GameServerConfig::mySeverConfig) {
      address->ip = "127.0.0.1";
      address->port = server.Port();
    }
    Reach(scene);
    Run(0.7f);
    CloseDialogs();
  }

  std::string scene;  // a variant bears the name of another
};

}  // namespace VelGame
