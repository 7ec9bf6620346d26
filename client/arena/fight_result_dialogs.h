// How a fight in the tower or the arena went. Its scene fills, opens and closes these.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// Into a fixed row of item cells, with plain counts. Cells to spare are hidden, items to spare are not shown.
void ShowRewardCells(const std::vector<engine::Ref<engine::Object>>& cells,
                     const std::vector<engine::Ref<engine::Text>>& counts,
                     const std::vector<ShownItem>& items);
std::vector<ShownItem> RewardsOfFloor(int32_t floor);

// What the four results below share: each opens with its own sound. They only show, and grant nothing.
class FightResultDialog : public Dialog {
  COMPONENT(FightResultDialog)
 public:
  std::string showClip;

 protected:
  void OnEnabled() override;
};

// A floor of the tower was won: its rewards.
class DlgBattleSuccess : public FightResultDialog {
  COMPONENT(DlgBattleSuccess)
 public:
  static constexpr std::string_view DlgName = "DlgBattleSuccess";
  std::vector<engine::Ref<engine::Object>> itemList;
  std::vector<engine::Ref<engine::Text>> itemCountList;

  void InitData(int32_t level) { ShowRewardCells(itemList, itemCountList, RewardsOfFloor(level)); }
};

// It was lost.
class DlgBattleFailed : public FightResultDialog {
  COMPONENT(DlgBattleFailed)
 public:
  static constexpr std::string_view DlgName = "DlgBattleFailed";
};

// A match in the arena was won: the points and the rewards.
class DlgArenaSuccess : public FightResultDialog {
  COMPONENT(DlgArenaSuccess)
 public:
  static constexpr std::string_view DlgName = "DlgArenaSuccess";
  engine::Ref<engine::Text> rankChangeTxt;
  std::vector<engine::Ref<engine::Object>> itemList;
  std::vector<engine::Ref<engine::Text>> itemCountList;

  void InitData(int32_t rankChange, const std::vector<ShownItem>& items);
};

// It was lost: the points that it cost.
class DlgArenaFailed : public FightResultDialog {
  COMPONENT(DlgArenaFailed)
 public:
  static constexpr std::string_view DlgName = "DlgArenaFailed";
  engine::Ref<engine::Text> arenaTxt;

  void InitData(int32_t change) { arenaTxt->text = std::to_string(change); }
};

}  // namespace VelGame
