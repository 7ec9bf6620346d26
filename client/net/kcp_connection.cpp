/*
 * Moves datagrams between a non-blocking UDP socket and the KCP state. Each pump reads the socket,
 * feeds KCP, delivers whole messages and then flushes, so that acknowledgements of what was just
 * read can leave in the same round.
 */
#include "client/net/kcp_connection.h"

#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <random>
#include <utility>

namespace VelGame {

static constexpr int mostPacketsPerPump = 256;  // a flood must not keep the pump from ending

KcpConnection::KcpConnection(std::function<void(std::string_view)> onReceived)
    : onReceived_(std::move(onReceived)), kcp_(std::random_device{}()) {}

bool KcpConnection::Connect(const std::string& host, uint16_t port) {
  addrinfo hints{}, *found = nullptr;
  hints.ai_socktype = SOCK_DGRAM;
  if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return false;
  socket_ = socket(found->ai_family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  // On a datagram socket this sends nothing, so success doesn't show that the host is there. It
  // fixes the peer: other senders are filtered out, and a refusal shows as ECONNREFUSED.
  if (Connected() && connect(socket_, found->ai_addr, found->ai_addrlen) != 0) Close();
  freeaddrinfo(found);
  return Connected();
}

void KcpConnection::ReadSocket() {
  char packet[Kcp::mostDatagramBytes];
  for (int i = 0; i < mostPacketsPerPump; ++i) {
    const ssize_t size = recv(socket_, packet, sizeof packet, 0);
    // An empty datagram has size 0 and is no end; an empty socket ends the reading here with
    // EAGAIN.
    if (size < 0) {
      if (errno == ECONNREFUSED) Close();
      return;
    }
    packets_.Push({packet, size_t(size)});
  }
}

void KcpConnection::Pump() {
  if (!Connected()) return;
  using namespace std::chrono;
  // Changes of the wall clock don't move this one. The cast keeps 32 bits, which wrap after about
  // 49.7 days.
  const auto now = uint32_t(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
  ReadSocket();
  for (packets_.Switch(); !packets_.Empty();) kcp_.Input(packets_.Pop(), now);
  while (const auto message = kcp_.Receive()) onReceived_(*message);
  // Any other failure is one more lost datagram.
  for (const auto& datagram : kcp_.Flush(now))
    if (Connected() && send(socket_, datagram.data(), datagram.size(), 0) < 0 && errno == ECONNREFUSED)
      Close();
  if (kcp_.IsDead()) Close();
}

void KcpConnection::Close() {
  if (Connected()) close(std::exchange(socket_, -1));
}

}  // namespace VelGame
