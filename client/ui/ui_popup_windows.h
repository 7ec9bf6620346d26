// Notices that slide in from the side of the play scene.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/touch_controller.h"
#include "engine/objects/routine.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// One notice, of one kind; made by the area below. A tap opens the dialog that deals with it.
class UIPopupItem : public engine::Component {
  COMPONENT(UIPopupItem)
 public:
  enum class UIPopupEnum : int32_t {
    Null = -1,
    Achievement,
    Email,
    DailyTask,
    UpgradeDragon,
    DragonShard,
    IAPShopAward,
    MergeScroll
  };

  engine::Ref<engine::Image> icoImg, markImg;
  engine::Ref<engine::Text> titleTxt, markText;
  std::vector<engine::PictureName> icoImages;  // by kind
  UIPopupEnum uiPopupEnum = UIPopupEnum::Null;
  int32_t idx = 0;           // its slot
  int32_t messageCount = 0;  // how many things it stands for

  void InitView(UIPopupEnum kind, int32_t slot, int32_t count);
  void ShowViewAgain(int32_t count);
  void ResetIdx(int32_t index) { idx = index; }
  void ResetShowCount(int32_t count) { messageCount = count; }
  void playPopAnim();
  void RemoveView();

 private:
  void OnTapped();
  engine::Sequence sequence_;
  bool isRemoved_ = false;
};

// Shows at most one notice of a kind, and as many as there are slots; the others wait. A closed dialog lets
// the notices move up and the next ones in.
class UIPopupWindows : public engine::Component {
  COMPONENT(UIPopupWindows)
 public:
  using UIPopupEnum = UIPopupItem::UIPopupEnum;
  static constexpr size_t slotCount = 4;

  std::vector<engine::Vec2> posList;   // a place for each slot
  engine::Ref<UIPopupItem> popupItem;  // the template

  // count 0: one more of them.
  void AddPopupWindows(UIPopupEnum itemEnum, int32_t count);
  void AddPopupWindowsOnlyOne(UIPopupEnum itemEnum);
  void RemvePopupWindows(UIPopupEnum itemEnum);
  bool HasPopup(UIPopupEnum itemEnum) const;
  void ResetShowCount(UIPopupEnum itemEnum, int32_t count);

  // The slots.
  int32_t GetCurrIdx();  // takes the lowest free one; -1: all are taken
  void AddNewItem(UIPopupEnum itemEnum, int32_t idx, int32_t count);
  void ResetOnePos(int32_t idx, UIPopupEnum itemEnum);  // free again, and that kind is shown no more
  engine::Routine ResetPositon();                       // in a moment, the notices move up

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStarted() override;

 private:
  struct Waiting {
    UIPopupEnum kind;
    int32_t count;
  };
  void OnPlayerEvent(EEventType type, const GEventArg& arg);
  engine::Ref<UIPopupItem> Shown(UIPopupEnum itemEnum) const;
  std::vector<Waiting>::iterator FindWaiting(UIPopupEnum itemEnum);
  void MoveItem2();

  struct Slot {
    bool taken = false;
    engine::Ref<UIPopupItem> item;
  };
  std::array<Slot, slotCount> slots_;
  std::vector<Waiting> waiting_;
};

}  // namespace VelGame
