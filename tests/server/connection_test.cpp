/*
 * Talks to a game server over loopback sockets: it logs in, sends each kind of message, leaves
 * replies unread and asks for planned failures. A test starts its own server, connects a client
 * and judges the frames that come back. The length in a frame counts the two-byte message id but
 * not the four bytes before it, so a body has length - 2 bytes.
 */
#include "tests/server/client.h"

using server::Fault;
using server::GameServer;

TEST(GameServer, LogsAPlayerIn) {
  GameServer server;
  Client client(server);
  const auto device = client.Ask<Msg::DeviceLoginResponse>(Msg::DeviceLogin());
  EXPECT_EQ(0, device.ret());
  EXPECT_EQ(1001, device.playerid());
  EXPECT_TRUE(client.Ask<Msg::PlayerLogin1Response>(Msg::PlayerLogin1()).has_playerextinfo());
  const auto player = client.Ask<Msg::PlayerLogin2Response>(Msg::PlayerLogin2());
  EXPECT_TRUE(player.has_offlinereward() && player.has_iapinfores());

  Msg::StageChapterStepInfo step;
  step.set_stageid(player.stagechapterid());
  const auto stages = client.Ask<Msg::StageChapterStepInfoResponse>(step);
  EXPECT_EQ(1000, stages.stageid());
  EXPECT_EQ(10, stages.times_size());
  EXPECT_EQ(10, stages.stageloots_size());
  EXPECT_EQ(10, stages.firstclearloots_size());
}

TEST(GameServer, AnswersEveryRequestAndNoNotice) {
  GameServer server;
  Client client(server);
  const auto* schema = Msg::Ping::descriptor()->file();
  // A request is known by its neighbour in the schema, which bears its name plus "Response". The
  // loop stops one short because it looks at id + 1.
  for (int id = 0; id + 1 < schema->message_type_count(); ++id) {
    const bool request =
        schema->message_type(id + 1)->name() == schema->message_type(id)->name() + "Response";
    client.SendBytes({2, 0, 0, 0, char(id), char(id >> 8)});
    Msg::TestRequest mark;
    // Starts at 1, since an unset resid reads as 0 and a reply to the bare TestRequest could
    // otherwise pass for the mark.
    mark.set_reqid(id + 1);
    client.Send(mark);
    int answers = 0;
    // Counts the frames that come before the mark's reply; the break skips the increment, so that
    // reply isn't counted.
    for (;; ++answers) {
      const std::string head = client.Read(6);
      ASSERT_EQ(6u, head.size()) << schema->message_type(id)->name();
      const int length = uint8_t(head[0]) | uint8_t(head[1]) << 8 | uint8_t(head[2]) << 16;
      const std::string content = length > 2 ? client.Read(size_t(length) - 2) : "";
      Msg::TestRequestResponse reply;
      if ((uint8_t(head[4]) | uint8_t(head[5]) << 8) == Msg::TheTestRequestResponse &&
          reply.ParseFromString(content) && reply.resid() == id + 1)
        break;
    }
    if (request) EXPECT_GE(answers, 1) << schema->message_type(id)->name();
  }
}

TEST(GameServer, DropsAClientThatNeverReads) {
  GameServer server;
  server.Answer<Msg::TestRequest>([](server::Game&, const Msg::TestRequest&) {
    Msg::TableResponse large;
    large.set_bytedata(std::string(1 << 20, 'x'));
    return large;
  });
  Client client(server);
  std::string requests;
  for (int i = 0; i < 400; ++i) requests += server::Frame(Msg::TestRequest());
  client.SendBytes(requests);
  // The 400 replies of 1 MiB would fill this read more than twelve times over, so a short read
  // shows that the server stopped sending.
  EXPECT_LT(client.Read(32 << 20).size(), 32u << 20);
  EXPECT_LT(server.Received().size(), 32u);
}

TEST(GameServer, FailsAsPlannedAndOnce) {
  GameServer server;
  const std::string good = server::Frame([] {
    Msg::DeviceLoginResponse reply;
    reply.set_playerid(1001);
    reply.set_channelret(1);
    return reply;
  }());
  const auto bytesAfter = [&](Fault fault) {
    server.On(Msg::TheDeviceLogin, fault);
    Client client(server);
    client.Send(Msg::DeviceLogin());
    // Seven bytes are the head and one byte of body. For the cuts, 100 is more than comes, so the
    // read lasts until the connection ends.
    return client.Read(fault == Fault::brokenBody ? 7 : fault == Fault::brokenLength ? good.size() : 100);
  };
  EXPECT_EQ("", bytesAfter(Fault::cut));
  EXPECT_EQ(good.substr(0, 5), bytesAfter(Fault::cutInFrame));
  EXPECT_EQ("\xff\xff\xff\xff" + good.substr(4), bytesAfter(Fault::brokenLength));
  EXPECT_FALSE(Msg::DeviceLoginResponse().ParseFromString(bytesAfter(Fault::brokenBody).substr(6)));

  Client client(server);
  server.On(Msg::TheDeviceLogin, Fault::refuse);
  EXPECT_EQ(Msg::TheDeviceLogin, client.Ask<Msg::OprateFailed>(Msg::DeviceLogin()).msgid());
  server.On(Msg::TheDeviceLogin, Fault::stall);
  client.Send(Msg::DeviceLogin());
  client.Settle();  // a later message is answered first
  server.Release();
  EXPECT_EQ(1001, client.Receive<Msg::DeviceLoginResponse>().playerid());
  // No fault was set since the stall, so this shows that a fault is used up by one message.
  EXPECT_EQ(1001, client.Ask<Msg::DeviceLoginResponse>(Msg::DeviceLogin()).playerid());
}
