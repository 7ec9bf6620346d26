// What goes wrong between client and server.
#pragma once
#include "client/shop/iap_system.h"
#include "engine/system/random.h"
#include "server/game_server.h"
#include "tests/month/diary.h"
#include "tests/support/accounts.h"

namespace VelGame {

// Sees every message and lets some fail, rather the rare ones. It complains of each error in
// the log that no fault of its own explains.
class Mishaps {
 public:
  Mishaps(server::GameServer& server, Diary& diary, uint32_t seed);
  ~Mishaps();

  void BetweenFrames();  // lets stalled replies go in their time, and books purchases
  void BookClaims();
  bool IsStalling() const { return framesOfStall_ > 0; }
  // In place of the local server's second port, whose answers come in real time.
  std::unique_ptr<PurchaseGrant> Till();

  std::vector<server::Fault> possible;  // none: all goes well
  bool isClientBehind = false;          // it has missed a reply since its login, and plays on
  std::optional<Holdings> atLogin;      // the server's valuables, for whoever takes them
  int dayOfLogin = 0;
  std::map<Msg::MsgType, int> met;
  std::map<server::Fault, int> planted;

 private:
  std::optional<server::Fault> See(server::Game& game, Msg::MsgType type, const std::string& content);
  void ExpectPaidOnce(server::Game& game, Msg::MsgType type, const std::string& content);
  void Hear(const std::string& error);

  struct Claim {
    std::string product, receipt;
    engine::Answer<IAPGrantResult> answer;
  };
  void Book(server::Game& game, const Claim& claim);

  server::GameServer& server_;
  Diary& diary_;
  engine::Random dice_;
  const server::Rules rules_;
  const int receiver_;
  int week_ = 0;
  std::map<Msg::MsgType, int> dullness_;  // grows as one comes and fails in that week
  std::string excused_;                   // a part of the error that the last fault brings
  int framesOfStall_ = 0;
  std::vector<Claim> claims_;
  std::set<std::string> receiptsPaid_;
};

}  // namespace VelGame
