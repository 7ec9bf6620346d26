// The network client against the local game server.
#include "client/net/client_system.h"

#include "client/net/ab_test_system.h"
#include "client/net/game_server_config.h"
#include "client/net/tcp_client.h"
#include "engine/objects/routine.h"
#include "engine/system/clock.h"
#include "tests/support/calendar.h"
#include "tests/support/player.h"

using namespace VelGame;

namespace {

// Writes down what happens on the network table, and may answer a lost connection as the scenes do.
class Watcher : public engine::Component {
  COMPONENT(Watcher)
 public:
  std::string trace;
  bool resetsOnLoss = false, failsOnRequest = false;
  std::function<void()> onRequest;

  // Has to be repeated after each Init of the client if the trace is still wanted, as the resets
  // below do.
  void Listen() { ClientSystem::Instance().memData->AddListener(this, &Watcher::OnNet); }
  void OnNet(EEventType type, const GEventArg& arg) {
    if (type == EEventType::NetConnetRet) trace += "connected ";
    if (type == EEventType::NetRequest) trace += "request ";
    if (type == EEventType::NetResponse) trace += "response ";
    // The first argument holds a string for a reply that could not be read, and none for one that
    // the server refused.
    if (type == EEventType::NetMsgFail) trace += arg.Get<std::string>(0) ? "fail " : "refused ";
    // The callback is taken out before it runs, so it runs once even if it leads to another
    // request.
    if (type == EEventType::NetRequest && onRequest) std::exchange(onRequest, nullptr)();
    if (type == EEventType::NetRequest && failsOnRequest) throw std::runtime_error("a screen's slip");
    if (type != EEventType::NetDisConnet) return;
    trace += "lost ";
    if (!resetsOnLoss) return;
    ClientSystem::Instance().Init();
    Listen();
  }
  engine::Routine Ask() {
    Msg::TestRequest request;
    request.set_reqid(3);
    // The routine goes on in either case: an empty reply stands for a refused, broken or lost
    // request, and shows as "none ".
    const auto reply = co_await ClientSystem::Instance().IE_RequestMsg<Msg::TestRequestResponse>(
        Msg::TheTestRequest, request);
    trace += reply ? "reply " : "none ";
  }
};
FIELDS(Watcher)

class Network : public PlayTest {
 protected:
  // The order of these members matters: the comma launches the program before the client is
  // fetched, and the two lines below need the world that the launch has made.
  ClientSystem& client = (LaunchEmpty(), ClientSystem::Instance());
  GameServerConfig& config = world->Root().AddChild("scene").AddChild("server").Add<GameServerConfig>();
  Watcher& watcher = world->Root().AddChild("watcher").Add<Watcher>();

  void SetUp() override {
    config.ip = "127.0.0.1";
    config.port = server.Port();
    watcher.Listen();
    Frame();
    Connect();
  }
  // A failed ASSERT leaves only this function, not the test that called it.
  void Connect() {
    config.Connet([](bool) {});
    Settle();
    ASSERT_TRUE(client.Connected());
  }
  bool Heard(const std::string& what) {
    // Time always passes here, and the search covers the whole trace. A test that repeats itself
    // must empty the trace first, or an old entry would satisfy it.
    Run(1);
    return watcher.trace.find(what) != std::string::npos;
  }
};

}  // namespace

TEST_F(Network, WhatWaitsForASlowReplyStillLeavesWhenTheProgramEnds) {
  // The request without an answer holds up the queue, so the notice behind it is still unsent
  // after a while; only the quitting pushes it out.
  Stall<Msg::TestRequest>();
  watcher.Start(watcher.Ask());
  client.NotifyMsg(Msg::TheNotifyReadMail, Msg::NotifyReadMail());
  Run(1);
  EXPECT_THAT(server.Received(), testing::Not(testing::Contains(Msg::TheNotifyReadMail)));
  Quit();
  EXPECT_THAT(server.Received(), testing::Contains(Msg::TheNotifyReadMail));
}

TEST_F(Network, SendsInOrderWithOneRequestInFlight) {
  watcher.Start(watcher.Ask());
  watcher.Start(watcher.Ask());
  client.NotifyMsg(Msg::TheNotifyReadMail, Msg::NotifyReadMail());
  EXPECT_TRUE(client.HasWaitRes(Msg::TheTestRequestResponse));
  Run(0.2f);
  // The ping comes from connecting. The notice is last although it needs no reply, because it may
  // not overtake the two requests before it.
  EXPECT_THAT(server.Received(), testing::ElementsAre(Msg::ThePing, Msg::TheTestRequest, Msg::TheTestRequest,
                                                      Msg::TheNotifyReadMail));
  // Both replies may come between two frames, before the first routine goes on.
  EXPECT_THAT(
      watcher.trace,
      testing::MatchesRegex("connected request response request (reply response|response reply) reply "));
}

