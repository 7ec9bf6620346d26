/*
 * Keeps one server address for the whole program and drives the network client from its frames.
 * The first component to be created claims mySeverConfig; a later one destroys itself, and the
 * checks against mySeverConfig keep it from acting as the client's config.
 */
#include "client/net/game_server_config.h"

#include "client/net/client_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

void GameServerConfig::OnCreated() {
  if (mySeverConfig) return engine::Destroy(object());
  mySeverConfig = this;
  engine::Scenes::Get().KeepForever(object());
}
void GameServerConfig::OnStarted() {
  if (mySeverConfig == this) ClientSystem::Instance().Config = this;
}
void GameServerConfig::OnFrame() {
  if (mySeverConfig == this) ClientSystem::Instance().Update(engine::World::stepLength);
}

bool GameServerConfig::Connet(std::function<void(bool)> handler) {
  if (ip.empty() || port == 0) {
    engine::Log::Error("Not Set Server ip&port");
    return false;
  }
  ClientSystem::Instance().Connect(ip, port, [this, handler = std::move(handler)](bool success) {
    handler(success);
    if (!success) return;
    // Each successful connection starts the pings anew, so an earlier loop can't run beside the
    // new one. The first ping goes out before the first wait.
    co_ping_.Stop();
    co_ping_ = Start(IE_StarPing());
  });
  return true;
}
void GameServerConfig::Disconnect() { ClientSystem::Instance().Disconnect(); }

engine::Routine GameServerConfig::IE_StarPing() {
  for (;;) {
    ClientSystem::Instance().SendPing(PingTimeout);
    co_await engine::RealSeconds(PingTime);
  }
}

FIELDS(GameServerConfig, ip, port, PingTime, PingTimeout)

}  // namespace VelGame
