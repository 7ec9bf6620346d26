// The drawer of board cards.
#pragma once
#include <set>

#include "client/board/drawer/ui_merge_item.h"
#include "client/core/mem_table.h"
#include "client/ui/touch_controller.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class BtnEggController;
class UIAutoMergeCount;

// Rises from the lower edge and shows each record of the table's playerMergeDragonList as a card on a slot.
// It hatches and merges by itself unless that is switched off or paused. It decides no merge and tells the
// server nothing. Only "DrawerScene" has one; there a DrawerKeeper fills it and sets it up.
class UIMergeView : public engine::InterfacePart {
  COMPONENT(UIMergeView)
 public:
  using Dragon = engine::Ref<MemDragonMap>;
  using Thing = engine::Ref<engine::Object>;

  // --- set in content ---
  float drawerHeight = 0;  // its y while it is closed
  Thing boardView;
  Thing mergeDragonView, mergeDragonEffectView;  // parents of the cards, and of what flies over them
  std::vector<Thing> circleList;                 // the slots
  engine::Ref<TouchController> ctrlBtnTouch;     // opens and closes it
  engine::Ref<engine::Image> ctrlBtnImg, ctrlBtnAutoStateSpr;
  std::vector<std::string> ctrlBtnSprList;           // closed, open
  std::vector<std::string> ctrlBtnAutoStateSprList;  // automatic mode off, on
  engine::Ref<UIMergeItem> uiMergeItem;              // template
  Thing mergeJumpEffect;                             // template
  float autoMergeTweenTime = 0.55f;                  // a card's flight over three quarters of the screen
  Thing panelEggTime, eggViews, customEggViews;
  engine::Ref<UIMergeItem> customEggCard;  // the next one that was drawn
  engine::Ref<BtnEggController> btnEgg;
  Thing imageFinger, finger;  // points at the handle; shows a merge
  engine::Ref<UIAutoMergeCount> autoCount;
  engine::Ref<engine::Image> autoBtnImg;
  std::vector<std::string> autoImgList;  // off, on
  Thing autoBtnTxt, autoBtnTxt2;         // shown while on, while off
  engine::Ref<engine::Text> txtEggCountInfo;

  void InitData();

  // --- open and closed ---
  bool IsBoardShowState() const { return boardShowState_; }
  bool IsBoardIsRunning() const { return bool(slide_); }
  void ChangeBoardState();
  void ShowByClickBtn(bool isShow);
  void ShowMerge();            // open at once
  void FakeShow(bool isShow);  // false: out of sight, open or not, until true
  void SetEggBtnState(bool show);

  // --- cards and slots. A slot that doesn't exist lies at zero, and marking it does nothing. ---
  void AddOneMergeCard(Dragon record);
  void DelMergeDragonObj(Dragon record);
  Thing GetmergeDragonObj(Dragon record) const;  // its card, or none
  void UpdateBattleMark();
  engine::Vec3 GetPosById(int32_t id) const;
  bool IsEmptyId(int32_t id) const { return Exists(id) && !mergeViewBlockState_.contains(id); }
  bool GetOneEmptyId(int32_t& idx) const;  // false, with -1, when it is full
  void SetOneEmptyId(int32_t id) { mergeViewBlockState_.insert(id); }
  void ResetOneEmptyId(int32_t id) { mergeViewBlockState_.erase(id); }
  void yyIsDrinKEnouth2(int32_t id) { ResetOneEmptyId(id); }
  int32_t GetNearestPos(float x, float y, int32_t GridId) const;  // a card's own slot counts as free

  // --- effects; places are on the screen ---
  void AddMergeEffect(Dragon source, Dragon target, engine::Vec3 sourcePos);
  void AddMergeEffect(Dragon source, Dragon target);
  void AddMergeJumpEffect(Dragon target);
  void AddDergeCardToMSEffect(Dragon source, engine::Vec3 sourcePos, engine::Vec3 targetPos);

  // --- the egg, or the next dragon that was drawn ---
  bool IsCustomEgg() const { return isCustomEgg_; }
  int32_t nextCustomEggId() const { return nextCustomEggId_; }
  void UpdateEggView();
  void ShowNormalEggView();
  void ShowCustomEggView(int32_t id);

  // --- the tutorial's fingers ---
  bool IsShowMergeGuide = false;
  void CheckFingerImage(bool isCheck);
  void ShowMergeGuide(bool isShow);

  // --- hatching and merging by itself ---
  static inline bool autoMergeState = true;
  // Counts who wants that to rest: each true needs one false. It begins at rest.
  bool IsStopAutoMergeIE() const { return isStopAutoMergeIECount_ > 0; }
  void SetStopAutoMergeIE(bool stop) { isStopAutoMergeIECount_ += stop ? 1 : -1; }
  void AutoBtnCLickListener(bool state);
  void UpdateAutoHatchEggCD();
  void InitShowBtnText();
  engine::Routine IE_AutoHatchEgg();
  engine::Routine IE_AutoMerge();

 protected:
  void OnEnabled() override;
  void OnStarted() override;

 private:
  struct Pair {
    Dragon source, target;
  };
  static Pair FirstPair(int32_t topStep);  // none when no two cards up to that step are alike

  bool Exists(int32_t id) const { return id >= 0 && size_t(id) < circleList.size(); }
  void OnPlayerEvent(EEventType type, const GEventArg& arg);
  void OnStageEvent(EEventType type, const GEventArg& arg);
  void SetY(float y);
  engine::Object& CopyCard(Dragon record, engine::Vec3 place);
  void ShowJumpEffect(int32_t slot);
  void ReleaseSlot(int32_t slot);
  void MergeByItself(Pair pair);
  engine::Routine IE_CheckFinger();

  std::set<int32_t> mergeViewBlockState_;  // the slots that are taken
  std::vector<engine::Ref<UIMergeItem>> cards_;
  bool boardShowState_ = false, isStartEnd_ = false, isCustomEgg_ = false, isCanMerge_ = false;
  float away_ = 0;  // how far FakeShow has moved it
  int32_t nextCustomEggId_ = 1, isStopAutoMergeIECount_ = 1;
  float autoHatchEggCD_ = 3, autoMergeCD_ = 0.5f;
  engine::Tween slide_;
  engine::Sequence seqMergeGuide_;
  engine::Running checkFI_, autoHatchEggIE_, autoMergeIE_;
};

}  // namespace VelGame
