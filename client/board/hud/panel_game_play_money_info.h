// The resource bar.
#pragma once
#include "client/data/mem_player.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

// Shows what the player has of one or two resources. Dialogs choose which ones matter to them and put gold
// and gems back when they close. What is gained flies to the icons here.
class PanelGamePlayMoneyInfo : public engine::Component {
  COMPONENT(PanelGamePlayMoneyInfo)
 public:
  // By slot.
  std::vector<engine::Ref<engine::Image>> imageIcons;
  std::vector<engine::Ref<engine::Text>> textNums;
  std::vector<engine::Ref<engine::Object>> items;

  engine::Ref<engine::Object> home, front;  // its parents: see MoneyBarInFront
  int32_t raisedCount = 0, coveredCount = 0;

  void ShowGoldGem();
  void ShowGold();
  void ShowGraduateCoin();
  void ShowMergeScrollGem();
  void ShowGoldExp();
  void ShowExpBreakStone();
  void UpdateResType(EPlayerResType resType, int32_t index);  // slides in
  void SetInedx0Num(int32_t num);  // in the first slot, in place of what the player has
  engine::Routine Test();          // lets the slots change for ever; in client/devtools

 protected:
  void OnStarted() override;

 private:
  void Show(EPlayerResType first, EPlayerResType second = EPlayerResType::Count);  // Count: a hidden slot
  void OnPlayerEvent(EEventType type, const GEventArg& arg);

  std::vector<EPlayerResType> showResType_;
  std::vector<engine::Sequence> showSeqs_;
};

engine::Ref<PanelGamePlayMoneyInfo> MoneyBar();  // none outside the play scene

// On the root of a dialog in which the player spends: while that is open, the bar lies over all dialogs
// instead of in their shade.
class MoneyBarInFront : public engine::Component {
  COMPONENT(MoneyBarInFront)
 public:
  bool inFront = true;  // false: this dialog wants the screen to itself, whatever lies open below it

 protected:
  void OnEnabled() override { Raise(1); }
  void OnDisabled() override { Raise(-1); }

 private:
  void Raise(int32_t by);
};

}  // namespace VelGame
