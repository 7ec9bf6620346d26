// The scripted player, who keeps count of the scenes that he passes.
#pragma once
#include "client/net/game_server_config.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/touch_controller.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "tests/support/player.h"

using namespace VelGame;

class Start : public PlayTest {
 protected:
  std::vector<std::string> visited;  // since the program's start

  void OnLaunch() override {
    visited.clear();
    engine::Scenes::Get().activeChanged.Add(
        world->Root(), [this](const std::string&, const std::string& to) { visited.push_back(to); });
  }
  std::string Alert() {  // the newest since the last look
    const auto alerts = Alerts();
    return alerts.empty() ? "" : alerts.back();
  }
};
