// One merge scroll, unrolled.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// Shows a scroll's reward and parts, begins it, and claims it when it is full. It reads the state once for
// each opening.
class DlgMergeScroll : public Dialog {
  COMPONENT(DlgMergeScroll)
 public:
  static constexpr std::string_view DlgName = "DlgMergeScroll";
  engine::Ref<engine::Text> textName, textCamp, textQuality;
  engine::Ref<engine::Text> textHint;  // what the player can do with it now
  engine::Ref<engine::Image> imageCamp, imageQuality, imageStage;
  std::vector<engine::PictureName> sprQualityList, sprStageList;  // by quality
  engine::Ref<engine::Object> otherInfoObj, panelStar, eggImageObj, dragonImageObj, activeBtn, obtainBtn;
  engine::Ref<engine::Object> mergeCardsParent, uiMaergeItemBg, uiMergeItem;
  std::vector<engine::Vec2> mergeCard2Pos, mergeCard3Pos, mergeCard4Pos, mergeCard5Pos;

  void SetViewMergeScrollId(int32_t id) { viewMergeScrollId_ = id; }  // for one opening; else the active one
  void InitData();
  void ActiveClickListener();
  void ObtainClickListener();

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override { viewMergeScrollId_ = -1; }

 private:
  void ShowReward(int32_t dragonID);
  void ShowParts();

  int32_t viewMergeScrollId_ = -1, mergeScrollId_ = 0;
  std::vector<std::vector<engine::Vec2>> mergeCardPosConfig_;  // by the number of parts
};

}  // namespace VelGame
