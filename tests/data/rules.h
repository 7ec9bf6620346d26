// What the tests of the rules stand on: an account, the play scene's table of dragons, a scene that writes
// down what it is asked, and a server that does as it is told. No window and no scene file.
#pragma once
#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>

#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/data/item_system.h"
#include "client/data/mem_game_play.h"
#include "client/data/mem_stage_chapter.h"
#include "client/data/scene_hooks.h"
#include "client/net/client_system.h"
#include "engine/system/files.h"
#include "engine/system/text_format.h"

namespace VelGame {

// Fields that the text leaves out keep their defaults. A text that can't be read fails the test
// but doesn't stop it, and the message comes back as far as it got.
template <class M>
M Parse(const std::string& text) {
  M message;
  EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &message)) << text;
  return message;
}

// Stands in for the board, the dragons and the dialogs in one component. Most calls do nothing but
// append a word to asked, so a test can compare one line of text to learn what was called and in
// which order.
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
  // The number follows without a gap: Note("free", 3) appends "free3 ".
  void Note(const std::string& what, int64_t number) { Note(what + std::to_string(number)); }

  // Cells are handed out in rising order and never run out; one that is freed is noted but not
  // given out again. The z of 2 here, 1 for a cell of the root and 5 for the super dragon tells
  // which function a position came from.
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

  // Really deletes, unlike its neighbours, as the table's contents depend on it.
  void DelDragonMap(engine::Ref<MemDragonMap> dragon) override { dragon->Delete(); }
  void ReloadDragon(engine::Ref<MemDragonMap> dragon) override { Note("reload", dragon->stData->id()); }
  void SetDragonFire(bool on) override { Note(on ? "fire" : "hold"); }
  bool IsRandomEffectShown() override { return false; }
  std::shared_ptr<TrackEngine> StartTrack(const std::string& track, int32_t endPoint,
                                          engine::Vec2& start) override {
    // A start that is easy to recognise, and no track: the caller has to manage with null.
    start = {3, 4};
    Note(track + ":" + std::to_string(endPoint));
    return nullptr;
  }

  void ShowAlertTableText(std::string_view key) override { Note(std::string(key)); }
  // Gives the scene's own object for whatever name is asked, so a dialog interface that the caller
  // looks for on it is this class again, and its calls land in the same notes.
  engine::Ref<engine::Object> OpenDlg(std::string_view name) override {
    Note(std::string(name));
    return object();
  }
  void InitData(const std::vector<Msg::ItemExecRet>& results) override {
    Note("awards", int64_t(results.size()));
  }
  void InitData(int32_t dragonID) override { Note("dragon", dragonID); }
  void ShowNewRecord(float seconds) override { Note("seconds", int64_t(seconds)); }
  // The pointer alone decides between the words: without a first reward it is "again".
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
  // Both lists grow together, so heard[i] and values[i] belong to one event. A test that clears
  // just one of them loses this.
  std::vector<EEventType> heard;
  std::vector<GEventArg> values;
  void OnEvent(EEventType type, const GEventArg& arg) {
    heard.push_back(type);
    values.push_back(arg);
  }
};

// A server for one client on a real socket, run by the test's own thread. It is called in the
// order constructor, Accept, then Told and Send as the test needs them; nothing happens in the
// background.
class TestServer {
 public:
  TestServer() {
    // Zeroed, so the port is 0 and the system picks a free one; several runs can go side by side.
    // getsockname then tells which one it is.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    EXPECT_EQ(0, bind(door_, reinterpret_cast<sockaddr*>(&address), size));
    EXPECT_EQ(0, listen(door_, 1));
    EXPECT_EQ(0, getsockname(door_, reinterpret_cast<sockaddr*>(&address), &size));
    port = ntohs(address.sin_port);
    // On Linux the receive limit holds for accept too, so a client that never comes doesn't block
    // the test.
    setsockopt(door_, SOL_SOCKET, SO_RCVTIMEO, &limit_, sizeof limit_);
  }
  ~TestServer() {
    // Without Accept this is still -1, and close merely returns an error.
    close(line_);
    close(door_);
  }
  void Accept() {
    line_ = accept(door_, nullptr, nullptr);
    // The accepted line is a socket of its own and needs its own limit.
    setsockopt(line_, SOL_SOCKET, SO_RCVTIMEO, &limit_, sizeof limit_);
  }

