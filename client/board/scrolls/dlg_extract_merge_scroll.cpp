/*
 * Fills the list of owned scrolls, two cells to a row, from the replies of the draw panel. A reply
 * is sorted by camp and then by quality, and each entry becomes a cell; a tap on a cell opens
 * DlgMergeScroll with that cell's dragon. When that dialog or the shop closes while this one is
 * open, the panel is initialised again. The free draws are kept equal on both sides: a reply
 * writes them to the shop, and the shop's closing writes them back.
 */
#include "client/board/scrolls/dlg_extract_merge_scroll.h"

#include "client/board/hud/panel_game_play_money_info.h"
#include "client/board/scrolls/dlg_merge_scroll.h"
#include "client/board/scrolls/scroll_draw_panel.h"
#include "client/config/cfg_mgr.h"
#include "client/data/data_system.h"
#include "client/data/merge_scrolls.h"
#include "client/shop/offer_shops.h"
#include "client/team/card_parts.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using MergeScrolls::DragonOf;

void ExtractMergeScrollItem::OnCreated() {
  OnTap(viewBtnTouch, this, &ExtractMergeScrollItem::Unroll);
  OnTap(activedBtnTouch, this, &ExtractMergeScrollItem::Unroll);
}
void ExtractMergeScrollItem::Unroll() {
  CloseShopOfDraws();
  // The id has to be set before the dialog opens, because DlgMergeScroll picks its scroll in
  // OnEnabled.
  if (const auto dialog = GetDlg<DlgMergeScroll>()) dialog->SetViewMergeScrollId(dragonId);
  OpenDlg<DlgMergeScroll>();
}

void ExtractMergeScrollItem::SetView(int32_t id, int32_t star, int32_t count) {
  empytText->SetActive(count < 0);
  filled->SetActive(count >= 0);
  // An empty place leaves here, so its id and star are never used and dragonId keeps its old
  // value.
  if (count < 0) return;
  dragonId = id;
  ScrollNum->text = engine::Format("x{0}", count);
  DragonNameText->text = UISystem::GetDragonName(id);
  card->InitData(id, star);
  card->ShowDragon();
}
void ExtractMergeScrollItem::SetIsActive(int32_t collected, int32_t total) {
  viewBtnTouch->Hide();
  activedBtnTouch->Show();
  // The bar grows by its x scale: 3 of 4 gives 0.75. At or above the total it stays at 1, which
  // also avoids a division by zero when the total is 0.
  activePro->SetScale({collected < total ? float(collected) / float(total) : 1, 1, 1});
  activeBtnText->text = engine::Format("{0}/{1}", collected, total);
}

// --- the list ---

void DlgExtractMergeScroll::OnCreated() {
  drawPanel->listed.Add(this, [this](auto& reply) {
    SetListviewData(reply.items());
    // The menu's red point asks the shop, which doesn't know of a free draw that was taken here.
    if (const auto shop = GetDlg<DlgIAPShopNew>()) shop->draws->FreeNum = reply.freenum();
  });
  if (const auto scroll = GetDlg<DlgMergeScroll>())  // one may have been begun or claimed there
    scroll->Common().dlgClose.Add(this, [this] {
      if (IsOpen()) drawPanel->Init();
    });
  if (const auto shop = GetDlg<DlgIAPShopNew>())  // it opens above this, and has the same draws
    shop->Common().dlgClose.Add(this, [this, shop] {
      drawPanel->FreeNum = shop->draws->FreeNum;
      if (IsOpen()) drawPanel->Init();
    });
}

void DlgExtractMergeScroll::OnEnabled() {
  ClearRows(scrollviewContent);
  if (const auto bar = MoneyBar()) bar->ShowMergeScrollGem();
}
void DlgExtractMergeScroll::OnDisabled() {
  if (const auto bar = MoneyBar()) bar->ShowGoldGem();
}

std::vector<Msg::ItemEntity> DlgExtractMergeScroll::SetScrollSrot(
    const std::vector<Msg::ItemEntity>& entries) {
  std::vector<Msg::ItemEntity> ordered;
  // One pass for each camp, in the order of display. Entries of the same camp keep their order,
  // and a camp that isn't named here drops out of the list.
  for (const int32_t camp : {4, 3, 1, 0, 2})
    for (const auto& entry : entries)
      if (CfgMgr::GetRecordById<Config::dragon_map>(DragonOf(entry))->camp() == camp)
        ordered.push_back(entry);
  return ordered;
}

void DlgExtractMergeScroll::SetListviewData(
    const google::protobuf::RepeatedPtrField<Msg::ItemEntity>& entries) {
  constexpr size_t leastCells = 10;
  const auto byCamp = SetScrollSrot(MergeScrolls::Known(entries));
  std::vector<Msg::ItemEntity> ordered;
  // These passes keep the camp order within each quality, so quality counts first and camp second.
  // A scroll of quality 2 and camp 4 comes after every one of quality 3. Other qualities are left
  // out.
  for (const int32_t quality : {3, 2, 1})
    for (const auto& entry : byCamp)
      if (CardParts::QualityOf(DragonOf(entry)) == quality) ordered.push_back(entry);

  ClearRows(scrollviewContent);
  engine::Ref<engine::Object> row;
  // At least 10 cells, so 3 scrolls are followed by 7 empty places. With 13 scrolls there are 13
  // cells in 7 rows, the last with a left cell alone.
  for (size_t i = 0; i < std::max(ordered.size(), leastCells); ++i) {
    const bool isLeft = i % 2 == 0;
    // An even index begins a row; the odd one after it goes into the same row.
    if (isLeft) row = AddRow(scrollviewContent, scrollviewBar);
    const auto cell = AddRow(row, scrollviewItem).Find<ExtractMergeScrollItem>();
    cell->object().rect()->SetAnchored({isLeft ? -290 : 270, 0});
    if (i >= ordered.size()) {
      cell->SetView(int32_t(i), 3, -1);
      continue;
    }
    if (DragonOf(ordered[i]) == MergeScrolls::ActiveId()) {
      const auto progress = DataSystem::Instance().CheckMergeScrollState();
      cell->SetIsActive(progress.nowNum, progress.maxNum);
    }
    cell->SetView(DragonOf(ordered[i]), 3, ordered[i].num());
  }
}

FIELDS(ExtractMergeScrollItem, empytText, filled, viewBtnTouch, activedBtnTouch, activePro, card,
       DragonNameText, ScrollNum, activeBtnText)
FIELDS(DlgExtractMergeScroll, drawPanel, scrollviewContent, scrollviewBar, scrollviewItem)

}  // namespace VelGame
