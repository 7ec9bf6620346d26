#include "server/game_server.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <iostream>
#include <system_error>

#include "server/purchases.h"

namespace server {

static constexpr size_t longestFrame = 1 << 20;  // no message of a client comes near it
static constexpr size_t mostUnsent = 8 << 20;    // bytes; a client that lets more wait has stopped reading

std::function<double()> FastClock(double speed) {
  const auto now = [] {
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
  };
  return [=, begin = now()] { return begin + (now() - begin) * speed; };
}

GameServer::Listener::Listener(int wantedPort) {
  const auto check = [this](int result, const char* what) {
    if (result >= 0) return result;
    const std::system_error error(errno, std::generic_category(), what);
    Close();
    throw error;
  };
  socket = check(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), "socket");
  const int on = 1;
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(uint16_t(wantedPort));
  socklen_t size = sizeof address;
  check(bind(socket, reinterpret_cast<sockaddr*>(&address), size), "can't use this port");
  check(listen(socket, 8), "listen");
  check(getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size), "getsockname");
  port = ntohs(address.sin_port);
}
void GameServer::Listener::Close() {
  if (socket >= 0) close(std::exchange(socket, -1));
}

GameServer::GameServer(Options options)
    : options_(std::move(options)),
      door_(options_.port),
      grantDoor_(0),
      game_(options_.tables, options_.clock) {
  rules_.BeginAnew(game_);
  if (!options_.data.empty()) keeper_.emplace(game_, options_.data);
  wake_ = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
  if (wake_ < 0) throw std::system_error(errno, std::generic_category(), "eventfd");
  thread_ = std::thread([this] { Run(); });
}

void GameServer::Stop() {
  if (!thread_.joinable()) return;
  {
    std::lock_guard lock(mutex_);
    stopping_ = true;
  }
  Wake();
  thread_.join();
  door_.Close();
  grantDoor_.Close();
  close(wake_);
}

void GameServer::Wake() {
  const uint64_t one = 1;
  [[maybe_unused]] auto written = write(wake_, &one, sizeof one);
}

void GameServer::Run() {
  std::unique_lock lock(mutex_);
  const std::pair<std::list<Connection>*, Handler> channels[] = {
      {&connections_, &GameServer::Handle}, {&grantConnections_, &GameServer::HandleGrant}};
  while (!stopping_) {
    std::vector<pollfd> sockets{
        {wake_, POLLIN, 0}, {door_.socket, POLLIN, 0}, {grantDoor_.socket, POLLIN, 0}};
    for (const auto& [connections, handle] : channels)
      for (const auto& connection : *connections)
        sockets.push_back({connection.socket, short(connection.out.empty() ? POLLIN : POLLIN | POLLOUT), 0});
    lock.unlock();
    poll(sockets.data(), sockets.size(), -1);
    lock.lock();

    if (sockets[0].revents) {
      uint64_t count;
      [[maybe_unused]] auto taken = read(wake_, &count, sizeof count);
    }
    size_t index = 3;
    for (const auto& [connections, handle] : channels) {
      for (auto& connection : *connections) {
        if (sockets[index++].revents & (POLLIN | POLLHUP | POLLERR)) Receive(connection, handle);
        Send(connection);
      }
      connections->remove_if([](const Connection& connection) { return connection.socket < 0; });
    }
    if (sockets[1].revents) Accept(door_, connections_);
    if (sockets[2].revents) Accept(grantDoor_, grantConnections_);
  }
  if (keeper_) keeper_->Store();
  connections_.splice(connections_.end(), grantConnections_);
  for (auto& connection : connections_) close(connection.socket);
  connections_.clear();
}

