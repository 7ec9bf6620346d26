// The reliable-UDP transport: its protocol by the test's own clock, and the client over the loopback address.
#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstring>
#include <map>
#include <random>

#include "client/net/kcp_client.h"
#include "tests/support/log_watch.h"

using namespace VelGame;
using namespace std::string_literals;
using testing::ElementsAre;

namespace {

// The generator comes from the caller with a fixed seed, so a failing run can be repeated with the
// same bytes.
std::string Noise(std::mt19937& random, size_t size) {
  std::string bytes(size, '\0');
  for (char& byte : bytes) byte = char(random());
  return bytes;
}

std::vector<std::string> Bodies(std::mt19937& random) {
  std::vector<std::string> bodies;
  // Two bytes of length precede a body and a piece holds 1024, so 1022 fills one piece exactly,
  // 1023 spills one byte into a second and 2046 fills two. 65535 is the most that two bytes can
  // announce.
  for (const size_t size : {0, 1022, 1023, 2046, 65534, 65535, 1}) bodies.push_back(Noise(random, size));
  return bodies;
}

}  // namespace

TEST(Kcp, SpeaksThePublishedBytes) {
  // The number of the conversation travels lowest byte first, as 1, 2, 3, 4. The second datagram
  // below has 5 in the last place and must be ignored.
  Kcp kcp(0x04030201);
  kcp.Input(
      "\1\2\3\4\x51\0\x20\0"
      "\7\0\0\0"
      "\0\0\0\0"
      "\0\0\0\0"
      "\2\0\0\0"
      "hi"s,
      0);
  kcp.Input(
      "\1\2\3\5\x51\0\x20\0"
      "\7\0\0\0"
      "\1\0\0\0"
      "\0\0\0\0"
      "\2\0\0\0"
      "no"s,
      0);  // another's
  kcp.Send("ho");
  // The answer to "hi" and the new "ho" share one datagram. The time given to Flush, 0x109,
  // appears in it as the bytes 9, 1, 0, 0. The s suffix keeps the zero bytes, at which a plain
  // literal would end.
  EXPECT_THAT(kcp.Flush(0x109), ElementsAre("\1\2\3\4\x52\0\x1f\0"
                                            "\7\0\0\0"
                                            "\0\0\0\0"
                                            "\1\0\0\0"
                                            "\0\0\0\0"
                                            "\1\2\3\4\x51\0\x1f\0"
                                            "\x09\1\0\0"
                                            "\0\0\0\0"
                                            "\1\0\0\0"
                                            "\2\0\0\0"
                                            "ho"s));
  EXPECT_EQ(kcp.Receive(), "hi");
  EXPECT_FALSE(kcp.Receive());
}

TEST(Kcp, CutsFramesIntoPiecesOfWhichNoneIsEmpty) {
  using testing::SizeIs;
  EXPECT_THAT(KcpFraming::Pieces("abc"), ElementsAre("\3\0abc"s));
  EXPECT_THAT(KcpFraming::Pieces(std::string(1022, 'x')), ElementsAre(SizeIs(1024)));
  EXPECT_THAT(KcpFraming::Pieces(std::string(1023, 'x')), ElementsAre(SizeIs(1024), SizeIs(1)));
  EXPECT_THAT(KcpFraming::Pieces(std::string(2046, 'x')), ElementsAre(SizeIs(1024), SizeIs(1024)));
}

