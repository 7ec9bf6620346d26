// The play scene as the game runs it, without a window, against a game server in this process.
#pragma once
#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <filesystem>

#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/boosters/dark_filter_controller.h"
#include "client/board/boosters/panel_tap_tap_controller.h"
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_auto_merge_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/grid_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/net/client_system.h"
#include "client/stages/stage_system.h"
#include "client/startup/game_system.h"
#include "client/tutorial/guide_merge_dragon.h"
#include "engine/objects/scene.h"
#include "engine/system/files.h"
#include "engine/ui/pointer.h"
#include "server/game_server.h"

namespace VelGame {

class PlaySceneTest : public testing::Test {
 protected:
  using Dragon = engine::Ref<MemDragonMap>;
  using Res = EPlayerResType;

  server::GameServer server{{.port = 0, .data = {}, .tables = BAKED_FOLDER "/Config"}};
  const std::string folder = std::filesystem::temp_directory_path() / ("board" + std::to_string(getpid()));
  engine::World world;
  MemPlayer& player = *DataSystem::Instance().memPlayer;

  PlaySceneTest() { engine::Files::SetDataFolder(folder); }
  ~PlaySceneTest() override { std::filesystem::remove_all(folder); }

  // stage: what stands on the board, as text of Msg::PlayerExtendInfo.
  void Enter(const std::string& stage = "") {
    server.Change([&](server::Account& account) {
      ASSERT_TRUE(google::protobuf::TextFormat::MergeFromString(stage, account.mutable_extra()));
    });
    GameSystem::Instance();
    engine::Log::enabled = true;
    StageSystem::Instance().InitST(1000, 0);
    Login();
    LoadScene();
  }
  void Login() {
    auto& client = ClientSystem::Instance();
    bool connected = false;
    client.Connect("127.0.0.1", server.Port(), [&](bool success) { connected = success; });
    RunUntil([&] { return connected; });
    const auto snapshot1 = Ask<Msg::PlayerLogin1Response>(Msg::ThePlayerLogin1, Msg::PlayerLogin1());
    const auto snapshot2 = Ask<Msg::PlayerLogin2Response>(Msg::ThePlayerLogin2, Msg::PlayerLogin2());
    player.ResetData();
    player.InitData(snapshot1, snapshot2);
    if (!autoMerge) std::erase(player.unlockTypes, Msg::EUFGuideAutoMerge);
  }
  void LoadScene() {
    engine::Scenes::Get().Load("GamePlayScene");
    Run(0.7f);  // everybody is in his place
    scene = GamePlayScene::Instance;
    ASSERT_TRUE(scene);
  }

  virtual void Frame() { world.Tick(); }
  void Run(float seconds) {
    for (int i = 0; i < int(seconds * engine::World::frameRate + 0.5f); ++i) {
      ClientSystem::Instance().Update(0);
      Frame();
    }
  }
  void RunUntil(const std::function<bool()>& done) {  // only the network runs
    for (int i = 0; i < 3000 && !done(); ++i) {
      ClientSystem::Instance().Update(0);
      usleep(1000);
    }
    ASSERT_TRUE(done());
  }
  template <class Reply>
  Reply Ask(Msg::MsgType type, const google::protobuf::Message& request) {
    std::shared_ptr<Reply> reply;
    ClientSystem::Instance().RequestMsg(
        type, request, ClientSystem::Decode<Reply>(player, [&](auto answer) { reply = answer; }));
    RunUntil([&] { return bool(reply); });
    return reply ? *reply : Reply();
  }
  // The account once the server has handled all that was sent.
  server::Account Account() {
    Ask<Msg::TestRequestResponse>(Msg::TheTestRequest, Msg::TestRequest());
    return server.State();
  }

  std::vector<int> Ids(const MemGamePlay::DragonList& list) const {
    std::vector<int> ids;
    for (auto& dragon : list) ids.push_back(dragon->stData->id());
    return ids;
  }
  std::vector<int> Little() const { return Ids(scene->memData->playerLitDragonList); }
  engine::Ref<PanelDragonMapController> Overlay(Dragon dragon) const {
    return scene->Dragon->GetDragonUI(dragon);
  }
  engine::Vec2 PlaceOf(Dragon dragon) const {
    return engine::Vec2(Overlay(dragon)->object().WorldPosition());
  }

  // As a finger does it: the dragon ends where `to` is, above the finger.
  void Drag(Dragon dragon, engine::Vec2 to) {
    auto& pointer = engine::Pointer::Get();
    const engine::Vec2 from = PlaceOf(dragon), goal = to - Overlay(dragon)->dragOffset;
    pointer.Press(from);
    Run(0.05f);
    for (const float part : {0.3f, 0.7f, 1.f}) {
      pointer.Move(glm::mix(from, goal, part));
      Run(0.05f);
    }
    pointer.Release(goal);
    Run(0.05f);
  }
  void Tap(engine::Vec2 point) {
    engine::Pointer::Get().Press(point);
    Run(0.05f);
    engine::Pointer::Get().Release(point);
    Run(0.05f);
  }

  engine::Ref<GamePlayScene> scene;
  bool autoMerge = false;  // the board merges by itself
};

}  // namespace VelGame
