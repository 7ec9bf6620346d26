#include "client/shop/attribution_mediator.h"

#include "engine/system/text_format.h"
#include "platform/services.h"

namespace VelGame {

void AttributionMediator::Init() { platform::OutsideServices::Get().attribution->Start(developerKey, appId); }
void AttributionMediator::LogEventPurchase(const std::string& iapId, const std::string& currencyCode,
                                           float price) {
  const std::string revenue = engine::NumberText(price, "0.00");
  engine::Log::Info("LogEventPurchase " + iapId + " " + currencyCode + " " + revenue);
  platform::OutsideServices::Get().attribution->Report(
      "af_purchase", {{"af_currency", currencyCode}, {"af_revenue", revenue}});
}

}  // namespace VelGame
