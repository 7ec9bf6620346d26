#pragma once
#include "engine/objects/object.h"
#include "platform/services.h"

namespace VelGame {

// The bridge to the attribution service: tells it of purchases and logs what it says. The first one, made on
// demand or by a scene, lives as long as the program.
class AppsFlyerMediator : public engine::Component, public platform::Attribution::Listener {
  COMPONENT(AppsFlyerMediator)
 public:
  std::string developerKey, appId;  // settings of the delivery, which puts a bridge into its first scene

  static AppsFlyerMediator& Instance();
  void LogEventPurchase(const std::string& iapId, const std::string& currencyCode, float price);
  void SendEvent(const std::string& name, const std::map<std::string, std::string>& parameters);

  void didReceiveConversionData(const std::string& data) override { engine::Log::Info(data); }
  void didReceiveConversionDataWithError(const std::string& error) override { engine::Log::Info(error); }
  void onAppOpenAttribution(const std::string& data) override { engine::Log::Info(data); }
  void onAppOpenAttributionFailure(const std::string& error) override { engine::Log::Info(error); }

 protected:
  void OnCreated() override;
  void OnStarted() override;

 private:
  static inline engine::Ref<AppsFlyerMediator> instance;
};

}  // namespace VelGame