TEST(Kcp, CarriesBodiesBothWaysOverALinkThatLosesRepeatsAndReorders) {
  for (unsigned seed = 0; seed < 10; ++seed) {
    std::mt19937 random(seed);
    struct End {
      Kcp kcp{7};
      KcpFraming framing;
      std::vector<std::string> sent, received;
      std::multimap<uint32_t, std::string> underWay;  // to it, by the time of arrival
    } ends[2];
    for (auto& end : ends)
      for (const auto& body : end.sent = Bodies(random))
        for (const auto& piece : KcpFraming::Pieces(body)) ASSERT_TRUE(end.kcp.Send(piece));

    for (uint32_t passed = 0; passed < 60'000; passed += 10)
      for (const int i : {0, 1}) {
        End &end = ends[i], &other = ends[1 - i];
        // Starts 500 below zero, that is at 4294966796, and passes 0 when passed reaches 500.
        // Arrivals are sorted by passed instead, which does not wrap.
        const uint32_t now = passed - 500;  // the clock wraps around on the way
        while (!end.underWay.empty() && end.underWay.begin()->first <= passed)
          end.kcp.Input(end.underWay.extract(end.underWay.begin()).mapped(), now);
        while (const auto piece = end.kcp.Receive())
          if (const auto body = end.framing.Join(*piece)) end.received.push_back(*body);
        for (const auto& datagram : end.kcp.Flush(now)) {
          ASSERT_LE(datagram.size(), 1400u);
          // A fifth of the datagrams is lost, 16% arrive twice and 64% once. Each copy takes 0 to
          // 149 on its own, so later ones can overtake earlier ones.
          const int copies = random() % 5 == 0 ? 0 : random() % 5 == 0 ? 2 : 1;
          for (int copy = 0; copy < copies; ++copy) other.underWay.emplace(passed + random() % 150, datagram);
        }
      }
    // Compared inside EXPECT_TRUE, so a failure does not print all the random bodies.
    EXPECT_TRUE(ends[0].received == ends[1].sent && ends[1].received == ends[0].sent) << "seed " << seed;
  }
}

TEST(Kcp, ProbesAClosedWindow) {
  Kcp sender(7), receiver(7);
  const auto exchange = [&](uint32_t now) {
    for (const auto& datagram : sender.Flush(now)) receiver.Input(datagram, now);
    for (const auto& datagram : receiver.Flush(now)) sender.Input(datagram, now);
  };
  // With its head of 24 bytes, a part of 1376 makes a datagram of 1400. The window takes 32 such
  // parts, so one more byte needs a 33rd and is refused.
  const std::string filling(32 * 1376, 'x');
  EXPECT_FALSE(sender.Send(filling + 'x'));
  sender.Send(filling);
  sender.Send("next");
  exchange(0);
  EXPECT_TRUE(receiver.Receive() == filling);
  receiver.Flush(0);  // the word that there is room again is lost
  // The sender still believes the window closed and asks again only after 7000. Question and
  // answer pass within the exchange at 7000, so "next" leaves with the following one, at 7001.
  for (const uint32_t now : {0, 6999, 7000}) exchange(now);
  EXPECT_FALSE(receiver.Receive());
  exchange(7001);
  EXPECT_EQ(receiver.Receive(), "next");
}

TEST(Kcp, TriesTwentyTimesWithGrowingPatience) {
  Kcp kcp(7);
  kcp.Send("anybody?");
  std::vector<uint32_t> tries;
  // The limit only ends the loop if the connection never gives up. Time goes in steps of 50, so
  // the recorded tries are multiples of it.
  for (uint32_t now = 0; !kcp.IsDead() && now < 1'000'000; now += 50)
    if (!kcp.Flush(now).empty()) tries.push_back(now);
  EXPECT_TRUE(kcp.IsDead());
  ASSERT_EQ(tries.size(), 20u);
  // The waits grow from 200 to 300 and onwards, and the last one shows where the growth stops, at
  // 60,000.
  EXPECT_THAT(std::span(tries).first(3), ElementsAre(0, 200, 500));
  EXPECT_EQ(tries[19] - tries[18], 60'000u);
}

TEST(Kcp, OutlivesRandomDatagrams) {
  std::mt19937 random(1);
  for (int round = 0; round < 200; ++round) {
    Kcp kcp(0);
    for (uint32_t now = 0; now < 100; ++now) {
      // The size runs from 0 to 79, so some datagrams are shorter than a head. The zeros written
      // below match conversation 0, and one byte in twenty stays random.
      std::string datagram = Noise(random, random() % 80);
      // Mostly zeros and a known command, or none would get past the head.
      for (size_t i = 0; i < std::min<size_t>(24, datagram.size()); ++i)
        if (random() % 20)
          datagram[i] = char(i == 4 ? 81 + random() % 4 : i == 12 || i == 20 ? random() % 40 : 0);
      kcp.Send("x");
      kcp.Input(datagram, now);
      if (const auto piece = kcp.Receive()) KcpFraming().Join(*piece);
      for (const auto& sent : kcp.Flush(now)) ASSERT_LE(sent.size(), 1400u);
    }
  }
}

// A client, and a host on the loopback address that sends every piece back.
class KcpOverUdp : public testing::Test {
 protected:
  // Declared before the client, so it is destroyed after it.
  engine::World world;
  KCPClient client;
  std::string trace;
  std::vector<std::string> received;
  // Does not block, so Echo gets an error at once when nothing has arrived, instead of hanging the
  // frame.
  int host = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0), port = 0;
  std::optional<Kcp> hostEnd;

  KcpOverUdp() {
    address_.sin_family = AF_INET;
    address_.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // The port is still 0 here, which lets the system pick a free one; getsockname then reads it
    // back.
    EXPECT_EQ(bind(host, Address(), size_), 0);
    getsockname(host, Address(), &size_);
    port = ntohs(address_.sin_port);
    client.OnResult = [this](bool success) { trace += success ? "connected " : "failed "; };
    client.OnDisconnected = [this] { trace += "ended "; };
    client.OnMsgReceived = [this](std::string body) { received.push_back(std::move(body)); };
  }
  ~KcpOverUdp() override { close(host); }

  void Frame() {
    Echo();
    client.Update(0);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  bool RunUntil(const std::function<bool()>& done) {
    for (int frame = 0; frame < 10'000 && !done(); ++frame) Frame();
    return done();
  }
  // All that the client has reported, once that ends as expected and a little longer.
  std::string Reports(const std::string& last) {
    RunUntil([&] { return trace.ends_with(last); });
    // Twenty further frames give a wrong second report the time to show up. The trace is then
    // emptied for the next check.
    for (int frame = 0; frame < 20; ++frame) Frame();
    return std::exchange(trace, {});
  }
  void Connect() {
    // Each connection has its own conversation, so the host forgets the old one and takes the new
    // number from the first packet.
    hostEnd.reset();
    client.BeginConnect("127.0.0.1", port);
    ASSERT_EQ(Reports("connected "), "connected ");
  }

 private:
  sockaddr* Address() { return reinterpret_cast<sockaddr*>(&address_); }
  void Echo() {
    char packet[Kcp::mostDatagramBytes];
    ++now_;
    // Reads until nothing is left. recvfrom also writes the sender's address into address_, and
    // the replies below go there.
    for (ssize_t size; (size = recvfrom(host, packet, sizeof packet, 0, Address(), &size_)) > 0;) {
      uint32_t conversation;
      std::memcpy(&conversation, packet, sizeof conversation);
      if (!hostEnd) hostEnd.emplace(le32toh(conversation));
      hostEnd->Input({packet, size_t(size)}, now_);
    }
    if (!hostEnd) return;
    while (const auto piece = hostEnd->Receive()) hostEnd->Send(*piece);
    for (const auto& datagram : hostEnd->Flush(now_))
      sendto(host, datagram.data(), datagram.size(), 0, Address(), size_);
  }

  sockaddr_in address_{};
  socklen_t size_ = sizeof address_;
  uint32_t now_ = 0;
};

TEST_F(KcpOverUdp, CarriesBodiesThereAndBack) {
  // Must not arrive later either, as the received bodies are compared with exactly those sent
  // after connecting.
  client.Send("too early");
  Connect();
  std::mt19937 random(1);
  const auto bodies = Bodies(random);
  for (const auto& body : bodies) client.Send(body);
  EXPECT_TRUE(RunUntil([&] { return received == bodies; }));
  EXPECT_THAT([&] { client.Send(std::string(65536, 'x')); },
              testing::ThrowsMessage<std::length_error>(testing::StrEq("消息大小超限：65536/65535")));
}

TEST_F(KcpOverUdp, ReportsAFailedConnectAndASecondOne) {
  // Beyond 65535, the highest port there is.
  client.BeginConnect("127.0.0.1", 70000);
  EXPECT_EQ(Reports("failed "), "failed ");
  client.BeginConnect("127.0.0.1", port);
  // The second attempt fails at once and leaves the first one to succeed, which gives "failed
  // connected ".
  client.BeginConnect("127.0.0.1", port);
  EXPECT_EQ(Reports("connected "), "failed connected ");
}

TEST_F(KcpOverUdp, ReportsEachWayOfEndingOnce) {
  ExpectError("slip");
  ExpectError("a broken frame");
  client.BeginConnect("127.0.0.1", port);
  client.Disconnect();
  EXPECT_EQ(Reports("ended "), "ended ") << "while connecting";

  // The way that closes the host's socket has to stay last, since no later Connect could succeed.
  // Others put back what they change, such as the failing listener. The broken frame announces 5
  // bytes but brings 3.
  const std::pair<const char*, std::function<void()>> endings[] = {
      {"asked", [&] { client.Disconnect(), client.Disconnect(); }},
      {"silence", [&] { client.Update(KCPClient::timeOut); }},
      {"the program's end", [&] { engine::Destroy(KCPClient::destroyListenner->object()), world.Tick(); }},
      {"a broken frame", [&] { hostEnd->Send("\5\0abc"s); }},
      {"a failing listener",
       [&] {
         const auto before =
             std::exchange(client.OnMsgReceived, [](auto) { throw std::runtime_error("slip"); });
         client.Send("hello");
         RunUntil([&] { return !client.Connected(); });
         client.OnMsgReceived = before;
       }},
      {"the host is gone", [&] { close(std::exchange(host, -1)), client.Send("hello"); }},
  };
  for (const auto& [way, end] : endings) {
    Connect();
    received.clear();
    // A full round trip proves that the line works before it is ended, so the report cannot stem
    // from a failed start.
    client.Send("hello");
    ASSERT_TRUE(RunUntil([&] { return !received.empty(); })) << way;
    for (int frame = 0; frame < 20; ++frame) Frame();  // until it is acknowledged
    end();
    EXPECT_EQ(Reports("ended "), "ended ") << way;
    EXPECT_FALSE(client.Connected()) << way;
  }
}
