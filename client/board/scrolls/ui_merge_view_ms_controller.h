// The merge scroll of the drawer.
#pragma once
#include "client/board/scrolls/merge_item_step.h"
#include "client/core/mem_table.h"
#include "engine/objects/routine.h"

namespace VelGame {

class MemDragonMap;
class UIDragonCardSmall;

// Template scrolls/drawer_panel: shows the active scroll, takes the cards that it asks for out of the drawer
// and claims it when it is full. It leaves the dragons of the scene alone.
class UIMergeViewMSController : public engine::Component {
  COMPONENT(UIMergeViewMSController)
 public:
  engine::Ref<engine::Object> rewardCardObj, rewardCardEgg;
  engine::Ref<UIDragonCardSmall> rewardCardItem;
  engine::Ref<engine::Image> imageCardQuality;
  std::vector<engine::PictureName> sprCardQuality;  // up to quality 1, and above
  std::vector<engine::Ref<UIMergeItemStep>> mergeItemBgList;

  void OnGameEvent(EEventType type, const GEventArg& arg);
  void InitMSInfo();
  void SetInfoState(bool isShow);
  void InitDragonByMergeScroll(int32_t scrollID);
  void InitDragonCard(int32_t dragonID);
  void InitEgg();
  void SetMergeItemInfo(int32_t scrollID = -1);  // -1: the active one
  void CheckDragonAddToMergeScroll();
  engine::Routine NotifyMergescrollUnlockPart(engine::Ref<MemDragonMap> card);

 protected:
  void OnStarted() override;
};

}  // namespace VelGame
