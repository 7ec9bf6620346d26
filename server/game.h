#pragma once

#include <functional>
#include <random>
#include <stdexcept>
#include <string>
#include <vector>

#include "client/proto/msg.pb.h"
#include "server/account.pb.h"
#include "server/tables.h"

namespace server {

/// A message as it travels: length, id, content.
std::string Frame(const google::protobuf::Message& message);

/// Thrown by a rule that turns a request down. The player reads the text of this key.
struct Refused : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// What the rules work on: the account, the tables, the time, and the messages to send besides the reply.
struct Game {
  Game(std::filesystem::path tableFolder, std::function<double()> seconds);

  Account account;
  Tables tables;
  std::function<double()> clock;  // seconds since 1970
  std::mt19937 random{std::random_device{}()};
  std::string pushes;  // frames that go out behind the reply

  Msg::PlayerLogin2Response& Player() { return *account.mutable_player(); }
  Msg::PlayerExtendInfo& Extra() { return *account.mutable_extra(); }
  int64_t Now() const { return int64_t(clock()); }
  void Push(const google::protobuf::Message& message) { pushes += Frame(message); }

  /// Puts a new player into the account.
  void BeginAnew();
};

}  // namespace server
