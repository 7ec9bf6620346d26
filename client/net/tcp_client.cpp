#include "client/net/tcp_client.h"

#include <netdb.h>
#include <netinet/tcp.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/system/log.h"

namespace VelGame {

// Takes a copy: a scene may reset the network client in the middle of a callback, which takes it away.
template <class Callback, class... A>
static void Tell(Callback callback, A&&... values) {
  if (callback) callback(std::forward<A>(values)...);
}

// What the connecting thread shares with its client. The client may be gone before the thread has ended:
// whoever lets go last closes the socket.
struct TCPClientEx::Attempt {
  addrinfo* addresses = nullptr;
  int socket = -1;
  std::atomic<int> result = 0;  // 0: none yet, 1: connected, -1: failed

  ~Attempt() {
    if (socket >= 0) close(socket);
    if (addresses) freeaddrinfo(addresses);
  }
  void Run() {
    const addrinfo* next = addresses;
    while (next && !Connect(*next)) next = next->ai_next;
    result.store(next ? 1 : -1, std::memory_order_release);
  }
  bool Connect(const addrinfo& address) {
    if (socket >= 0) close(socket);
    socket = ::socket(address.ai_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int on = 1, buffer = 65536;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    setsockopt(socket, SOL_SOCKET, SO_RCVBUF, &buffer, sizeof buffer);
    setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &buffer, sizeof buffer);
    if (socket < 0 || connect(socket, address.ai_addr, address.ai_addrlen) != 0) return false;
    // Sends block the main thread: not for ever. Set earlier, this would cut the connecting short, too.
    const timeval patience{5, 0};
    setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    return true;
  }
};

TCPClientEx::~TCPClientEx() { Close(); }

void TCPClientEx::BeginConnect(const std::string& address, int port) {
  auto attempt = std::make_shared<Attempt>();
  if (Connected()) {
    attempt->result = -1;
    attempt_ = attempt;
    return;
  }
  addrinfo hints{};
  hints.ai_socktype = SOCK_STREAM;
  if (const int error =
          getaddrinfo(address.c_str(), std::to_string(port).c_str(), &hints, &attempt->addresses))
    throw std::runtime_error(std::string(gai_strerror(error)) + ": " + address);
  attempt_ = attempt;
  std::thread([attempt] { attempt->Run(); }).detach();
}

std::string TCPClientEx::RemoteAddr() const {
  sockaddr_storage peer{};
  socklen_t size = sizeof peer;
  auto* address = reinterpret_cast<sockaddr*>(&peer);
  char text[NI_MAXHOST] = "";
  if (getpeername(socket_, address, &size) == 0)
    getnameinfo(address, size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
  return text;
}

void TCPClientEx::TakeResult() {
  if (!attempt_) return;
  const int result = attempt_->result.load(std::memory_order_acquire);
  if (!result) return;
  const auto attempt = std::exchange(attempt_, nullptr);
  if (result > 0) {
    socket_ = std::exchange(attempt->socket, -1);
    head_.clear();
    body_.clear();
    sent_ = received_ = 0;
    readedHead_ = false;
    dur_ = 0;
  }
  Tell(OnResult, result > 0);
}

void TCPClientEx::Update(float delta) {
  TakeResult();
  if (!Connected()) return;
  Read();
  if (!Connected()) return;
  dur_ += delta;
  if (dur_ < KHeartbeatMaxTime) return;
  engine::Log::Error("Disconnect cause timeout120");
  Lost();
}

void TCPClientEx::Read() {
  const auto start = std::chrono::steady_clock::now();
  int readable = 0;
  ioctl(socket_, FIONREAD, &readable);
  size_t available = size_t(std::max(readable, 0));
  if (!available) {  // nothing there, or the end of it
    char peeked;
    const auto count = recv(socket_, &peeked, 1, MSG_PEEK | MSG_DONTWAIT);
    if (count == 0 || (count < 0 && errno != EAGAIN && errno != EWOULDBLOCK && errno != EINTR)) Lost();
    return;
  }
  while (available && Connected()) {
    if (!readedHead_) {
      if (!Receive(head_, 4, available)) return;
      uint32_t size = 0;
      for (int i = 3; i >= 0; --i) size = size << 8 | uint8_t(head_[size_t(i)]);
      if (size > mostBodyBytes) {
        engine::Log::Error("the server announced a message of " + std::to_string(size) +
                           " bytes: closing the connection");
        return Lost();
      }
      bodySize_ = size;
      readedHead_ = true;
      body_.clear();
      if (size) {
        dur_ = 0;
        continue;
      }
    } else if (!Receive(body_, bodySize_, available)) {
      return;
    }
    readedHead_ = false;
    head_.clear();
    dur_ = 0;
    try {
      Tell(OnMsgReceived, std::exchange(body_, {}));
    } catch (...) {
      engine::Log::Caught("network");
      return Disconnect();
    }
    if (std::chrono::steady_clock::now() - start > std::chrono::seconds(1))
      return;  // the rest waits for the next frame
  }
}

// True when `into` holds all that is wanted. It grows with what arrives, not with what was announced.
bool TCPClientEx::Receive(std::string& into, size_t wanted, size_t& available) {
  const size_t before = into.size(), most = std::min(wanted - before, available);
  into.resize(before + most);
  const auto count = recv(socket_, into.data() + before, most, MSG_DONTWAIT);
  into.resize(before + size_t(std::max<ssize_t>(count, 0)));
  available -= size_t(std::max<ssize_t>(count, 0));
  received_ += into.size() - before;
  if (count <= 0) available = 0;  // an error or the end shows at the next frame's look
  return into.size() == wanted;
}

void TCPClientEx::Send(std::string_view body) {
  if (!Connected()) return;
  std::string frame(4, '\0');
  for (int i = 0; i < 4; ++i) frame[size_t(i)] = char(body.size() >> 8 * i);
  frame += body;
  for (size_t sent = 0; sent < frame.size();) {
    const auto count = send(socket_, frame.data() + sent, frame.size() - sent, MSG_NOSIGNAL);
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) return Lost();
    sent += size_t(count);
  }
  sent_ += frame.size();
}

void TCPClientEx::Disconnect() {
  if (Connected()) Lost();
}
// Closed with replies unread, a connection takes back what the server has not read yet. A server hangs up
// when it has come to the end.
void TCPClientEx::Finish() {
  if (!Connected()) return;
  shutdown(socket_, SHUT_WR);
  const timeval patience{1, 0};
  setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
  char reply[4096];
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(2);
  while (recv(socket_, reply, sizeof reply, 0) > 0 && std::chrono::steady_clock::now() < end) continue;
  Close();
}
void TCPClientEx::Close() {
  if (socket_ < 0) return;
  shutdown(socket_, SHUT_RDWR);
  close(std::exchange(socket_, -1));
}
void TCPClientEx::Lost() {
  Close();
  Tell(OnDisconnected);
}

}  // namespace VelGame