  // The next message that the client sent, which must be of this kind.
  template <class M>
  M Told() {
    M message;
    // Four bytes of length, low byte first, and two of type. The length counts the type as well,
    // hence the - 2 below: for a content of 10 bytes it says 12. Just its lower two bytes are
    // read, which is enough below 65536.
    const std::string head = Read(6);
    if (head.size() < 6) {
      ADD_FAILURE() << "no " << message.GetTypeName() << " came";
      return message;
    }
    const auto byte = [&](size_t i) { return int(uint8_t(head[i])); };
    // The type's number is the message's place in its proto file, the same one that Send uses.
    EXPECT_EQ(message.GetDescriptor()->index(), byte(4) | byte(5) << 8) << message.GetTypeName();
    EXPECT_TRUE(message.ParseFromString(Read(size_t(byte(0) | byte(1) << 8) - 2)));
    return message;
  }
  bool HasMore() {
    char byte;
    // Peeks, so the byte stays for the next Told, and doesn't wait: it sees what has arrived by
    // now, not what is still on its way.
    return recv(line_, &byte, 1, MSG_PEEK | MSG_DONTWAIT) == 1;
  }
  void Send(const google::protobuf::Message& message) {
    const std::string body = Packer::PackMsg(message, Msg::MsgType(message.GetDescriptor()->index()));
    std::string frame(4, '\0');
    // The shift is by 8 * i, as * binds tighter than >>. A body of 300 bytes gives 44, 1, 0, 0.
    for (int i = 0; i < 4; ++i) frame[size_t(i)] = char(body.size() >> 8 * i);
    frame += body;
    // With MSG_NOSIGNAL a line that the client has closed fails this check instead of ending the
    // process by a signal.
    EXPECT_EQ(ssize_t(frame.size()), send(line_, frame.data(), frame.size(), MSG_NOSIGNAL));
  }

  int port = 0;

 private:
  std::string Read(size_t count) {
    std::string bytes(count, '\0');
    // Waits until the whole count is there. A timeout or a closed line gives fewer bytes or -1,
    // which becomes an empty text, and the caller sees it by the size. An empty message has
    // nothing to wait for.
    const ssize_t got = count ? recv(line_, bytes.data(), count, MSG_WAITALL) : 0;
    bytes.resize(size_t(std::max<ssize_t>(got, 0)));
    return bytes;
  }
  const timeval limit_{5, 0};  // instead of waiting for ever
  int door_ = socket(AF_INET, SOCK_STREAM, 0), line_ = -1;
};

// The world, the scene and the server are new for each test, but rules and player belong to a
// singleton and keep their contents from test to test in one process. A test that depends on the
// account therefore starts with Login.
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
    // The name is kept for the destructor, which loads the game's table again; the tables are
    // static, and later tests would otherwise work with these numbers.
    installed_.push_back(Table::descriptor()->name());
    CfgMgr::SaveTable(installed_.back(), Parse<Table>(records).SerializeAsString());
  }
  Rules() { engine::Files::SetDataFolder(folder_); }
  ~Rules() override {
    std::filesystem::remove_all(folder_);
    for (auto& name : installed_) CfgMgr::ReloadTable(name);
  }

  // Sends the calls that the rules make to the play scene into scene.asked, and creates the table
  // of dragons. Tests that don't touch the board can do without it.
  void EnterPlayScene() {
    SceneHooks::board = &scene;
    SceneHooks::dragons = &scene;
    SceneHooks::screens = &scene;
    DragonSystem::Instance().sceneType = DragonSystem::DragonSceneType::PlayScene;
    table = MemTableBase::CreateTable<MemGamePlay>("MemGamePlay");
    table->memType = MemGamePlay::MemGamePlayType::PlayScene;
  }
  // Takes both halves of a login as text: snapshot is the second response, extended the player's
  // further data in the first. ResetData comes first, so nothing of an earlier account shows
  // through.
  void Login(const std::string& snapshot = "", const std::string& extended = "") {
    Msg::PlayerLogin1Response login1;
    *login1.mutable_playerextinfo() = Parse<Msg::PlayerExtendInfo>(extended);
    player.ResetData();
    player.InitData(login1, Parse<Msg::PlayerLogin2Response>(snapshot));
  }
  void Connect() {
    bool connected = false;
    // The system completes the connection while the server is merely listening, so one thread can
    // connect first and accept afterwards. The callback is awaited with RunUntil, which keeps
    // updating the client.
    ClientSystem::Instance().Connect("127.0.0.1", server.port, [&](bool success) { connected = success; });
    server.Accept();
    RunUntil([&] { return connected; });
    ASSERT_TRUE(connected);
  }
  // One tick of the given length: Frame(10) is a single jump of ten seconds, not many short steps.
  void Frame(float seconds = engine::World::stepLength) {
    world.Tick(seconds);
    ClientSystem::Instance().Update(0);
  }
  // Handles the network up to 2000 times with a millisecond between, so it gives up after some two
  // seconds and fails. The world doesn't tick meanwhile, and its timers stand still.
  void RunUntil(const std::function<bool()>& done) {
    for (int i = 0; i < 2000 && !done(); ++i) {
      ClientSystem::Instance().Update(0);
      usleep(1000);
    }
    EXPECT_TRUE(done());
  }

  // Empty until EnterPlayScene.
  engine::Ref<MemGamePlay> table;

 private:
  // The process number keeps runs at the same time out of each other's files.
  const std::string folder_ = std::filesystem::temp_directory_path() / ("rules" + std::to_string(getpid()));
  std::vector<std::string> installed_;
};

}  // namespace VelGame
