#include "client/shop/purchase_gifts.h"

#include "client/data/data_system.h"
#include "client/shop/iap_system.h"
#include "client/startup/game_system.h"

namespace VelGame {

static bool IsFirstTime() { return GameSystem::Instance().loginNum == 1; }
static bool HasShop() { return DataSystem::Instance().IsUnlockFunc(Msg::EUFIAP); }

bool DlgIAPFirstGift::IsCanGetAward() {
  return HasShop() && IsFirstTime() &&
         !IAPSystem::Instance().memData->GetProductByOrder(GameCfg::FirstGiftID);
}
bool DlgIAPSevenDay::IsCanGetAward() { return HasShop() && IAPSystem::Instance().IsCanGetIAPSeventDay(); }
bool DlgIAPSevenDay::IsCanShow() { return IsFirstTime() && IsCanGetAward(); }

FIELDS(DlgIAPFirstGift)
FIELDS(DlgIAPSevenDay)

}  // namespace VelGame
