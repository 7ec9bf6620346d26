// The gifts of the day, the week and the month.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/dialog.h"

namespace VelGame {

class UITextCDTimeController;

// The look of one of the three tabs. The dialog hears its tap.
class DlgIAPLimitGiftTab : public engine::Component {
  COMPONENT(DlgIAPLimitGiftTab)
 public:
  std::vector<engine::Ref<engine::Image>> images;  // 0: not selected, 1: selected
  void SelectedState(int32_t isSelectd);
};

// The parts of one pack's row. The dialog fills it and binds its button.
class DlgIAPLimitGiftItem : public engine::Component {
  COMPONENT(DlgIAPLimitGiftItem)
 public:
  engine::Ref<engine::Text> textTitle, textNum, textPrice;
  engine::Ref<engine::Object> itemContext, itemCell;
  engine::Ref<TouchController> touchBuy;
  engine::Ref<engine::Image> redPoint;
};

// Sells packs that can be bought only so often in their period, and hands out the free one. The server
// decides the packs and their limits; the dialog draws itself anew after a grant and when a period ends.
class DlgIAPLimitGift : public Dialog {
  COMPONENT(DlgIAPLimitGift)
 public:
  static constexpr std::string_view DlgName = "DlgIAPLimitGift";

  // By tab: daily, weekly, monthly.
  std::vector<engine::Ref<engine::Object>> tabObject, contextObject;
  std::vector<engine::Ref<DlgIAPLimitGiftTab>> tabController;
  std::vector<engine::Ref<TouchController>> touchTab;
  std::vector<engine::Ref<UITextCDTimeController>> textTime;

  engine::Ref<engine::Object> row;
  std::vector<engine::PictureName> btnSprite;  // 0: available, 1: the limit is reached

  void InitData();
  void InitList(const std::vector<Msg::IAPProductEntity>& products, engine::Ref<engine::Object> context);
  void ActiveTab(int32_t index);
  void BuyProduct(const std::string& productID);
  void GetGree();  // the free gift

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void OnGameIAPEvent(EEventType type, const GEventArg& arg);
};

}  // namespace VelGame
