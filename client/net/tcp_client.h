// The connection to the game server: frames of a 4-byte length, low byte first, and that many bytes.
#pragma once
#include <functional>
#include <memory>
#include <string>

namespace VelGame {

// One TCP connection. It connects on a thread of its own; all else, callbacks too, happens on the main
// thread, which calls Update() once a frame. It knows nothing of messages. Each loss of an open connection is
// reported exactly once.
class TCPClientEx {
 public:
  static constexpr float KHeartbeatMaxTime = 120;    // summed up steps without a complete part of a frame
  static constexpr size_t mostBodyBytes = 64 << 20;  // a longer frame is nonsense: the connection is closed

  std::function<void(bool)> OnResult;
  std::function<void()> OnDisconnected;
  std::function<void(std::string)> OnMsgReceived;  // a complete body; an exception closes the connection

  ~TCPClientEx();
  // address: a host name or an address text. Throws when it can't be resolved; else each of its addresses is
  // tried in turn.
  void BeginConnect(const std::string& address, int port);
  bool Connected() const { return socket_ >= 0; }
  std::string RemoteAddr() const;  // the server's, as text; empty while not connected
  void Update(float delta);
  void Send(std::string_view body);  // dropped while not connected
  void Disconnect();
  void Finish();  // the last call: waits a moment until the server has read all that was sent

  // The bytes of this connection so far. Held against the server's count, they tell whether any are on their
  // way.
  struct Traffic {
    bool connecting = false;
    size_t sent = 0, received = 0;
    bool operator==(const Traffic&) const = default;
  };
  Traffic GetTraffic() const { return {bool(attempt_), sent_, received_}; }

 private:
  struct Attempt;
  void TakeResult();
  void Read();
  bool Receive(std::string& into, size_t wanted, size_t& available);
  void Close();
  void Lost();

  std::shared_ptr<Attempt> attempt_;
  int socket_ = -1;
  std::string head_, body_;
  size_t bodySize_ = 0, sent_ = 0, received_ = 0;
  bool readedHead_ = false;
  float dur_ = 0;
};

}  // namespace VelGame
