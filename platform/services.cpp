#include "platform/services.h"

#include "platform/stand_ins.h"

namespace platform {

OutsideServices::OutsideServices()
    : games(std::make_unique<StandInGames>()),
      analytics(std::make_unique<StandInAnalytics>()),
      social(std::make_unique<StandInSocial>()),
      store(std::make_unique<StandInStore>()),
      adverts(std::make_unique<StandInRewardedAdverts>()),
      moreAdverts(std::make_unique<StandInVideoAdverts>()),
      attribution(std::make_unique<StandInAttribution>()),
      patches(std::make_unique<StandInPatches>()) {}

OutsideServices& OutsideServices::Get() {
  static OutsideServices services;
  return services;
}

}  // namespace platform
