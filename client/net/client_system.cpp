/*
 * Carries messages between the game and one server connection. Requests and notices enter a queue
 * that Advance empties until a request has to wait for its reply; OnMsgReceive hands what arrives
 * to standing handlers and to the waiting request, and FinishRequest then frees the turn for the
 * next one. Handlers and listeners may call Init() in the middle of this, which swaps line_ for a
 * new one. Hence methods hold their own pointer to the line and compare it with line_ after
 * calling out. Init() must have run before the other methods, since they use line_ and memData
 * unchecked.
 */
#include "client/net/client_system.h"

#include <google/protobuf/util/json_util.h>

#include <deque>

#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/net/server_words.h"
#include "client/net/tcp_client.h"
#include "engine/objects/routine.h"
#include "engine/system/clock.h"

namespace VelGame {

struct ClientSystem::Line {
  TCPClientEx client;
  std::map<Msg::MsgType, RequestHandler> handlers;
  std::deque<Queued> queue;
  std::optional<Queued> inFlight;
  // The reply type of the request in flight. It keeps its old value afterwards, so it means
  // something only while inFlight is set.
  Msg::MsgType awaited{};
  std::map<Msg::MsgType, RequestHandler> outOfTurn;  // by the reply that they await
  bool sending = false;

  // The program ends: Init leaves nothing to do here. A slow reply may have held back what the player has
  // seen happen: it goes out now.
  ~Line() {
    // The callback holds a bare pointer to the ClientSystem, which may itself be going, so it must
    // not run from here. After a reset the queue is already empty and nothing is sent below.
    client.OnDisconnected = nullptr;
    for (const auto& waiting : queue) client.Send(waiting.body);
    client.Finish();
  }
};

static const std::string& NameOf(Msg::MsgType type) { return Msg::MsgType_Name(type); }

// Milliseconds from 1970 to what the device's own clock reads.
static double LocalMilliseconds() {
  // Whole seconds are turned into local time and the fraction is added back: 100.25 with a local
  // reading of 3700 gives 3700250.
  const double now = engine::Clock::Now(), whole = std::floor(now);
  return (double(engine::Clock::Local(int64_t(whole)).Reading()) + now - whole) * 1000;
}

void ClientSystem::Init() {
  // The old line may be in the middle of a call: whoever runs in it keeps it alive until that ends.
  if (const auto old = std::exchange(line_, std::make_shared<Line>())) {
    // The callbacks go before Disconnect, so that closing the old connection raises no event and
    // reaches no handler.
    old->client.OnResult = nullptr;
    old->client.OnDisconnected = nullptr;
    old->client.OnMsgReceived = nullptr;
    old->client.Disconnect();
    old->handlers.clear();
    old->outOfTurn.clear();
    // Dropping the queued requests, and the one in flight below, runs their Endings, which tell
    // the waiting routines that no reply will come.
    old->queue.clear();
    old->inFlight.reset();
  }
  if (memData) memData->Delete();
  memData = MemTableBase::CreateTable<MemTableBase>("MemClient");
  co_PingTimeOut_ = {};
}

bool ClientSystem::Connected() const { return line_->client.Connected(); }
const TCPClientEx& ClientSystem::Connection() const { return line_->client; }
void ClientSystem::Disconnect() {
  // Keeps the line alive should a listener answer the disconnection with Init().
  const auto line = line_;
  line->client.Disconnect();
}

void ClientSystem::Connect(const std::string& ip, int port, std::function<void(bool)> handler) {
  // With a connection already up nothing happens, and the handler is not called.
  if (Connected()) return;
  const auto line = line_;
  const std::weak_ptr<Line> weak = line;  // the client must not keep its own line alive
  line->client.OnResult = [this, weak, handler, ip, port](bool success) {
    // This must come before the handler, which may start new pings with a timeout of their own, as
    // GameServerConfig does.
    if (success) co_PingTimeOut_.Stop();  // it was begun without a connection, and would end this one
    handler(success);
    if (const auto now = weak.lock(); success && now == line_)
      OnConnected(now, ip + ":" + std::to_string(port));
  };
  line->client.OnDisconnected = [this] { OnDisconnect(); };
  line->client.OnMsgReceived = [this, weak](const std::string& body) {
    if (const auto now = weak.lock(); now == line_) OnMsgReceive(now, body);
  };
  // An attempt that fails at once by throwing reaches the handler in the same way as one that
  // fails later: as false.
  try {
    line->client.BeginConnect(ip, port);
  } catch (const std::exception& error) {
    engine::Log::Error(std::string("Connect Err:") + error.what());
    handler(false);
  }
}

void ClientSystem::OnConnected(const std::shared_ptr<Line>& line, const std::string& address) {
  engine::Log::Info("NetWork Connet:" + address);
  expulsion.clear();
  memData->SendEvent(EEventType::NetConnetRet);
  // RegisterMessage writes to line_, so after a reset by a listener these handlers would land on
  // the wrong line.
  if (line != line_) return;
  RegisterMessage(Msg::ThePong, Decode<Msg::Pong>(this, [this](auto pong) {
                    // Counts on the pong to bring back the sendtime of the ping, which SendPing
                    // took from the same clock: sent at 5000 and read at 5080 makes 80.
                    const double passed = LocalMilliseconds() - double(pong->sendtime());
                    ping = int32_t(std::clamp(passed, -1e9, 1e9));  // a server may send anything
                    engine::Log::Info(engine::Format("Ping:{0}ms", ping));
                    co_PingTimeOut_.Stop();
                  }));
  RegisterMessage(Msg::TheOprateFailed, [this](std::string_view body) { OnOprateFailed(body); });
  RegisterMessage(Msg::TheNoteServerInfo, Decode<Msg::NoteServerInfo>(this, [this](auto note) {
                    memData->SendEvent(EEventType::NetNoteInfo, note);
                  }));
  RegisterMessage(Msg::TheNotifyCloseServer, Decode<Msg::NotifyCloseServer>(this, [this](auto note) {
                    memData->SendEvent(EEventType::NetCloseServer, note);
                  }));
  RegisterMessage(Msg::TheNotifyDisconnected, [this](std::string_view) { Disconnect(); });
  RegisterMessage(Msg::TheNewFinishAchievement, [](std::string_view) {
    MemPlayer& player = *DataSystem::Instance().memPlayer;
    player.hasAchievementRewards = true;
    // A negative count is taken as none: -1 becomes 1, and 2 becomes 3.
    player.achievementRewardsNum = std::max(player.achievementRewardsNum, 0) + 1;
    player.SendEvent(EEventType::CheckAchievementMenu);
  });
  RegisterMessage(Msg::TheNewFinishDailyTask, Decode<Msg::NewFinishDailyTask>(this, [this](auto task) {
                    memData->SendEvent(EEventType::NotifyNewDailyTask, task);
                    MemPlayer& player = *DataSystem::Instance().memPlayer;
                    player.hasDailyQuest = true;
                    player.SendEvent(EEventType::CheckDailyQuestMenu);
                  }));
}

void ClientSystem::OnDisconnect() {
  engine::Log::Warning("Network Disconnect");
  engine::Guarded("network", [&] { memData->SendEvent(EEventType::NetDisConnet); });
}

// --- sending ---

std::shared_ptr<const google::protobuf::Message> ClientSystem::Copy(const google::protobuf::Message& msg) {
  // New() makes an empty message of the same concrete type, which is known here only by its base
  // class.
  std::shared_ptr<google::protobuf::Message> copy(msg.New());
  copy->CopyFrom(msg);
  return copy;
}
// A request may be dropped in the middle of a reset, where no caller's code can run: it is told from here.
static engine::Routine IE_TellOfNoReply(engine::Answer<bool> handled, std::function<void()> noReply) {
  if (!co_await handled) noReply();
}
void ClientSystem::RequestMsg(Msg::MsgType type, const google::protobuf::Message& msg, RequestHandler handler,
                              std::function<void()> noReply) {
  std::shared_ptr<Ending> ending;
  if (noReply) {
    // Arrives only once the handler has returned. If the handler throws, or the request is dropped
    // unanswered, the Ending loses the answer instead and noReply is called. After a success the
    // Ending still calls Lose, which must then change nothing.
    const engine::Answer<bool> handled;
    ending = std::make_shared<Ending>([handled] { handled.Lose(); });
    handler = [handled, handle = std::move(handler)](std::string_view body) {
      if (handle) handle(body);
      handled.Arrive(std::make_shared<bool>(true));
    };
    IE_TellOfNoReply(handled, std::move(noReply)).Begin(nullptr);
  }
  Queue({type, Packer::PackMsg(msg, type), Copy(msg), std::move(handler), std::move(ending), true});
}
void ClientSystem::NotifyMsg(Msg::MsgType type, const google::protobuf::Message& msg) {
  // A notice has neither handler nor Ending and waits for no reply, yet it keeps its place behind
  // a request in flight.
  Queue({type, Packer::PackMsg(msg, type), nullptr, nullptr, nullptr, false});
}
void ClientSystem::_RequestMsg(Msg::MsgType type, const google::protobuf::Message& msg,
                               RequestHandler handler) {
  // Without a connection the request is dropped, and the handler hears nothing of it.
  if (!Connected()) return;
  const auto line = line_;
  // A type without a known reply is still sent below, but its handler is not kept. For a reply
  // type already awaited out of turn, the new handler replaces the old one.
  if (Msg::MsgType reply; !Req2ResMsgType(type, reply)) {
    engine::Log::Warning("Cant Register ResHandler:" + NameOf(type) + "Response");
  } else if (handler) {
    if (!line->outOfTurn.insert_or_assign(reply, std::move(handler)).second)
      engine::Log::Warning("Request ResHandler Repeat!" + NameOf(reply));
    memData->SendEvent(EEventType::NetRequest, type, Copy(msg));
  }
  engine::Log::Info("Send Msg:" + NameOf(type));
  line->client.Send(Packer::PackMsg(msg, type));
}
void ClientSystem::TestReq2Res() {
  Msg::TestRequest request;
  request.set_reqid(100);
  RequestMsg(Msg::TheTestRequest, request, Decode<Msg::TestRequestResponse>(this, [](auto reply) {
               std::string text;
               if (google::protobuf::util::MessageToJsonString(*reply, &text).ok())
                 engine::Log::Info("Test Response:" + text);
             }));
}
void ClientSystem::Queue(Queued message) {
  line_->queue.push_back(std::move(message));
  Advance(line_);
}

// Sends what may go out now. The line is kept alive: a failed send can end in a reset before it returns.
void ClientSystem::Advance(std::shared_ptr<Line> line) {
  if (line->sending) return;  // asked for by a listener of this very send: the loop below takes it
  line->sending = true;
  // With a notice, a request that has a handler and another notice queued, the first two go out
  // now. The last waits until the request has ended and Advance is called again, by Update or by a
  // new message.
  while (line == line_ && !line->inFlight && !line->queue.empty()) {
    Queued next = std::move(line->queue.front());
    line->queue.pop_front();
    if (!next.isRequest) {
      engine::Log::Info("Notify Msg:" + NameOf(next.type));
      line->client.Send(next.body);
      continue;
    }
    // Also writes the awaited reply type. A request dropped here destroys its Ending at the end of
    // this pass, so whoever waits is told.
    if (!Connected() || !Packer::Req2ResMsgType(next.type, line->awaited)) {
      engine::Log::Warning("Cant Register ResHandler:" + NameOf(next.type) + "Response");
      continue;
    }
    // Taken out beforehand, because next is moved into inFlight, and a listener that resets the
    // line clears that too.
    const auto type = next.type;
    const auto message = next.message;
    const std::string body = std::move(next.body);
    if (next.handler) {  // else nobody waits for the reply, nor does the wait screen
      line->inFlight = std::move(next);
      // A listener's failure must not hold up everything behind this request.
      engine::Guarded("network", [&] { memData->SendEvent(EEventType::NetRequest, type, message); });
    }
    // The listener of NetRequest has reset the line: this request was dropped with it and must not
    // go out.
    if (line != line_) break;
    engine::Log::Info("Send Msg:" + NameOf(type));
    line->client.Send(body);
  }
  line->sending = false;
}

void ClientSystem::Update(float delta) {
  const auto line = line_;
  line->client.Update(delta);
  // Comes after the client's update, so a request that ended during it makes room for the next one
  // in the same frame.
  if (line == line_) Advance(line);
}

// --- receiving ---

bool ClientSystem::RegisterMessage(Msg::MsgType type, RequestHandler handler) {
  if (!Connected()) return false;
  // The index creates an empty handler for a new type, so a filled one means that an earlier
  // registration is being replaced.
  auto& known = line_->handlers[type];
  if (known) engine::Log::Warning("Request Handler Repeat!" + NameOf(type));
  known = std::move(handler);
  return true;
}
bool ClientSystem::UnregisterMessage(Msg::MsgType type) { return line_->handlers.erase(type) > 0; }
bool ClientSystem::HasWaitRes(Msg::MsgType response) const {
  return (line_->inFlight && line_->awaited == response) || line_->outOfTurn.contains(response);
}

void ClientSystem::OnMsgReceive(const std::shared_ptr<Line>& line, const std::string& body) {
  const auto type = Packer::UnpackMsgType(body);
  const auto name = Msg::MsgType_IsValid(type) ? NameOf(type) : std::to_string(type);
  // A handler that throws is reported as NetMsgFail, unless a reset has meanwhile replaced the
  // line and its listeners. An empty handler is passed over.
  const auto call = [&](const RequestHandler& handler) {
    if (!handler || engine::Guarded(name, [&] { handler(body); })) return;
    if (line == line_) memData->SendEvent(EEventType::NetMsgFail, "MsgHanlderErr!msg:" + name);
  };
  const auto known = line->handlers.find(type);
  const bool standing = known != line->handlers.end();
  if (standing) call(RequestHandler(known->second));  // a copy: it may replace itself
  if (line != line_) return;
  if (!HasWaitRes(type)) {
    if (!standing) engine::Log::Warning(name + " Msg Handler Not Find");
    return;
  }
  // Taken out of the map before the call, so the handler may send the same request again. If the
  // request in flight awaits this type too, the one out of turn is served first.
  if (const auto early = line->outOfTurn.extract(type)) {
    call(early.mapped());
    if (line == line_) memData->SendEvent(EEventType::NetResponse, type, body);
    return;
  }
  // A copy, since the handler may reset the line and so clear inFlight while it runs. Requests
  // that it queues wait until FinishRequest. A handler that throws still ends its request.
  call(RequestHandler(line->inFlight->handler));
  if (line == line_) FinishRequest(line, body);
}

void ClientSystem::FinishRequest(const std::shared_ptr<Line>& line, const std::string& body) {
  // Listeners hear of the reply while the request still counts as in flight, so what they send is
  // queued behind it.
  memData->SendEvent(EEventType::NetResponse, line->awaited, body);
  if (line == line_) line->inFlight.reset();
}

void ClientSystem::OnOprateFailed(std::string_view body) {
  auto failed = std::make_shared<Msg::OprateFailed>();
  Packer::UnpackMsg(body, *failed);
  // From here on errcode holds the text for the player in place of the code; the log, the event
  // and expulsion get that text.
  failed->set_errcode(TableText(ReasonKey(failed->errcode())));
  engine::Log::Error("OprateFailed:" + failed->errcode());
  const auto line = line_;
  // A refusal comes in place of the reply: the request is over, or nothing behind it would ever be sent.
  if (line->inFlight && (failed->msgid() == line->inFlight->type || failed->msgid() == line->awaited))
    FinishRequest(line, {});
  else if (Msg::MsgType reply; Req2ResMsgType(Msg::MsgType(failed->msgid()), reply))
    line->outOfTurn.erase(reply);
  if (line == line_) memData->SendEvent(EEventType::NetMsgFail, failed);
  if (line != line_ || !failed->disconnet()) return;
  // Stored before the disconnection, so that the reason is in place when listeners hear of it.
  expulsion = failed->errcode();
  Disconnect();
}

// --- pings ---

void ClientSystem::SendPing(float pingTimeout) {
  Msg::Ping message;
  message.set_sendtime(int64_t(LocalMilliseconds()));
  NotifyMsg(Msg::ThePing, message);
  // A timeout already running is left alone, so further pings don't postpone it; a pong stops it.
  // With pings every 5 seconds and a timeout of 30, silence shows as 9999 after 15 seconds and
  // ends the connection after 30.
  if (!co_PingTimeOut_) co_PingTimeOut_ = memData->Start(IE_PingTimeOut(pingTimeout));
}
engine::Routine ClientSystem::IE_PingTimeOut(float pingTimeout) {
  co_await engine::RealSeconds(pingTimeout * 0.5f);
  ping = 9999;
  co_await engine::RealSeconds(pingTimeout * 0.5f);
  Disconnect();
}

}  // namespace VelGame
