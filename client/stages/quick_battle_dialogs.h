// The screens before and after a quick battle. What lies between is QuickBattleEffectController's.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/dialog.h"

namespace VelGame {

// The button on the board that counts the quick battles left. Hidden while there are none.
class UIQuickBattleTips : public engine::Component {
  COMPONENT(UIQuickBattleTips)
 public:
  engine::Ref<TouchController> touch;
  engine::Ref<engine::Text> count;

  void InitCount(int32_t left);
  void OnGameEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnStarted() override;

 private:
  void ShowLeft();
};

// Tells how much idle time a quick battle is worth, and spends one.
class DlgQuickBattle : public Dialog {
  COMPONENT(DlgQuickBattle)
 public:
  static constexpr std::string_view DlgName = "DlgQuickBattle";
  engine::Ref<engine::Text> txtTime;
  engine::Ref<engine::Object> btn;
  int32_t time = 0;  // seconds

  void InitView();
  static void PlayMapAnimation();

 protected:
  void OnCreated() override { OnTap(btn, this, &DlgQuickBattle::Confirm); }
  void OnEnabled() override { InitView(); }

 private:
  void Confirm();
};

// Shows how far the last quick battle led and what lies in the reward box now, and claims that.
class DlgQuickBattleResult : public Dialog {
  COMPONENT(DlgQuickBattleResult)
 public:
  static constexpr std::string_view DlgName = "DlgQuickBattleResult";
  engine::Ref<engine::Text> textTime;
  std::vector<engine::Ref<engine::Text>> textStageNum;  // before and after
  engine::Ref<engine::Object> content, itemGrid;
  engine::Ref<TouchController> btnReward;
  std::string openAudioClip;
  std::optional<Msg::QuickBattleResponse> resultData;

  void SetResutl(const Msg::QuickBattleResponse& result) { resultData = result; }  // before it is opened
  void ClearData();
  void InitData();
  void InitOfflineRewardTween();  // as InitData, but the items pop up in turn and the stage rolls
  void SetTime();
  void SetStageNum();
  void OnReward();

 protected:
  void OnCreated() override { OnTap(btnReward, this, &DlgQuickBattleResult::OnReward); }
  void OnEnabled() override;

 private:
  std::vector<engine::Ref<UIItemGridController>> cells_;
};

}  // namespace VelGame
