/*
 * Dresses one day's cell for its dialog: SetItem writes the name, the count and, where allowed,
 * the picture, while ItemState and SetSelected set the backgrounds, the shade and the frame.
 */
#include "client/services/seven_day_award_item.h"

#include "client/config/cfg_mgr.h"
#include "client/core/game_cfg.h"
#include "client/core/lang_system.h"
#include "client/ui/ui_system.h"
#include "client/ui/widgets.h"

namespace VelGame {

// Ids and pictures are paired by position, and the shorter list ends the pairing. Later calls
// change nothing, because emplace keeps an entry that exists.
void DlgSevenDayAwardItem::InitSprite() {
  constexpr int32_t ids[] = {GameCfg::ItemGoldID, GameCfg::ItemGemID, GameCfg::ItemRandomMS,
                             GameCfg::ItemDragonQualityShard1, GameCfg::ItemDragonQualityShard2};
  for (size_t i = 0; i < std::min(std::size(ids), itemIcons.size()); ++i)
    itemIDIcons_.emplace(ids[i], itemIcons[i]);
}

void DlgSevenDayAwardItem::SetItem(int32_t itemID, int32_t itemNum) {
  InitSprite();
  const auto item = CfgMgr::GetRecordById<Config::item>(itemID);
  textItemName->text = TableText(item->item_name());
  textItemNum->text = engine::Format("x{0:N0}", itemNum);
  // For such an item the first parameter is a dragon's id, and the dragon's name replaces the
  // item's.
  if (item->item_type() == Msg::SupDragonMap && !item->exec_param().empty()) {
    const int32_t dragon = item->exec_param(0);
    textQuality->colour = UISystem::Instance().GetDragonQualityColor(dragon);
    textQuality->text = UISystem::Instance().GetDragonQualityName(dragon);
    textItemName->text = UISystem::GetDragonName(dragon);
  }
  // Asked with contains first, since operator[] would add an empty picture for an unknown id.
  if (UseItemData && itemIDIcons_.contains(itemID)) itemIcon->sprite = itemIDIcons_[itemID];
}

// Hides the frame too, so SetSelected(true) must come after it.
void DlgSevenDayAwardItem::ItemState(EState state) {
  imageBg->sprite = sprImageBg.at(size_t(state));
  imageMarkBg->sprite = sprMarkBg.at(size_t(state));
  SetShown(panelBlack, state == EState::Close);
  SetSelected(false);
}
void DlgSevenDayAwardItem::SetSelected(bool isSelect) { SetShown(imageFrame, isSelect); }

FIELDS(SevenDayItemData, id, num)
FIELDS(DlgSevenDayAwardItem, imageBg, imageMarkBg, itemIcon, panelBlack, imageFrame, sprImageBg, sprMarkBg,
       textItemName, textItemNum, textQuality, UseItemData, itemIcons)

}  // namespace VelGame
