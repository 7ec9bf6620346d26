// KCP over a UDP socket.
#pragma once
#include <functional>

#include "client/net/kcp.h"
#include "client/net/switch_queue.h"

namespace VelGame {

// A conversation with one host, for one thread at a time. KCP has no greeting: the host learns the
// conversation's number from the first datagram, and a host that isn't there shows only once something is
// sent.
class KcpConnection {
 public:
  explicit KcpConnection(std::function<void(std::string_view message)> onReceived);
  ~KcpConnection() { Close(); }

  bool Connect(const std::string& host, uint16_t port);  // may wait for the host's name to be resolved
  bool Connected() const { return socket_ >= 0; }
  bool Send(std::string_view message) { return Connected() && kcp_.Send(message); }
  void Pump();  // delivers what has arrived, sends what is due, and closes when the host is gone
  void Close();

 private:
  void ReadSocket();

  std::function<void(std::string_view)> onReceived_;
  Kcp kcp_;
  SwitchQueue<std::string> packets_;
  int socket_ = -1;
};

}  // namespace VelGame