TEST_F(Network, GoesOnAfterARequestThatCannotBeAnswered) {
  ExpectError("OprateFailed");
  ExpectError("is damaged");
  // The cases share one connection, so each also proves that the one before left the queue moving.
  // The last one sends a message without a reply of its own kind, and the request after it must
  // still get its answer.
  struct {
    const char* what;
    std::function<void()> prepare;
    const char* heard;
  } cases[] = {
      {"refused", [&] { server.On(Msg::TheTestRequest, server::Fault::refuse); },
       "request response refused none "},
      {"broken", [&] { server.On(Msg::TheTestRequest, server::Fault::brokenBody); },
       "request fail response none "},
      {"no reply of that kind",
       [&] { client.RequestMsg(Msg::TheNotifyReadMail, Msg::NotifyReadMail(), [](std::string_view) {}); },
       "request response reply "},
  };
  for (auto& one : cases) {
    // Emptied before prepare, since the last case already sends something there.
    watcher.trace = "";
    one.prepare();
    watcher.Start(watcher.Ask());
    EXPECT_TRUE(Heard(one.heard)) << one.what << ": " << watcher.trace;
  }
}

TEST_F(Network, ReportsALostConnectionOnceAndConnectsAgain) {
  ExpectError("announced a message of");
  watcher.resetsOnLoss = true;
  for (auto fault : {server::Fault::cut, server::Fault::cutInFrame, server::Fault::brokenLength}) {
    watcher.trace = "";
    server.On(Msg::TheTestRequest, fault);
    watcher.Start(watcher.Ask());
    watcher.Start(watcher.Ask());
    ASSERT_TRUE(Heard("lost ")) << int(fault);
    // Compared as a whole, so a second "lost " would fail. Of the two requests only the first had
    // left, yet both routines must end with "none ".
    EXPECT_EQ(watcher.trace, "request lost none none ") << int(fault);
    EXPECT_FALSE(client.Connected());
    Connect();
    watcher.Start(watcher.Ask());
    EXPECT_TRUE(Heard("reply "));
  }
}

// A scene may do so anywhere: what runs at that moment runs to its end, and touches nothing of the new line.
TEST_F(Network, MayBeResetInTheMiddleOfACall) {
  const std::string kept(100, 'k');  // too long for a function to hold it within itself
  // The closure owns a copy of the text and reads its size after Init. If Init destroyed the
  // running callback, that read would touch freed memory instead of giving "reset100 ".
  const auto reset = [&, kept] {
    client.Init();
    watcher.Listen();
    watcher.trace += "reset" + std::to_string(kept.size()) + " ";
  };
  // Proves that the new line works after a reset, and empties the trace so that the next "reset100
  // " is a fresh one.
  const auto next = [&] {
    Connect();
    watcher.Start(watcher.Ask());
    EXPECT_TRUE(Heard("reply ")) << watcher.trace;
    watcher.trace = "";
  };
  // The reset comes from three places in turn: the callback of a reply, the event of a request
  // going out, and the callback of a connect.
  client.RequestMsg(Msg::TheTestRequest, Msg::TestRequest(), [reset](std::string_view) { reset(); });
  ASSERT_TRUE(Heard("reset100 "));
  next();
  watcher.onRequest = reset;
  client.RequestMsg(Msg::TheTestRequest, Msg::TestRequest(), [](std::string_view) {});
  ASSERT_TRUE(Heard("reset100 "));
  next();
  client.Init();
  watcher.Listen();
  client.Connect("127.0.0.1", server.Port(), [reset](bool) { reset(); });
  ASSERT_TRUE(Heard("reset100 "));
  next();
}

TEST_F(Network, GoesOnWithoutAScreenThatClosedOrFailed) {
  ExpectError("a screen's slip");
  auto& screen = world->Root().AddChild("screen").Add<Watcher>();
  screen.Start(screen.Ask());
  // Decode is given the screen as owner of the callback. The screen is gone before the reply
  // comes, so the callback must not run, for it would write into a destroyed component.
  client.RequestMsg(
      Msg::TheTestRequest, Msg::TestRequest(),
      ClientSystem::Decode<Msg::TestRequestResponse>(&screen, [&](auto) { screen.trace = "!"; }));
  engine::Destroy(screen.object());
  watcher.failsOnRequest = true;
  // This request waits behind the two of the closed screen, and its event throws as well. The
  // reply can only be this watcher's, as the screen kept a trace of its own.
  watcher.Start(watcher.Ask());
  EXPECT_TRUE(Heard("reply "));
}

