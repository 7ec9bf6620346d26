// The award for each of a new player's first seven days.
#pragma once
#include "client/services/seven_day_award_item.h"
#include "client/ui/dialog.h"

namespace VelGame {

// One award a day (UTC), seven in all. The server counts them. However the dialog is left, what is due is
// claimed.
class DlgSevenDayAward : public Dialog {
  COMPONENT(DlgSevenDayAward)
 public:
  static constexpr std::string_view DlgName = "DlgSevenDayAward";
  using ItemData = SevenDayItemData;

  std::vector<engine::Ref<DlgSevenDayAwardItem>> items;
  std::vector<ItemData> itemDataList;  // only shown
  engine::Ref<TouchController> touchGet;
  engine::Ref<engine::Image> imageBtn;
  engine::Ref<engine::Text> btnText;
  std::vector<engine::PictureName> sprBtnBg;  // claimable, not claimable

  static bool IsCanGetAward();     // and the function is open
  static bool IsCanShowByGuide();  // the tutorial opens the function

  void InitItem();
  void InitSelected(int32_t index);
  void GetAward();

 protected:
  void OnCreated() override;
  void OnEnabled() override { InitItem(); }
};

}  // namespace VelGame
