#pragma once
#include "client/core/mem_table.h"

namespace VelGame {

// The hit points of a bullet that can be shot down. Whoever makes one fills them and enters it in
// MemGamePlay::bulletList, with which it goes. Its events:
// - UpdateHp: int32_t now, int32_t damage
// - DragonMapDead: Ref<MemBullet>, once
class MemBullet : public MemTableBase {
  COMPONENT(MemBullet)
 public:
  int32_t nowHp = 0, maxHp = 0;
  bool IsDead = false;

  void AddHp(int32_t addNum);
  void SubHp(int32_t subNum);
  void DamageEvent(int32_t value);
  void CheckDeadEvent();
};

}  // namespace VelGame
