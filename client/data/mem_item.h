#pragma once
#include "client/config/cfg_mgr.h"
#include "client/core/mem_table.h"
#include "client/data/records.h"

namespace VelGame {

// One item with its count, to be shown or to take effect. Whoever made it with ItemSystem::CreateItem deletes
// it, unless its last unit was used. Events on this table, each with Ref<MemItem>: ItemCostNum, ItemDelete,
// ErrItemNotEnough, ErrItemDragonMapNumMax.
class MemItem : public MemTableBase {
  COMPONENT(MemItem)
 public:
  int32_t id = 0, num = 0;
  std::vector<int32_t> paramInt;   // as in the bag
  std::vector<int32_t> retParam;   // what the server answered
  std::vector<int64_t> retParam2;  // the same, for large numbers
  RecordPtr<Config::item> stData;

  void InitSTData(int32_t itemID);
  void InitData(const Msg::ItemExecRet& result);
  void InitData(const Msg::ItemEntity& entity);

  void Exec();
  bool IsCanUse();
  void DeleteEvent();
  void CostNum(int32_t subNum);
  void CostNumEvent(int32_t subNum);
  Msg::ItemEntity ToEntity() const;
  bool IsDragonShard() const;
  bool IsGachaMergeScroll() const;
};

}  // namespace VelGame
