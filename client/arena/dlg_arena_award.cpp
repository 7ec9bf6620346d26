/*
 * Fills the award dialog: the time left and the player's place are set from outside through
 * SetPlayerInfo, while the rows are built from the reward table each time the dialog is enabled.
 */
#include "client/arena/dlg_arena_award.h"

#include "client/config/cfg_mgr.h"
#include "client/data/text_values.h"
#include "client/ui/small_widgets.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void DlgArenaAward::SetPlayerInfo(int64_t seasonEndTime, int32_t rank, int32_t integral) {
  PlayerParts::CountToSeasonEnd(*endTimeTxt, seasonEndTime);
  rankingTxt->text = PlayerParts::ArenaPlaceText(rank, integral);
}

void DlgArenaAward::InitView() {
  const auto table = CfgMgr::GetTable<Config::arena_rank_rewards>();
  // An open band, with -1 at either end, is labelled by the end of the record before it: after a
  // band of 11 to 50 it reads "50+". So the table's order matters.
  int32_t position = 0, endBefore = 1;
  FillRows<ArenaAwardItem>(content, arenaAwardItem, table->records(), [&](ArenaAwardItem& row, auto& band) {
    const bool isOpen = band.start() == -1 || band.end() == -1;
    row.Init(
        position++,
        isOpen ? engine::Format("{0}+", endBefore) : engine::Format("{0}. ~ {1}.", band.start(), band.end()),
        band.rewards());
    endBefore = band.end();
  });
}

FIELDS(DlgArenaAward, endTimeTxt, rankingTxt, content, arenaAwardItem)

void ArenaAwardItem::Init(int32_t position, const std::string& key, const std::string& rewardCfg) {
  id = position;
  levelTxt->text = key;
  bgImg->sprite = bgList.at(size_t(id % 2));
  const auto parts = Split(rewardCfg, ',');
  // A last item without a count is left out, and an unknown item leaves the pair before it on
  // show.
  for (size_t i = 0; i + 1 < parts.size(); i += 2) {
    const int32_t item = ToNumber<int32_t>(parts[i]).value_or(0);
    if (!CfgMgr::FindRecord<Config::item>(item)) continue;
    rewardImg->sprite = UISystem::GetItemIcon(item);
    rewardCount->text = parts[i + 1];
  }
}

FIELDS(ArenaAwardItem, levelTxt, rewardCount, rewardImg, bgImg, bgList)

}  // namespace VelGame