TEST_F(Network, SendsOutOfTurnAndWaitsForNoReplyThatNobodyWants) {
  server.On(Msg::TheVersionCheck, server::Fault::stall);
  server.On(Msg::TheTableVersion, server::Fault::stall);
  // With no callback nobody waits for the reply, so this stalled request lets the next one leave.
  // That one has a callback and does block the queue, which _RequestMsg then bypasses.
  client.RequestMsg(Msg::TheVersionCheck, Msg::VersionCheck(), nullptr);
  client.RequestMsg(Msg::TheTableVersion, Msg::TableVersion(), [](std::string_view) {});
  EXPECT_TRUE(client.HasWaitRes(Msg::TheTableVersionResponse));
  client._RequestMsg(Msg::TheTestRequest, Msg::TestRequest(), [&](auto) { watcher.trace += "early "; });
  EXPECT_EQ(Sent<Msg::TestRequest>(), 1);
  Resume();
  // The callback runs before the response is announced.
  EXPECT_TRUE(Heard("early response "));
}

TEST_F(Network, FindsTheServerUnderAnyAddressOfItsName) {
  // Drops the line that SetUp made, so that Connect has to look up the name.
  client.Init();
  config.ip = "localhost";  // mostly ::1 first, where nobody listens
  Connect();
  EXPECT_EQ(client.Connection().RemoteAddr(), "127.0.0.1");
}

TEST_F(Network, PingsWithTheLocalClock) {
  std::atomic<int64_t> sent = 0;
  server.Answer<Msg::Ping>([&](server::Game&, const Msg::Ping& ping) {
    sent = ping.sendtime();
    Msg::Pong pong;
    pong.set_sendtime(sent);
    return pong;
  });
  // In this notation the sign is reversed: "XXX-8" lies 8 hours east of UTC, hence the 8 hours
  // added below. The time sent is in milliseconds.
  SetZone("XXX-8");
  client.SendPing(30);
  Settle();
  EXPECT_NEAR(double(sent) / 1000, Calendar() + 8 * hour, 1);
  EXPECT_EQ(client.ping, 0);
}

TEST_F(Network, DropsASilentServer) {
  config.PingTimeout = 1;
  config.PingTime = 0.2f;
  Connect();
  server.On(Msg::TheTestRequest, server::Fault::stall);
  watcher.Start(watcher.Ask());
  RunUntil([&] { return client.ping == 9999; });  // shown after half the time
  EXPECT_TRUE(client.Connected());
  EXPECT_TRUE(Heard("lost "));

  client.Init();
  // These 0.9 and the 0.5 after connecting make 1.4, beyond the timeout of 1. The line survives
  // only if the silence before it is not counted.
  Run(0.9f);  // it pings in vain
  server.On(Msg::TheTestRequest, server::Fault::stall);
  config.Connet([&](bool) { watcher.Start(watcher.Ask()); });
  Run(0.5f);
  EXPECT_TRUE(client.Connected()) << "the new line's own time has just begun";
}

TEST_F(Network, KeepsTheFirstConfiguration) {
  auto& second = world->Root().AddChild("second").Add<GameServerConfig>();
  // The reference turns empty when its object is destroyed, which shows that the second
  // configuration removes itself within a frame.
  engine::Ref<GameServerConfig> gone = second;
  Frame();
  EXPECT_FALSE(gone);
  EXPECT_EQ(GameServerConfig::mySeverConfig, engine::Ref<GameServerConfig>(config));

  client.Disconnect();
  EXPECT_FALSE(client.RegisterMessage(Msg::ThePong, {})) << "only while connected";
}

TEST_F(Network, AnAnswerPutsNoABTestInForce) {
  auto& test = ABTestSystem::Instance();
  // The type is taken over from the answer, but the test stays switched off and no resource is
  // set.
  test.InitRes(Parse<Msg::ABTestDataResponse>("ABTestType: 1"));
  EXPECT_FALSE(test.isABTest);
  EXPECT_EQ(test.testType, ABTestSystem::EABType::B);
  EXPECT_FALSE(test.res);
}
