#pragma once
#include <map>

#include "client/core/mem_table.h"

namespace VelGame {

class MemDragonMap;

// The buffs that battle skills put on one dragon. Those of damage change its stats; the others are only
// summed up. A buff stays until it is removed, another of its name takes its place, or the dragon is gone.
class MemBuffManager : public MemTableBase {
  COMPONENT(MemBuffManager)
 public:
  enum class EBuffType { DPS, HP, Armor, Invincible, Silence, Frequency };
  enum class EBuffMixType {
    Replace,  // takes the place of the one with the same name and dragon
    Overlay,  // adds up
    Halo,     // refused when there is one with the same name and dragon
  };
  struct BuffItem {
    int32_t dragonID;  // catalogue id that the buff is booked under
    EBuffMixType buffMixType;
    EBuffType buffType;
    std::string buffName;
    float buffVal;  // 0.2: a fifth more
    bool operator==(const BuffItem&) const = default;
  };

  void InitByCreater(engine::Ref<MemDragonMap> dragon) { memDragonMap_ = dragon; }

  void CreateNewBuffItem(int32_t dragonID, EBuffType buffType, EBuffMixType buffMixType, std::string buffName,
                         float buffVal) {
    AddBuff({dragonID, buffMixType, buffType, std::move(buffName), buffVal});
  }
  void AddBuff(const BuffItem& item);
  bool CanAddBuff(const BuffItem& item);  // for one that replaces another, it makes room, too
  void RemoveBuff(const BuffItem& item, bool updateDragonMap);
  void UpdateDragonMap(const BuffItem& item);         // the dragon reckons the stat of that buff anew
  float GetOneBuffAddtion(EBuffType buffType) const;  // the sum
  float GetBuffAddition(EBuffType buffType) const { return GetOneBuffAddtion(buffType); }

 private:
  std::map<EBuffType, std::vector<BuffItem>> buffList_;
  engine::Ref<MemDragonMap> memDragonMap_;
};

}  // namespace VelGame
