/*
 * Applies hits to a bullet's hit points: the loss comes first, then the update event, then the
 * check for death.
 */
#include "client/data/mem_bullet.h"

namespace VelGame {

void MemBullet::AddHp(int32_t addNum) { nowHp = std::min(nowHp + addNum, maxHp); }
void MemBullet::SubHp(int32_t subNum) { nowHp = std::max(nowHp - subNum, 0); }

void MemBullet::DamageEvent(int32_t value) {
  SubHp(value);
  SendEvent(EEventType::UpdateHp, nowHp, value);
  CheckDeadEvent();
}
void MemBullet::CheckDeadEvent() {
  // IsDead is set before the event goes out, so further hits can't send it again.
  if (nowHp > 0 || std::exchange(IsDead, true)) return;
  SendEvent(EEventType::DragonMapDead, engine::Ref<MemBullet>(this));
}

FIELDS(MemBullet)

}  // namespace VelGame
