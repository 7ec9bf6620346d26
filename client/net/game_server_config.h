// Where the game server is, and the pings that keep the connection alive.
#pragma once
#include "engine/objects/routine.h"

namespace VelGame {

// Sits on the title scene with the server's address; the first one stays for good, later copies destroy
// themselves. It moves the network client once a frame.
class GameServerConfig : public engine::Component {
  COMPONENT(GameServerConfig)
 public:
  static inline engine::Ref<GameServerConfig> mySeverConfig;

  std::string ip;
  int32_t port = 0;
  float PingTime = 5;      // seconds between two pings
  float PingTimeout = 30;  // seconds without an answer until the connection is dropped

  // False when no address is set: the handler is not called then.
  bool Connet(std::function<void(bool)> handler);
  void Disconnect();

 protected:
  void OnCreated() override;
  void OnStarted() override;
  void OnFrame() override;

 private:
  engine::Routine IE_StarPing();
  engine::Running co_ping_;
};

}  // namespace VelGame
