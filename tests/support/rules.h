// What the tests of the rules stand on: an account, the play scene's table of dragons, a scene that writes
// down what it is asked, and a server that does as it is told. No window and no scene file.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/data/item_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"
#include "client/net/client_system.h"
#include "engine/system/files.h"
#include "engine/system/text_format.h"
#include "tests/support/log_watch.h"
#include "tests/support/parse.h"

namespace VelGame {

class Scene : public engine::Component,
              public BoardScene,
              public SceneDragons,
              public Screens,
              public AwardDialog,
              public NewDragonDialog,
              public NewRecordDialog,
              public PassStageDialog,
              public FailureStageDialog,
              public FunctionUnlockDialog {
  COMPONENT(Scene)
 public:
  std::string asked;
  int32_t freeCell = 0;

  void Note(const std::string& what) { asked += what + " "; }
  void Note(const std::string& what, int64_t number) { Note(what + std::to_string(number)); }

  bool GetOneEmptyId(int32_t& slot, engine::Vec3& position) override {
    slot = freeCell++;
    position = {float(slot), 0, 2};
    return true;
  }
  void ResetOnePosInGridState(int32_t slot) override { Note("free", slot); }
  engine::Vec3 GetPosInDragonRoot(int32_t cell) override { return {float(cell), 0, 1}; }
  engine::Vec3 GetSupDragonPos() override { return {0, 0, 5}; }
  void AddMergeJumpEffect(engine::Ref<MemDragonMap>) override { Note("jump"); }
  void StopMerge() override { Note("stop"); }
  void BeginMerge() override { Note("begin"); }
  void SetStopAutoMergeIE(bool stop) override { Note(stop ? "rest" : "go"); }
  void OpenBossWarning(engine::Ref<MemStageChapter>) override { Note("boss"); }
  void PlayGoldSound() override { Note("gold"); }

  void DelDragonMap(engine::Ref<MemDragonMap> dragon) override { dragon->Delete(); }
  void ReloadDragon(engine::Ref<MemDragonMap> dragon) override { Note("reload", dragon->stData->id()); }
  void SetDragonFire(bool on) override { Note(on ? "fire" : "hold"); }
  bool IsRandomEffectShown() override { return false; }
  std::shared_ptr<TrackEngine> StartTrack(const std::string& track, int32_t endPoint,
                                          engine::Vec2& start) override {
    start = {3, 4};
    Note(track + ":" + std::to_string(endPoint));
    return nullptr;
  }

  void ShowAlertTableText(std::string_view key) override { Note(std::string(key)); }
  bool HasDlg(std::string_view) override { return true; }
  engine::Ref<engine::Object> OpenDlg(std::string_view name) override {
    Note(std::string(name));
    return object();
  }
  void InitData(const std::vector<Msg::ItemExecRet>& results) override {
    Note("awards", int64_t(results.size()));
  }
  void InitData(int32_t dragonID) override { Note("dragon", dragonID); }
  void ShowNewRecord(float seconds) override { Note("seconds", int64_t(seconds)); }
  void AddReward(const Msg::LootEntity& loot, const Msg::LootEntity* first) override {
    Note(first ? "first" : "again", loot.items_size());
  }
  void Show() override { Note("show"); }
  void SetShowFuncs(const std::vector<Msg::EUnlockFuncType>&) override {}
  void Show(Msg::EUnlockFuncType function) override { Note("show", function); }
};

// Listens to a table and writes down its events by number.
class Ear : public engine::Component {
  COMPONENT(Ear)
 public:
  std::vector<EEventType> heard;
  std::vector<GEventArg> values;
  void OnEvent(EEventType type, const GEventArg& arg) {
    heard.push_back(type);
    values.push_back(arg);
  }
};

// The far end of the client's connection, worked by the test's own thread.
class TestServer {
 public:
  TestServer();
  ~TestServer();
  void Accept();

  // The next message that the client sent, which must be of this kind.
  template <class M>
  M Told() {
    M message;
    Receive(message);
    return message;
  }
  bool HasMore();
  void Send(const google::protobuf::Message& message);  // the client reads it in RunUntil or Frame

  int port = 0;
  size_t sent = 0, received = 0;  // bytes

 private:
  void Receive(google::protobuf::Message& message);
  std::string Read(size_t count);
  int door_, line_ = -1;
};

class Rules : public testing::Test {
 protected:
  using Res = EPlayerResType;
  using Dragon = MemGamePlay::Dragon;

  engine::World world;
  Scene& scene = world.Root().AddChild("scene").Add<Scene>();
  Ear& ear = world.Root().AddChild("ear").Add<Ear>();
  DataSystem& rules = DataSystem::Instance();
  MemPlayer& player = *rules.memPlayer;
  TestServer server;

  // Numbers of the test's own in place of one of the game's tables, until it ends.
  template <class Table>
  void Install(const std::string& records) {
    installed_.push_back(Table::descriptor()->name());
    CfgMgr::SaveTable(installed_.back(), Parse<Table>(records).SerializeAsString());
  }
  ~Rules() override;

  void EnterPlayScene();
  void Login(const std::string& snapshot = "", const std::string& extended = "");
  void Connect();
  void Frame(float seconds = engine::World::stepLength);
  void RunUntil(const std::function<bool()>& done);  // only the network runs

  engine::Ref<MemGamePlay> table;

 private:
  void Deliver();

  std::vector<std::string> installed_;
};

}  // namespace VelGame
