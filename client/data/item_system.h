#pragma once
#include "client/core/singleton.h"
#include "client/data/mem_item.h"

namespace VelGame {

// Applies what the server grants or takes: every reply that hands something out carries item results, and
// each goes through here exactly once.
class ItemSystem : public Singleton<ItemSystem> {
 public:
  void Init() override {}

  void ExecItem(const Msg::ItemExecRet& result);
  // One that this game doesn't know must not keep the others from the player, who has them on the server.
  template <class Results>
  void ExecItems(const Results& results) {
    for (auto& result : results) engine::Guarded("item result", [&] { ExecItem(result); });
  }
  void ExecItem(engine::Ref<MemItem> item);  // of one that was made earlier; deletes it with its last unit
  // Only its effect: its count isn't looked at, and it stays. False when its kind has none.
  bool ExecRetItem(engine::Ref<MemItem> item);

  engine::Ref<MemItem> CreateItem(int32_t itemID, int32_t num);
  engine::Ref<MemItem> CreateItem(const Msg::ItemExecRet& result);
  static bool IsSameItem(const MemItem& item1, const MemItem& item2);  // in id, count and parameters

  // Dragons that were won while no board stood go there now. The play scene calls it once its grid is ready.
  void PlaceWaitingDragons();
  void ForgetWaitingDragons() { waiting_.clear(); }  // at a login, which brings all that the account has

 private:
  struct Waiting {
    int32_t id;
    std::optional<int32_t> cell;  // none: a free slot of the board
  };
  void AddResource(MemItem& item, EPlayerResType type);
  bool Compare(const char* line, EPlayerResType type, std::optional<int64_t> server);
  void AddLittleDragons(MemItem& item);
  void GrantSuperDragon(MemItem& item, int32_t dragonID, bool announce);
  void Place(Waiting dragon);

  std::vector<Waiting> waiting_;
};

}  // namespace VelGame
