#include "client/shop/attribution_mediator.h"

#include "engine/objects/scene.h"
#include "engine/system/text_format.h"

namespace VelGame {

static platform::Attribution& Service() { return *platform::OutsideServices::Get().attribution; }

AppsFlyerMediator& AppsFlyerMediator::Instance() {
  if (!instance) engine::World::Get().Root().AddChild("Attribution").Add<AppsFlyerMediator>();
  return *instance;
}
void AppsFlyerMediator::OnCreated() {
  if (instance) return SetEnabled(false);  // the service is started once
  instance = this;
  engine::Scenes::Get().KeepForever(object());
}
void AppsFlyerMediator::OnStarted() {
  Service().SetDeveloperKey(developerKey);
  Service().SetAppId(appId);
  Service().Start(developerKey, "AppsFlyerTrackerCallbacks", *this);
}

void AppsFlyerMediator::LogEventPurchase(const std::string& iapId, const std::string& currencyCode,
                                         float price) {
  const std::string revenue = engine::NumberText(price, "0.00");
  engine::Log::Info(engine::Format("LogEventPurchase {0} {1} {2}", iapId, currencyCode, revenue));
  SendEvent("af_purchase", {{"af_currency", currencyCode}, {"af_revenue", revenue}});
}
void AppsFlyerMediator::SendEvent(const std::string& name,
                                  const std::map<std::string, std::string>& parameters) {
  Service().Report(name, parameters);
}

FIELDS(AppsFlyerMediator, developerKey, appId)

}  // namespace VelGame
