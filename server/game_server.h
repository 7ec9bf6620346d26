#pragma once

#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "client/proto/msg_type.pb.h"
#include "server/keeper.h"
#include "server/rules.h"

namespace server {

// What goes wrong, in place of the reply to a message.
enum class Fault {
  refuse,        // "operation failed" comes instead
  stall,         // nothing comes until Release()
  cut,           // the connection ends
  cutInFrame,    // the connection ends within the reply's frame
  brokenBody,    // the reply's bytes don't decode
  brokenLength,  // the reply announces a length beyond all sense
};

// The real time, running `speed` times as fast from now on.
std::function<double()> FastClock(double speed);

// A game server for one player on one machine, to play and to test against. It owns its thread, which alone
// talks to the sockets; all operations may be called from any other thread. It listens on the loopback
// address only.
class GameServer {
 public:
  struct Options {
    int port = 0;                                  // 0: any free one
    std::filesystem::path data;                    // the account's file; empty: nothing is kept
    std::filesystem::path tables;                  // folder of the built tables
    std::function<double()> clock = FastClock(1);  // seconds since 1970
    bool listsReceived = true;                     // for Received(); the list grows with every message
  };

  // Throws when it can't listen, or when another server has the account's file.
  explicit GameServer(Options options);
  GameServer() : GameServer(Options{}) {}
  ~GameServer() { Stop(); }
  GameServer(const GameServer&) = delete;
  GameServer& operator=(const GameServer&) = delete;

  int Port() const { return door_.port; }
  int GrantPort() const { return grantDoor_.port; }  // for purchases: client/proto/grant.proto

  // Stores the account, drops every connection and ends the thread.
  void Stop();

  // For tests.

  // Lets the next message of this kind fail. `bytes`: how much of the reply's frame goes out before a
  // cutInFrame.
  void On(Msg::MsgType message, Fault fault, size_t bytes = 5);
  // For a long game: each message is shown to the function, which may let it fail, and Received() lists no
  // more. It runs on the server's thread, and must leave the server alone.
  using Overseer = std::function<std::optional<Fault>(Game&, Msg::MsgType, const std::string& content)>;
  void Oversee(Overseer overseer);
  // Sends the replies that were stalled.
  void Release();
  // Sets how a message is answered from now on (see Rules::On).
  template <class Message, class Rule>
  void Answer(Rule rule) {
    std::lock_guard lock(mutex_);
    rules_.On<Message>(std::move(rule));
  }
  // A copy of the account as it is now.
  Account State();
  void Change(const std::function<void(Account&)>& change);
  // Sends a message to every client.
  void Push(const google::protobuf::Message& message);
  // Every message received so far, in order.
  std::vector<Msg::MsgType> Received();
  void CutConnections();
  // Runs the function on the game itself. No message is handled meanwhile.
  void WithGame(const std::function<void(Game&)>& function);
  // The bytes that the newest connection has taken in and has answered with; none when there is no
  // connection.
  struct Traffic {
    size_t received = 0, sent = 0;
  };
  std::optional<Traffic> NewestTraffic();

 private:
  struct Listener {
    explicit Listener(int wantedPort);
    Listener(const Listener&) = delete;
    ~Listener() { Close(); }
    void Close();
    int socket = -1, port = 0;
  };
  struct Connection {
    int socket;
    std::string in, out, stalled;
    bool ending = false;  // ends once `out` is sent
    Traffic traffic = {};
  };
  struct PlannedFault {
    Fault fault;
    size_t bytes = 5;
  };

  void Run();
  void Accept(const Listener& listener, std::list<Connection>& into);
  using Handler = void (GameServer::*)(Connection&, int id, const std::string& content);
  void Receive(Connection& connection, Handler handle);
  void HandleGrant(Connection& connection, int id, const std::string& content);
  void Handle(Connection& connection, int id, const std::string& content);
  void Send(Connection& connection);
  void Wake();

  Options options_;
  Listener door_, grantDoor_;
  int wake_ = -1;
  std::mutex mutex_;  // guards all below
  Game game_;
  Rules rules_;
  std::optional<Keeper> keeper_;
  std::list<Connection> connections_, grantConnections_;
  std::multimap<int, PlannedFault> faults_;
  Overseer overseer_;
  std::vector<Msg::MsgType> received_;
  bool stopping_ = false;
  std::thread thread_;
};

}  // namespace server
