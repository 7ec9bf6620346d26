// A transport over reliable UDP that can stand in for TCPClientEx.
#pragma once
#include <atomic>
#include <thread>

#include "client/net/kcp_connection.h"
#include "engine/objects/object.h"

namespace VelGame {

// Bodies as KCP messages: a 2-byte length, low byte first, and the body, cut into pieces of 1024 bytes.
class KcpFraming {
 public:
  static std::vector<std::string> Pieces(std::string_view body);
  // The body that this piece completes. None ever comes after a piece that doesn't fit its frame.
  std::optional<std::string> Join(std::string_view piece);
  bool IsBroken() const { return broken_; }

 private:
  std::string recvBuf_;
  bool broken_ = false;
};

// One KCP connection. It connects, sends and receives on a thread of its own; its operations and all
// callbacks belong to the main thread, which calls Update() once a frame. Each end of a connection is
// reported exactly once, except to an owner that destroys it.
class KCPClient : public engine::Entity {
 public:
  static constexpr uint16_t pakSize = 65535, pakLenSize = 2;
  static constexpr int timeOut = 20;  // summed up steps without a body
  enum class E_State { Connecting, Running, Stopping, Stoped };

  // Lives as long as the program, and so tells of its end.
  class DestroyListenner : public engine::Component {
    COMPONENT(DestroyListenner)
   public:
    engine::Event<> destroyed;

   protected:
    void OnDestroyed() override { destroyed(); }
  };
  static inline engine::Ref<DestroyListenner> destroyListenner;

  std::function<void(bool)> OnResult;
  std::function<void()> OnDisconnected;
  std::function<void(std::string)> OnMsgReceived;  // a complete body; an exception closes the connection

  ~KCPClient() override { Disconnect(); }
  const engine::ClassInfo& Type() const override { return engine::Object::ClassInfo_(); }  // has no fields

  void BeginConnect(const std::string& address, int port);
  bool Connected() const { return clientState_ == E_State::Running || clientState_ == E_State::Stopping; }
  void Update(float delta);
  void Send(std::string_view body);  // dropped while not connected; throws for more than pakSize bytes
  void Disconnect();
  void OnDestroyed() { Disconnect(); }

 private:
  void CompleteConnect();
  void Deliver(float delta);
  void Stopped();
  // On the background thread.
  void Loop();
  void SendQueued();
  void Recv(std::string_view data);

  std::atomic<E_State> clientState_ = E_State::Stoped;
  int rlt_ = 0;  // to report: 1 connected, -1 failed
  float dur_ = 0;
  SwitchQueue<std::string> recvQueue_, sendQueue_;
  SwitchQueue<std::function<void()>> forMainThread_;
  std::optional<KcpConnection> client_;
  KcpFraming framing_;
  std::jthread background_;  // last, so that it has ended before what it uses goes
};

}  // namespace VelGame