void GameServer::Accept(const Listener& listener, std::list<Connection>& into) {
  const int client = accept4(listener.socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
  if (client < 0) return;
  const int on = 1;
  setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
  into.push_back({client, {}, {}, {}});
}

static void End(int& socket) {
  close(socket);
  socket = -1;
}

void GameServer::Receive(Connection& connection, Handler handle) {
  char buffer[64 << 10];
  const ssize_t count = recv(connection.socket, buffer, sizeof buffer, 0);
  if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
  if (count <= 0) return End(connection.socket);
  connection.in.append(buffer, size_t(count));
  connection.traffic.received += size_t(count);
  while (connection.in.size() >= 4 && !connection.ending) {
    size_t length = 0;
    for (size_t i = 4; i-- > 0;) length = length << 8 | uint8_t(connection.in[i]);
    if (length < 2 || length > longestFrame) {
      std::cerr << "game server: a client sent a frame of " << length << " bytes; its connection is closed\n";
      return End(connection.socket);
    }
    if (connection.in.size() < 4 + length) return;
    const int id = uint8_t(connection.in[4]) | uint8_t(connection.in[5]) << 8;
    const std::string content = connection.in.substr(6, length - 2);
    connection.in.erase(0, 4 + length);
    (this->*handle)(connection, id, content);
    if (keeper_) {
      keeper_->Store();  // before the reply goes out: what it grants is never lost
      connection.out += keeper_->NoteAfter(id);
    }
    if (connection.out.size() > mostUnsent) {
      std::cerr << "game server: a client doesn't read its replies; its connection is closed\n";
      return End(connection.socket);
    }
  }
}

void GameServer::HandleGrant(Connection& connection, int id, const std::string& content) {
  connection.ending = true;
  Grant::Claim claim;
  if (id != Grant::Claim::descriptor()->index() || !claim.ParseFromString(content)) return;
  const Account before = game_.account;
  const Grant::Verdict verdict = GrantPurchase(game_, claim);
  // A verdict makes the store forget the receipt. Without one the client keeps it, and claims again.
  if (keeper_ && !keeper_->Store())
    game_.account = before;
  else
    connection.out += Frame(verdict);
}

void GameServer::Handle(Connection& connection, int id, const std::string& content) {
  if (options_.listsReceived) received_.push_back(Msg::MsgType(id));
  if (const auto refusal = keeper_ ? keeper_->TurnAway(id) : std::nullopt) {
    connection.out += *refusal;
    return;
  }
  if (const auto fault = overseer_ ? overseer_(game_, Msg::MsgType(id), content) : std::nullopt)
    faults_.insert({id, {*fault}});
  const auto planned = faults_.find(id);
  if (planned == faults_.end()) {
    connection.out += rules_.Answer(game_, id, content);
    connection.out += std::exchange(game_.pushes, {});
    return;
  }
  const auto [fault, bytes] = planned->second;
  faults_.erase(planned);
  if (fault == Fault::refuse) {
    Msg::OprateFailed failed;
    failed.set_msgid(id);
    failed.set_errcode("TEXT_REFUSED");
    connection.out += Frame(failed);
    return;
  }
  if (fault == Fault::cut) {
    connection.ending = true;
    return;
  }
  std::string reply = rules_.Answer(game_, id, content) + std::exchange(game_.pushes, {});
  switch (fault) {
    case Fault::stall:
      connection.stalled += reply;
      break;
    case Fault::cutInFrame:
      connection.out += reply.substr(0, bytes);
      connection.ending = true;
      break;
    case Fault::brokenBody:
      // A field that ends before its value.
      connection.out += std::string("\x03\0\0\0", 4) + reply.substr(4, 2) + '\x08';
      break;
    default:
      connection.out += "\xff\xff\xff\xff" + reply.substr(4);
  }
}

void GameServer::Send(Connection& connection) {
  while (connection.socket >= 0 && !connection.out.empty()) {
    const ssize_t count = send(connection.socket, connection.out.data(), connection.out.size(), MSG_NOSIGNAL);
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
    if (count < 0) return End(connection.socket);
    connection.out.erase(0, size_t(count));
    connection.traffic.sent += size_t(count);
  }
  if (connection.ending && connection.socket >= 0) End(connection.socket);
}

void GameServer::On(Msg::MsgType message, Fault fault, size_t bytes) {
  std::lock_guard lock(mutex_);
  faults_.insert({message, {fault, bytes}});
}

void GameServer::Oversee(Overseer overseer) {
  std::lock_guard lock(mutex_);
  overseer_ = std::move(overseer);
  options_.listsReceived = false;
}

void GameServer::Release() {
  std::lock_guard lock(mutex_);
  for (auto& connection : connections_) connection.out += std::exchange(connection.stalled, {});
  Wake();
}

Account GameServer::State() {
  std::lock_guard lock(mutex_);
  return game_.account;
}

void GameServer::Change(const std::function<void(Account&)>& change) {
  std::lock_guard lock(mutex_);
  change(game_.account);
}

void GameServer::Push(const google::protobuf::Message& message) {
  std::lock_guard lock(mutex_);
  for (auto& connection : connections_) connection.out += Frame(message);
  Wake();
}

std::vector<Msg::MsgType> GameServer::Received() {
  std::lock_guard lock(mutex_);
  return received_;
}

void GameServer::CutConnections() {
  std::lock_guard lock(mutex_);
  for (auto& connection : connections_) connection.ending = true;
  Wake();
}

void GameServer::WithGame(const std::function<void(Game&)>& function) {
  std::lock_guard lock(mutex_);
  function(game_);
}

std::optional<GameServer::Traffic> GameServer::NewestTraffic() {
  std::lock_guard lock(mutex_);
  if (connections_.empty() || connections_.back().ending) return {};
  const Connection& newest = connections_.back();
  return Traffic{newest.traffic.received, newest.traffic.sent + newest.out.size()};
}

}  // namespace server
