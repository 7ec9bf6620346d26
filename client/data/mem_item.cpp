/*
 * Fills an item from a server result or from a bag entry, passes it to ItemSystem to take effect,
 * and turns it back into an entity. Both InitData overloads set the record, id, count and
 * parameters together, so a table can be filled again. CostNum changes the count silently;
 * CostNumEvent also tells the listeners.
 */
#include "client/data/mem_item.h"

#include "client/core/game_cfg.h"
#include "client/data/item_system.h"

namespace VelGame {

void MemItem::InitSTData(int32_t itemID) { stData = CfgMgr::GetRecordById<Config::item>(itemID); }
void MemItem::InitData(const Msg::ItemExecRet& result) {
  InitSTData(result.staticid());
  id = result.staticid();
  num = result.num();
  paramInt.assign(result.paramint().begin(), result.paramint().end());
  retParam.assign(result.retparam().begin(), result.retparam().end());
  retParam2.assign(result.retparam2().begin(), result.retparam2().end());
}
void MemItem::InitData(const Msg::ItemEntity& entity) {
  InitSTData(entity.id());
  id = entity.id();
  num = entity.num();
  paramInt.assign(entity.paramint().begin(), entity.paramint().end());
  // A bag entry carries no answer from the server, so answers from an earlier filling must go.
  retParam.clear();
  retParam2.clear();
}

void MemItem::Exec() { ItemSystem::Instance().ExecItem(engine::Ref<MemItem>(this)); }
bool MemItem::IsCanUse() {
  if (num > 0) return true;
  SendEvent(EEventType::ErrItemNotEnough, engine::Ref<MemItem>(this));
  return false;
}
void MemItem::DeleteEvent() {
  // Sent before Delete, while the item that the event carries still exists.
  SendEvent(EEventType::ItemDelete, engine::Ref<MemItem>(this));
  Delete();
}
// Stops at 0: taking 5 from 3 leaves 0, not -2.
void MemItem::CostNum(int32_t subNum) { num = std::max(num - subNum, 0); }
void MemItem::CostNumEvent(int32_t subNum) {
  CostNum(subNum);
  SendEvent(EEventType::ItemCostNum, engine::Ref<MemItem>(this));
}

// The server's answers in retParam and retParam2 are left out.
Msg::ItemEntity MemItem::ToEntity() const {
  Msg::ItemEntity entity;
  entity.set_id(id);
  entity.set_num(num);
  entity.mutable_paramint()->Assign(paramInt.begin(), paramInt.end());
  return entity;
}
bool MemItem::IsDragonShard() const {
  // Counts on the shard ids standing in one unbroken row, with no other item between the first and
  // the third.
  return stData && stData->id() >= GameCfg::ItemDragonQualityShard1 &&
         stData->id() <= GameCfg::ItemDragonQualityShard3;
}
bool MemItem::IsGachaMergeScroll() const { return stData && stData->id() == GameCfg::ItemRandomMS; }

FIELDS(MemItem)

}  // namespace VelGame
