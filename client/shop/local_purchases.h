// Purchases without money, for playing against the local game server.
#pragma once
#include "client/shop/iap_system.h"
#include "client/ui/dialog.h"

namespace VelGame {

// Puts a store that takes no money in place of the machine's, and has its purchases granted by the local
// server that listens on this port. Before the first login.
void UseLocalPurchases(int grantPort);

// That store's question to the player. Closing it in any other way than by its button means no.
class DlgStandInStore : public Dialog {
  COMPONENT(DlgStandInStore)
 public:
  static constexpr std::string_view DlgName = "DlgStandInStore";
  engine::Ref<engine::Text> textProduct, textPrice;
  engine::Ref<TouchController> touchBuy;

  void Ask(const IAPSystem::Product& product, std::function<void(bool buys)> answer);

 protected:
  void OnCreated() override;

 private:
  void Answer(bool buys);
  std::function<void(bool)> answer_;
};

}  // namespace VelGame
