// How a fight in the tower or the arena went. Its scene fills, opens and closes these.
#pragma once
#include "client/ui/dialog.h"

namespace VelGame {

// Into a fixed row of item cells, with plain counts. Cells to spare are hidden, items to spare are not shown.
void ShowRewardCells(const std::vector<engine::Ref<engine::Object>>& cells,
                     const std::vector<engine::Ref<engine::Text>>& counts,
                     const std::vector<ShownItem>& items);
std::vector<ShownItem> RewardsOfFloor(int32_t floor);

// Each of the four is greeted with its sound.
class FightResultDialog : public Dialog {
  COMPONENT(FightResultDialog)
 public:
  std::string showClip;

 protected:
  void OnEnabled() override;
};

class DlgBattleSuccess : public FightResultDialog {
  COMPONENT(DlgBattleSuccess)
 public:
  static constexpr std::string_view DlgName = "DlgBattleSuccess";
  std::vector<engine::Ref<engine::Object>> itemList;
  std::vector<engine::Ref<engine::Text>> itemCountList;

  void InitData(int32_t level) { ShowRewardCells(itemList, itemCountList, RewardsOfFloor(level)); }
};

class DlgBattleFailed : public FightResultDialog {
  COMPONENT(DlgBattleFailed)
 public:
  static constexpr std::string_view DlgName = "DlgBattleFailed";
};

class DlgArenaSuccess : public FightResultDialog {
  COMPONENT(DlgArenaSuccess)
 public:
  static constexpr std::string_view DlgName = "DlgArenaSuccess";
  engine::Ref<engine::Text> rankChangeTxt;
  std::vector<engine::Ref<engine::Object>> itemList;
  std::vector<engine::Ref<engine::Text>> itemCountList;

  void InitData(int32_t rankChange, const std::vector<ShownItem>& items);
};

class DlgArenaFailed : public FightResultDialog {
  COMPONENT(DlgArenaFailed)
 public:
  static constexpr std::string_view DlgName = "DlgArenaFailed";
  engine::Ref<engine::Text> arenaTxt;

  void InitData(int32_t change) { arenaTxt->text = std::to_string(change); }
};

}  // namespace VelGame
