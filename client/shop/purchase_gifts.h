// The two gifts that the play scene offers at its start, and the tip that reminds of them.
#pragma once
#include "client/core/mem_table.h"
#include "client/services/seven_day_award_item.h"
#include "client/ui/dialog.h"

namespace VelGame {

class UIDragonCardSmall;

// Bought once.
class DlgIAPFirstGift : public Dialog {
  COMPONENT(DlgIAPFirstGift)
 public:
  static constexpr std::string_view DlgName = "DlgIAPFirstGift";
  engine::Ref<UIDragonCardSmall> item;
  engine::Ref<TouchController> touchBtn;
  engine::Ref<engine::Text> textPrice;

  static bool IsCanGetAward();  // not bought yet, and the first time in this run

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void GoWhenBought();
};

// Bought once, then one reward a day for seven days. Closing it, in whatever way, claims the day's reward.
class DlgIAPSevenDay : public Dialog {
  COMPONENT(DlgIAPSevenDay)
 public:
  static constexpr std::string_view DlgName = "DlgIAPSevenDay";
  using ItemData = SevenDayItemData;

  engine::Ref<TouchController> touchBtn;  // buys, or receives
  engine::Ref<engine::Image> imageBtn;
  engine::Ref<engine::Text> textBtn;
  std::vector<engine::PictureName> sprBtnBg;  // 0: can be claimed, 1: can't
  std::vector<engine::Ref<DlgSevenDayAwardItem>> items;
  std::vector<ItemData> itemDatas;  // only shown: the server decides what a day brings

  static bool IsCanGetAward();  // a day's reward waits
  static bool IsCanShow();      // the same, the first time in this run
  void InitItem();
  void InitSelected(int32_t index);
  void GetAward();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnGameIAPEvent(EEventType type, const GEventArg& arg);
};

// Advertises the first of the two gifts that the player hasn't bought. It slides in from the right once
// nothing else wants his attention, and a tap opens the gift's dialog.
class UIIAPTips : public engine::Component {
  COMPONENT(UIIAPTips)
 public:
  engine::Ref<UIDragonCardSmall> uiItem;
  engine::Ref<TouchController> touchBtn;
  engine::Ref<engine::Text> packageName, qualityName;
  engine::Ref<engine::Object> main;  // what wiggles

  void InitData();
  engine::Routine ShowTween();
  void OnGameIAPEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnCreated() override;
  void OnEnabled() override;

 private:
  void Wiggle();

  engine::Vec2 beginPos_{0};
  engine::Tween slide_;
  engine::Sequence seqShake_;
};

}  // namespace VelGame
