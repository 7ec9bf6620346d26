#include "client/shop/dlg_iap_limit_gift.h"

#include <chrono>

#include "client/core/lang_system.h"
#include "client/core/time_system.h"
#include "client/shop/offers.h"
#include "client/ui/small_widgets.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void DlgIAPLimitGiftTab::SelectedState(int32_t isSelectd) {
  for (size_t i = 0; i < images.size(); ++i) SetShown(images[i], int32_t(i) == isSelectd);
}

void DlgIAPLimitGift::OnCreated() {
  for (size_t i = 0; i < tabObject.size(); ++i) {
    OnTap(touchTab.at(i), this, [this, i] { ActiveTab(int32_t(i)); });
    textTime.at(i)->endCallBack.Add(this, &DlgIAPLimitGift::InitData);
  }
  ActiveTab(0);
}
void DlgIAPLimitGift::OnEnabled() {
  InitData();
  Catalogue().ListenWhileEnabled(this, &DlgIAPLimitGift::OnGameIAPEvent);
}
void DlgIAPLimitGift::OnGameIAPEvent(EEventType type, const GEventArg& arg) {
  if (IAPGrantResult::Of(type, arg)) InitData();
}

void DlgIAPLimitGift::ActiveTab(int32_t index) {
  for (size_t i = 0; i < tabObject.size(); ++i) {
    tabObject[i]->SetActive(int32_t(i) == index);
    tabController.at(i)->SelectedState(int32_t(i) == index);
  }
}

void DlgIAPLimitGift::InitData() {
  using namespace std::chrono;
  const sys_days today = floor<days>(sys_seconds(seconds(engine::Clock::UnixSeconds())));
  const year_month_day date(today);
  const std::pair<Msg::EIAPProductType, sys_days> periods[] = {
      {Msg::DailyGift, today + days(1)},
      {Msg::WeeklyGift, today + days(8 - weekday(today).iso_encoding())},
      {Msg::MoneylyGift, date.year() / date.month() / 1 + months(1)}};
  for (size_t tab = 0; const auto& [kind, end] : periods) {
    InitList(ProductsOfKind(kind), contextObject.at(tab));
    const auto midnight = engine::Clock::Utc(sys_seconds(end).time_since_epoch().count());
    textTime.at(tab++)->deathTime = TimeSystem::DataTimeToUnixTimeStamp(midnight);
  }
}

void DlgIAPLimitGift::InitList(const std::vector<Msg::IAPProductEntity>& products,
                               engine::Ref<engine::Object> context) {
  FillRows<DlgIAPLimitGiftItem>(context, row, products, [this](DlgIAPLimitGiftItem& line, auto& product) {
    const std::string id = product.productid();
    const auto* order = Catalogue().IsTimeOut(id) ? nullptr : Catalogue().GetProductByOrder(id);
    const int32_t bought = order ? order->num() : 0, limit = (order ? *order : product).deathnum();
    const bool available = bought < limit;

    line.object().name = id;
    line.textTitle->text = TableText(id);
    line.textNum->text = engine::Format("{0}/{1}", bought, limit);
    if (IsFree(id))
      line.textPrice->text = TableText("TEXT_FREE");
    else
      ShowPrice(*line.textPrice, id);
    ShowItems(line.itemContext, line.itemCell, product.items());
    ShowAvailable(*line.touchBuy->object().Find<engine::Image>(), *line.textPrice, btnSprite, available);
    SetShown(line.redPoint, IsFree(id) && IAPSystem::Instance().IsCanGetDailyFreeGift());
    OnTap(line.touchBuy, this, [this, id, available] {
      if (!available) return UISystem::Instance().ShowAlertTableText("TEXT_IAP_PRODUCT_NUM_ERR");
      IsFree(id) ? GetGree() : BuyProduct(id);
    });
  });
}

void DlgIAPLimitGift::BuyProduct(const std::string& productID) {
  IAPSystem::Instance().BuyProductID(productID);
}
void DlgIAPLimitGift::GetGree() { IAPSystem::Instance().ClaimDailyFreeGift(); }

FIELDS(DlgIAPLimitGiftTab, images)
FIELDS(DlgIAPLimitGiftItem, textTitle, textNum, textPrice, itemContext, itemCell, touchBuy, redPoint)
FIELDS(DlgIAPLimitGift, tabObject, contextObject, tabController, touchTab, textTime, row, btnSprite)

}  // namespace VelGame
