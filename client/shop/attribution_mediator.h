#pragma once
#include "client/core/singleton.h"

namespace VelGame {

// Tells the attribution service of purchases.
class AttributionMediator : public Singleton<AttributionMediator> {
 public:
  // Settings of the delivery; a program that is delivered with them sets them before the first purchase.
  static inline std::string developerKey, appId;

  void Init() override;
  void LogEventPurchase(const std::string& iapId, const std::string& currencyCode, float price);
};

}  // namespace VelGame
