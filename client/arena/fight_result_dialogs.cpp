/*
 * Fills the reward cells and texts of the result dialogs. The tower's rows use the same two
 * functions, so a floor promises and shows the same rewards.
 */
#include "client/arena/fight_result_dialogs.h"

#include "client/config/cfg_mgr.h"
#include "client/core/sound_effect_controller.h"

namespace VelGame {

void ShowRewardCells(const std::vector<engine::Ref<engine::Object>>& cells,
                     const std::vector<engine::Ref<engine::Text>>& counts,
                     const std::vector<ShownItem>& items) {
  // With four cells and two items, cells 0 and 1 are filled and 2 and 3 hidden. Where ShowItem
  // returns false, the count keeps its old text. counts needs an entry for each cell that can show
  // an item.
  for (size_t i = 0; i < cells.size(); ++i) {
    if (i >= items.size())
      cells[i]->Hide();
    else if (ShowItem(cells[i], items[i]))
      counts.at(i)->text = std::to_string(items[i].num);
  }
}

std::vector<ShownItem> RewardsOfFloor(int32_t floor) {
  return ItemsOfPairs(CfgMgr::GetRecordById<Config::challenge_tower>(floor)->rewards());
}

void FightResultDialog::OnEnabled() { SoundEffectController::PlaySound(showClip); }

void DlgArenaSuccess::InitData(int32_t rankChange, const std::vector<ShownItem>& items) {
  rankChangeTxt->text = std::to_string(rankChange);
  ShowRewardCells(itemList, itemCountList, items);
}

FIELDS(FightResultDialog, showClip)
FIELDS(DlgBattleSuccess, itemList, itemCountList)
FIELDS(DlgBattleFailed)
FIELDS(DlgArenaSuccess, rankChangeTxt, itemList, itemCountList)
FIELDS(DlgArenaFailed, arenaTxt)

}  // namespace VelGame
