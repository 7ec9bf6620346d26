/*
 * Joins the client's network code over a loopback socket to a server that the test works by hand.
 * That server counts its bytes: Deliver compares them with the client's to know when all has been
 * read, and HasMore to know whether a message waits. Connect must come before any exchange of
 * messages.
 */
#include "tests/support/rules.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "client/net/tcp_client.h"
#include "server/game.h"
#include "tests/support/network.h"

namespace VelGame {

FIELDS(Scene)
FIELDS(Ear)

// --- the server ---

static constexpr timeval patience{30, 0};  // instead of waiting for ever

TestServer::TestServer() : door_(socket(AF_INET, SOCK_STREAM, 0)) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  EXPECT_EQ(0, bind(door_, reinterpret_cast<sockaddr*>(&address), size));
  EXPECT_EQ(0, listen(door_, 1));
  // Port 0 let the system choose a free one; this reads which.
  EXPECT_EQ(0, getsockname(door_, reinterpret_cast<sockaddr*>(&address), &size));
  port = ntohs(address.sin_port);
  setsockopt(door_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
}

TestServer::~TestServer() {
  close(line_);
  close(door_);
}

void TestServer::Accept() {
  line_ = accept(door_, nullptr, nullptr);
  sent = received = 0;
  setsockopt(line_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
}

bool TestServer::HasMore() { return ClientSystem::Instance().Connection().GetTraffic().sent > received; }

void TestServer::Receive(google::protobuf::Message& message) {
  ASSERT_TRUE(HasMore()) << "no " << message.GetTypeName() << " came";
  const std::string head = Read(6);
  const auto byte = [&](size_t i) { return int(uint8_t(head.at(i))); };
  EXPECT_EQ(message.GetDescriptor()->index(), byte(4) | byte(5) << 8) << message.GetTypeName();
  // The first two bytes, low one first, count the two type bytes and the body: 44 and 1 make 300,
  // so 298 are read.
  EXPECT_TRUE(message.ParseFromString(Read(size_t(byte(0) | byte(1) << 8) - 2)));
}

std::string TestServer::Read(size_t count) {
  std::string bytes(count, '\0');
  // Waits for all the bytes; a closed line or the timeout gives fewer, and an error none.
  const ssize_t got = count ? recv(line_, bytes.data(), count, MSG_WAITALL) : 0;
  bytes.resize(size_t(std::max<ssize_t>(got, 0)));
  received += bytes.size();
  return bytes;
}

void TestServer::Send(const google::protobuf::Message& message) {
  const std::string frame = server::Frame(message);
  // MSG_NOSIGNAL turns a closed line into a failed expectation instead of a signal that ends the
  // program.
  EXPECT_EQ(ssize_t(frame.size()), send(line_, frame.data(), frame.size(), MSG_NOSIGNAL));
  sent += frame.size();
}

// --- the fixture ---

Rules::~Rules() {
  std::filesystem::remove_all(engine::Files::DataFolder());
  // Puts the game's own tables back for the next test.
  for (auto& name : installed_) CfgMgr::ReloadTable(name);
}

void Rules::EnterPlayScene() {
  SceneHooks::board = &scene;
  SceneHooks::dragons = &scene;
  SceneHooks::screens = &scene;
  DragonSystem::Instance().sceneType = DragonSystem::DragonSceneType::PlayScene;
  table = MemTableBase::CreateTable<MemGamePlay>("MemGamePlay");
  table->memType = MemGamePlay::MemGamePlayType::PlayScene;
}

void Rules::Login(const std::string& snapshot, const std::string& extended) {
  Msg::PlayerLogin1Response login1;
  *login1.mutable_playerextinfo() = Parse<Msg::PlayerExtendInfo>(extended);
  player.ResetData();
  player.InitData(login1, Parse<Msg::PlayerLogin2Response>(snapshot));
}

void Rules::Connect() {
  ClientSystem::Instance().Connect("127.0.0.1", server.port, [](bool success) { EXPECT_TRUE(success); });
  // The listening socket completes the connection by itself, so one thread can connect first and
  // accept afterwards.
  server.Accept();
  Deliver();
}

// Lets the client read all that the server has sent.
void Rules::Deliver() {
  auto& client = ClientSystem::Instance();
  WaitForNetwork([&] {
    client.Update(0);
    const auto traffic = client.Connection().GetTraffic();
    return !traffic.connecting && (!client.Connected() || traffic.received == server.sent);
  });
}

void Rules::Frame(float seconds) {
  world.Tick(seconds);
  Deliver();
}

void Rules::RunUntil(const std::function<bool()>& done) {
  // One delivery is enough, as it waits for each byte sent, so done is asked just once.
  Deliver();
  EXPECT_TRUE(done());
}

}  // namespace VelGame
