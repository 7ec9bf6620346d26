// The one way to the game server.
#pragma once
#include "client/core/mem_table.h"
#include "client/core/singleton.h"
#include "client/proto/packer.h"

namespace VelGame {

class GameServerConfig;
class TCPClientEx;

// Sends messages in the order in which they were asked for, with at most one request in flight; pairs each
// request with its reply; hands every other message to the handler registered for it; and tells all that
// happens to the connection on the table "MemClient". A scene that hears NetDisConnet resets it with Init():
// that drops everything queued, every handler and every listener.
class ClientSystem : public Singleton<ClientSystem> {
 public:
  // Given a message body as it came. What it throws is caught, logged and raised as NetMsgFail.
  using RequestHandler = std::function<void(std::string_view body)>;
  // The usual handler: decodes the message for its owner, and is skipped once that is gone.
  template <class M, class F>
  static RequestHandler Decode(engine::Ref<engine::Entity> owner, F function) {
    return [owner, function](std::string_view body) {
      if (!owner) return;
      auto message = std::make_shared<M>();
      Packer::UnpackMsg(body, *message);
      function(std::move(message));
    };
  }

  void Init() override;
  void Connect(const std::string& ip, int port, std::function<void(bool)> handler);
  void Disconnect();
  bool Connected() const;
  const TCPClientEx& Connection() const;
  void Update(float delta);  // once a frame

  // The game sends through the short forms of requests.h, which stand on these. noReply is called, on a later
  // frame, when the request is over and the handler has not run to its end.
  void RequestMsg(Msg::MsgType type, const google::protobuf::Message& msg, RequestHandler handler,
                  std::function<void()> noReply = {});
  void NotifyMsg(Msg::MsgType type, const google::protobuf::Message& msg);
  // The same request inside a routine: its reply, or none when the connection was lost or the server refused.
  template <class Reply>
  engine::Answer<Reply> IE_RequestMsg(Msg::MsgType type, const google::protobuf::Message& msg) {
    engine::Answer<Reply> answer;
    Queue({type, Packer::PackMsg(msg, type), Copy(msg),
           [answer](std::string_view body) {
             auto reply = std::make_shared<Reply>();
             Packer::UnpackMsg(body, *reply);
             answer.Arrive(std::move(reply));
           },
           std::make_shared<Ending>([answer] { answer.Lose(); }), true});
    return answer;
  }

  // Goes out at once, ahead of all that wait for their turn, and holds none of them up.
  void _RequestMsg(Msg::MsgType type, const google::protobuf::Message& msg, RequestHandler handler);
  static bool Req2ResMsgType(Msg::MsgType reqType, Msg::MsgType& resType) {
    return Packer::Req2ResMsgType(reqType, resType);
  }
  void TestReq2Res();  // writes the answer to a test request to the log

  // Standing handlers of messages that the server sends unasked; only while connected.
  bool RegisterMessage(Msg::MsgType type, RequestHandler handler);
  bool UnregisterMessage(Msg::MsgType type);
  bool HasWaitRes(Msg::MsgType response) const;  // its request is in flight

  void SendPing(float pingTimeout);

  engine::Ref<MemTableBase> memData;  // "MemClient"
  engine::Ref<GameServerConfig> Config;
  int32_t ping = 0;  // milliseconds; 9999: the server is silent
  // Why the server has thrown the player out, for the title to say: the alert went with its scene.
  std::string expulsion;

 private:
  // Runs its function when the last copy is gone: a request that is dropped, however it happens, tells its
  // routine.
  struct Ending {
    std::function<void()> function;
    explicit Ending(std::function<void()> f) : function(std::move(f)) {}
    ~Ending() { function(); }
  };
  struct Queued {
    Msg::MsgType type;
    std::string body;
    std::shared_ptr<const google::protobuf::Message> message;
    RequestHandler handler;
    std::shared_ptr<Ending> ending;
    bool isRequest;
  };
  struct Line;  // one connection with its handlers and its queue; replaced whole by a reset
  static std::shared_ptr<const google::protobuf::Message> Copy(const google::protobuf::Message& msg);
  void Queue(Queued message);
  void Advance(std::shared_ptr<Line> line);
  void OnConnected(const std::shared_ptr<Line>& line, const std::string& address);
  void OnDisconnect();
  void OnMsgReceive(const std::shared_ptr<Line>& line, const std::string& body);
  void FinishRequest(const std::shared_ptr<Line>& line, const std::string& body);
  void OnOprateFailed(std::string_view body);
  engine::Routine IE_PingTimeOut(float pingTimeout);

  std::shared_ptr<Line> line_;
  engine::Running co_PingTimeOut_;
};

}  // namespace VelGame
