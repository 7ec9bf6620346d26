// What the tests of the start share: the program without a window, against a game server in the same process.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <thread>

#include "client/net/game_server_config.h"
#include "client/ui/dlg_locked_screen.h"
#include "client/ui/panel_alert_controller.h"
#include "client/ui/touch_controller.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/system/files.h"
#include "engine/system/preferences.h"
#include "engine/ui/pointer.h"
#include "server/game_server.h"

using namespace VelGame;

class Start : public testing::Test {
 protected:
  static server::GameServer::Options WithTables() {
    server::GameServer::Options options;
    const char* baked = std::getenv("BAKED_FOLDER");
    options.tables = std::string(baked ? baked : BAKED_FOLDER) + "/Config";
    return options;
  }
  explicit Start(server::GameServer::Options options = WithTables()) : server(std::move(options)) {}
  server::GameServer server;
  std::unique_ptr<engine::World> world;
  std::vector<std::string> visited;  // scenes, since the program's start

  void SetUp() override {
    const auto folder = std::filesystem::temp_directory_path() / ("start" + std::to_string(getpid()));
    std::filesystem::remove_all(folder);
    engine::Files::SetDataFolder(folder);
    engine::Preferences::DeleteAll();
  }
  void TearDown() override {
    world.reset();
    std::filesystem::remove_all(engine::Files::DataFolder());
  }

  // The player has agreed and has seen the story.
  void AsKnownPlayer() {
    engine::Files::WriteSafely(engine::Files::DataFolder() + "/consent", "yes\n");
    engine::Files::WriteSafely(engine::Files::DataFolder() + "/UserSetting.cfg", "a-test_1\n");
    engine::Preferences::SetInt("EnterStorySet", 0);
  }
  void StartProgram() {
    world.reset();
    world = std::make_unique<engine::World>();
    visited.clear();
    auto& scenes = engine::Scenes::Get();
    scenes.activeChanged.Add(world->Root(),
                             [this](const std::string&, const std::string& to) { visited.push_back(to); });
    scenes.Load("GameMainScene");
    scenes.AfterFrame();
    GameServerConfig::mySeverConfig->ip = "127.0.0.1";
    GameServerConfig::mySeverConfig->port = server.Port();
  }

  template <class F>
  bool RunUntil(F done, int frames = 3000) {
    for (int i = 0; i < frames; ++i) {
      if (done()) return true;
      world->Tick();
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return done();
  }
  bool Reaches(const std::string& scene) {
    return RunUntil([&] { return engine::Scenes::Get().ActiveName() == scene; });
  }
  void Tap(std::string_view path) {
    const auto object = engine::Scenes::Get().Find(engine::Scenes::Get().ActiveName())->Follow(path);
    ASSERT_TRUE(object) << path;
    const engine::Vec2 middle(object->WorldPosition());
    engine::Pointer::Get().Press(middle);
    engine::Pointer::Get().Release(middle);
    world->Tick();
  }
  // The newest alert; empty when there is none.
  static std::string Alert() {
    const auto panel = UISystem::Instance().panelAlter;
    if (!panel || !panel->object().ChildCount()) return "";
    return *panel->object()
                .Child(panel->object().ChildCount() - 1)
                ->Find<UIAltertItemController>()
                ->textInfo->text;
  }
};
