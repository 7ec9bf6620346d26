/*
 * Fills the shard tab with a cell for each kind of shard and asks the server to splice one when it
 * is tapped. InitData rebuilds the list in a fixed order: quality shards, dragon shards, then
 * empty cells. Both kinds go through ShowShard, which makes or reuses the cell, notes in showPoint
 * whether it can be spliced, and binds the tap. A splice that got its reply redraws its own cell
 * first and then resets the team on the same object.
 */
#include "client/team/dlg_team_info_shard.h"

#include "client/core/lang_system.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/net/requests.h"
#include "client/team/card_parts.h"
#include "client/team/dlg_team_info.h"
#include "client/ui/ui_system.h"

namespace VelGame {

constexpr int32_t shardsNeeded = GameCfg::SpliceDragonShardMaxNum;

// --- a cell ---

void UIDragonShard::Init(const MemItem& item) {
  const auto& record = *item.stData;
  if (record.item_type() == Msg::DragonQualityShard) {
    // A quality shard names its quality in the first parameter of its record. Without one it
    // counts as quality 0.
    const int32_t quality = record.exec_param().empty() ? 0 : record.exec_param(0);
    CardParts::ShowQuality(imageIcon, UISystem::Instance().uiCfg->dragonShardIcon2, quality);
    imageIcon->object().rect()->SetSize({100, 178.61f});
    textName->text = TableText(record.item_name());
    ShowQuality(quality, item.num);
  } else if (record.item_type() == Msg::DynamicDS && !item.paramInt.empty()) {
    const int32_t dragonID = item.paramInt[0];
    imageIcon->sprite = UISystem::GetDragonLHead(dragonID);
    imageIcon->SetNativeSize();
    textName->text = UISystem::GetDragonName(dragonID);
    ShowQuality(CardParts::QualityOf(dragonID), item.num);
  }
}

void UIDragonShard::ShowQuality(int32_t quality, int32_t count) {
  const auto& pictures = *UISystem::Instance().uiCfg;
  CardParts::ShowQuality(imageShardIcon, pictures.dragonShardIcon1, quality);
  CardParts::ShowQuality(imageBg, pictures.dragonQualityBg2, quality);
  CardParts::ShowQuality(imageQuality, pictures.dragonQualityBg3, quality);
  for (auto& shine : uiShinys) shine->SetEnabled(CardParts::Shines(quality));
  textNum->text = engine::Format("{0:N0}/{1}", count, shardsNeeded);
  // The bar stops at full while the text keeps the real count: if 60 are needed, 45 fill 0.75 of
  // the bar, and 130 fill it whole beside "130/60".
  imageBar->fill = std::min(float(count) / shardsNeeded, 1.f);
}

// --- the tab ---

void DlgTeamInfoShard::InitData() {
  // The maps are emptied along with the rows. ShowShard reuses a cell it finds there, so an old
  // entry would lead to a removed row, and an old point could keep the red dot lit.
  uiQualityShard.clear();
  uiSupDragonShard.clear();
  showPoint.clear();
  ClearRows(context);
  for (const int32_t itemID :
       {GameCfg::ItemDragonQualityShard1, GameCfg::ItemDragonQualityShard2, GameCfg::ItemDragonQualityShard3})
    InitQualityShard(itemID);
  InitDragonShard();
  // With 3 quality cells, 4 dragon cells and a minNum of 20, 13 empty cells follow. From 20 filled
  // cells on, none is added.
  for (auto cells = int32_t(uiQualityShard.size() + uiSupDragonShard.size()); cells < minNum; ++cells)
    AddRow(context, itemEmpty);
}

void DlgTeamInfoShard::InitQualityShard(int32_t itemID) {
  const auto none = std::make_shared<Msg::ItemEntity>();
  none->set_id(itemID);
  // A kind the player does not hold still gets its cell, with a count of 0 from the bare entity.
  // The redraw passes only the id, so the item is looked up anew after a splice.
  const auto held = Player().FindItem(*none).first;
  ShowShard(uiQualityShard[itemID], itemID, held ? held : none, [this, itemID] { InitQualityShard(itemID); });
}

void DlgTeamInfoShard::InitDragonShard() {
  for (const auto& item : Player().FindItemByID(GameCfg::ItemDynamicDS)) InitSupDragonShard(item);
}

void DlgTeamInfoShard::InitSupDragonShard(ItemEntityPtr item) {
  const int32_t dragonID = item->paramint().empty() ? 0 : item->paramint(0);
  // This check comes before the map is indexed, because indexing adds an entry, and InitData would
  // count that as a cell.
  if (!CfgMgr::FindRecord<Config::dragon_map>(dragonID))
    return engine::Log::Warning(engine::Format("Shards of the unknown dragon {0} are not shown", dragonID));
  // showPoint also holds item ids, so a dragon is entered under 100 times its id: 1203 becomes
  // 120300.
  ShowShard(uiSupDragonShard[dragonID], dragonID * 100, item, [this, item] { InitSupDragonShard(item); });
}

void DlgTeamInfoShard::ShowShard(engine::Ref<UIDragonShard>& cell, int32_t pointKey, ItemEntityPtr item,
                                 std::function<void()> redraw) {
  // The cell is a reference into the caller's map, so a new one is kept there and a redraw finds
  // it again.
  if (!cell) cell = AddRow(context, uiShard).Find<UIDragonShard>();
  const auto shown = MemTableBase::CreateTable<MemItem>("TmpDlgTeamInfoShardItem");
  shown->InitData(*item);
  cell->Init(*shown);
  shown->Delete();

  const bool canSplice = showPoint[pointKey] = item->num() >= shardsNeeded;
  SetShown(cell->touchBtn, canSplice);
  SetShown(cell->redPoint, canSplice);
  UpdateShowPoint();
  OnTap(cell->touchBtn, this, [this, item, redraw] {
    SpliceDragonShard(*item, [this, redraw] {
      redraw();
      if (const auto team = object().Find<DlgTeamInfo>()) team->ResetTeamInfo();
    });
  });
}

void DlgTeamInfoShard::UpdateShowPoint() {
  // Each ShowShard overwrites its own point, so the dot goes out once the last full shard has been
  // used up.
  redPoint->SetActive(std::ranges::any_of(showPoint, [](auto& point) { return point.second; }));
}

void DlgTeamInfoShard::SpliceDragonShard(const Msg::ItemEntity& item, std::function<void()> done) {
  // Checked again here, since the count may have changed after the button was shown.
  if (item.num() < shardsNeeded) return SceneHooks::ShowAlert("TEXT_ERR_SHARD_NUM");
  Msg::SpliceDragonShard request;
  *request.mutable_item() = item;
  Request(request, [](auto& reply) {
    ItemSystem::Instance().ExecItems(reply.itemret());
  }).Then(this, [done](auto reply) {
    // Without a reply nothing is redrawn. No shards are taken off locally; changes come from the
    // reply's items.
    if (reply) done();
  });
}

FIELDS(UIDragonShard, textName, textNum, touchBtn, imageIcon, imageBg, imageShardIcon, imageQuality, imageBar,
       uiShinys, redPoint)
FIELDS(DlgTeamInfoShard, itemEmpty, uiShard, context, redPoint, minNum)

}  // namespace VelGame
