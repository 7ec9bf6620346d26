#include "client/services/dlg_seven_day_award.h"

#include "client/core/time_system.h"
#include "client/data/data_system.h"

namespace VelGame {

bool DlgSevenDayAward::IsCanShowByGuide() {
  const auto& award = Player().loginRewardRes;
  return award && award->firstsevenrewardindex() <= 6 && TimeSystem::NowNewDay(award->firstsevenrewardtime());
}
bool DlgSevenDayAward::IsCanGetAward() {
  return DataSystem::Instance().IsUnlockFunc(Msg::EUFLoginAward) && IsCanShowByGuide();
}

FIELDS(DlgSevenDayAward)

}  // namespace VelGame
