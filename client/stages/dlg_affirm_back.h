// The way back from a map to the choice of maps.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// Offers a reward for giving up the run on this map. Once the player agrees it stays open, unseen, and keeps
// fingers off while the dragons fly away; from there the only way out is into another scene.
class DlgAffirmBack : public Dialog {
  COMPONENT(DlgAffirmBack)
 public:
  static constexpr std::string_view DlgName = "DlgAffirmBack";
  static constexpr int32_t firstStageNum = 80;  // from which the player may return

  engine::Ref<engine::Text> rewardAddition, rewardCoin, rewardExpNum, rewardBreakStoneNum;
  engine::Ref<engine::Object> rewardBtn, rewardBtn2;  // both return; only the first lets the reward fly
  bool isMsgFinish = false, isAnimationFinish = false;
  engine::Ref<engine::Object> mainObject;
  engine::Ref<engine::Image> imageGold, imageExp, imageBreakStone;

  void DlgOpenEvent();
  engine::Routine EnterSelectStageScene();
  engine::Routine PlayAnimation();
  static void PlayMapAnimation();

 protected:
  void OnCreated() override;

 private:
  bool Return();  // false, with an alert: not now
  void FlyRewards();
};

}  // namespace VelGame
