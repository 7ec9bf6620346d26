// The screen of the shops that take gold and gems.
#pragma once
#include "client/shop/dlg_shop_mediator.h"
#include "client/ui/dialog.h"

namespace VelGame {

class UIDragonCardSmall;
class UITextCDTimeController;

// Template shop/goods: one offer and its button. The dialog fills it again for each page.
class DlgShopItem : public engine::Component {
  COMPONENT(DlgShopItem)
 public:
  ShopItemDataPtr shop_data;
  engine::Ref<engine::Text> Name, NumLabel;
  engine::Ref<engine::Text> PriceLabel;  // two levels below the button
  engine::Ref<engine::Image> Icon, PriceIcon;
  engine::Ref<engine::Object> SaleEndSpr, DragonCorner;
  // The struck price, if the template has one.
  engine::Ref<engine::Text> OldNumLable;
  engine::Ref<engine::Image> OldNumLine, OldNumIcon;

  void InitData(ShopItemDataPtr entry);
  void SetIsSaleEnd(bool isSaleEnd);
  void OnCLickBuy();
  void OnPointDowns();  // the tooltip
  void OnPointerUps();
  void OnShopBuyOk(engine::Ref<engine::Entity>, const engine::Args& args);

 protected:
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  void ShowDragon();
  void ShowPrice();
  engine::Ref<UIDragonCardSmall> dragon_icon_;
};

// A page for each shop: the day's discounts above the other offers. DlgShopMediator has the data.
class DlgShop : public Dialog {
  COMPONENT(DlgShop)
 public:
  static constexpr std::string_view DlgName = "DlgShop";

  int32_t CurShopType = 0;
  std::vector<engine::Ref<engine::Toggle>> SheetBtnAry;  // each is named by its shop's type, from 1
  engine::Ref<engine::Object> SpecialCon, NormalCon, ItemPrefab;
  std::vector<engine::Ref<DlgShopItem>> SpecialItemAry;
  engine::Ref<UIDragonCardSmall> DrgonPrefab;
  engine::Ref<UITextCDTimeController> textTime;
  engine::Ref<engine::Text> RefreshGemLable, ComeSoonLable, ShopTitle;

  void OnChangePage(int32_t shopType, bool isMust);
  void InitTime();
  void OnTimeOk();
  void OnClickResetBtn();
  void OnShopResetOk(engine::Ref<engine::Entity>, const engine::Args& args);
  void OnShopDiscount(engine::Ref<engine::Entity>, const engine::Args&) { OnChangePage(CurShopType, true); }

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;
  void OnDestroyed() override;

 private:
  void ShowTab();
  void ShowOffers(const std::vector<ShopItemDataPtr>& offers);
  std::vector<engine::Ref<DlgShopItem>> AllViews() const;
};

}  // namespace VelGame
