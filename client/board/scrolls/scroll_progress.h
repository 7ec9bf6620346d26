// How far the active merge scroll is, as the board shows it. All of this only shows: the rules collect.
#pragma once
#include "client/board/scrolls/merge_item_step.h"
#include "client/core/mem_table.h"
#include "client/data/merge_scrolls.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class UIDragonCardSmall;

// Slots beyond the last part are hidden.
void ShowScrollParts(const std::vector<engine::Ref<UIMergeItemStep>>& slots,
                     const std::vector<MergeScrolls::Part>& parts);
bool IsActiveScrollChange(EEventType type, const GEventArg& arg);
void TellGuideOfScroll();  // its lesson waits for a full one

// The parts of the active scroll; hidden without one.
class UIMergeScrollStateControll : public engine::Component {
  COMPONENT(UIMergeScrollStateControll)
 public:
  std::vector<engine::Ref<UIMergeItemStep>> stepList;
  engine::Ref<UIDragonCardSmall> uiDragon;    // none where the tip beside it shows the reward
  engine::Ref<engine::Image> imageFrame;      // dragons fly here
  std::vector<engine::PictureName> sprFrame;  // by quality

  void InitData();
};

// Flies the dragons that the scroll takes into its display, and claims the scroll when the last has arrived.
// Its object stays active while the display is hidden.
class ShowMoveLitDragonToMSController : public engine::Component {
  COMPONENT(ShowMoveLitDragonToMSController)
 public:
  engine::Ref<UIMergeScrollStateControll> uiState;

  void UpdateMSState(engine::Ref<engine::Object> model) { Start(IE_UpdateMSState(model)); }  // destroys it
  void ShowProgress();  // in the display and in the tip

 protected:
  void OnStarted() override;

 private:
  engine::Routine IE_UpdateMSState(engine::Ref<engine::Object> model);
  void OnGameEvent(EEventType type, const GEventArg& arg);
};

// The reward of the active scroll and how many parts are in. It slides in with each new scroll.
class UIMergeScrollTips : public engine::Component {
  COMPONENT(UIMergeScrollTips)
 public:
  engine::Ref<engine::Text> textNum;
  engine::Ref<UIDragonCardSmall> cardItem;
  engine::Ref<engine::Object> imageEgg, panelMain;
  engine::Ref<engine::RawImage> itemLight;

  void OnGameEvent(EEventType type, const GEventArg& arg);
  void InitDragonByMergeScroll(int32_t scrollID);
  void InitDragon(int32_t dragonID);
  void InitEgg();
  void ResetNum();
  void SetNum(int32_t now, int32_t max);
  void InitSeqShow();
  void PlaySeqShow();

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  void ShowActiveScroll();
  std::optional<engine::Sequence> seqShow_;
};

// Lets the icon of a scroll breathe.
class DTBoardMergeScroll : public engine::Component {
  COMPONENT(DTBoardMergeScroll)
 public:
  void PlayTween();

 protected:
  void OnStarted() override { PlayTween(); }
};

}  // namespace VelGame
