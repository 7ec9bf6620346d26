/*
 * Keeps the buffs of one dragon in lists by type and sums them on demand. AddBuff asks CanAddBuff,
 * which may take out an older buff, then stores the new one and has the dragon recompute its
 * damage if the type is DPS.
 */
#include "client/data/mem_buff_manager.h"

#include "client/data/mem_dragon_map.h"
#include "engine/system/text_format.h"

namespace VelGame {

void MemBuffManager::AddBuff(const BuffItem& item) {
  engine::Log::Info(
      engine::Format("dragonid={0},buffMixType = {1},buffType = {2},buffNam = {3},buffVal = {4}",
                     item.dragonID, item.buffMixType, item.buffType, item.buffName, item.buffVal));
  if (!CanAddBuff(item)) return;
  buffList_[item.buffType].push_back(item);
  UpdateDragonMap(item);
}

bool MemBuffManager::CanAddBuff(const BuffItem& item) {
  const auto& held = buffList_[item.buffType];
  const auto same = std::find_if(held.begin(), held.end(), [&](const BuffItem& other) {
    return other.buffName == item.buffName && other.dragonID == item.dragonID;
  });
  if (same == held.end()) return true;
  // No update here: AddBuff recomputes once the new buff is in, so the damage never shows the gap
  // between the two.
  if (item.buffMixType == EBuffMixType::Replace) RemoveBuff(*same, false);
  return item.buffMixType != EBuffMixType::Halo;
}

void MemBuffManager::RemoveBuff(const BuffItem& item, bool updateDragonMap) {
  const BuffItem removed = item;  // it may be the list's own
  auto& held = buffList_[removed.buffType];
  // All fields must match, the value included. Of two equal overlaid buffs only the first goes.
  if (const auto found = std::find(held.begin(), held.end(), removed); found != held.end()) held.erase(found);
  if (updateDragonMap) UpdateDragonMap(removed);
}

void MemBuffManager::UpdateDragonMap(const BuffItem& item) {
  if (item.buffType == EBuffType::DPS && memDragonMap_) memDragonMap_->UpdateDPSAddition();
}

float MemBuffManager::GetOneBuffAddtion(EBuffType buffType) const {
  // Values add up, so 0.2 and 0.1 give 0.3; without buffs it is 0.
  float sum = 0;
  if (const auto held = buffList_.find(buffType); held != buffList_.end())
    for (auto& item : held->second) sum += item.buffVal;
  return sum;
}

FIELDS(MemBuffManager)

}  // namespace VelGame
