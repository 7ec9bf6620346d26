#include "client/data/mem_buff_manager.h"

#include "client/data/mem_dragon_map.h"
#include "engine/system/text_format.h"

namespace VelGame {

void MemBuffManager::AddBuff(const BuffItem& item) {
  engine::Log::Info(
      engine::Format("dragonid={0},buffMixType = {1},buffType = {2},buffNam = {3},buffVal = {4}",
                     item.dragonID, item.buffMixType, item.buffType, item.buffName, item.buffVal));
  auto& held = buffList_[item.buffType];
  const auto same = std::find_if(held.begin(), held.end(), [&](const BuffItem& other) {
    return other.buffName == item.buffName && other.dragonID == item.dragonID;
  });
  if (same != held.end()) {
    if (item.buffMixType == EBuffMixType::Halo) return;
    if (item.buffMixType == EBuffMixType::Replace) held.erase(same);
  }
  held.push_back(item);
  UpdateDragonMap(item.buffType);
}

void MemBuffManager::UpdateDragonMap(EBuffType buffType) {
  if (buffType == EBuffType::DPS && memDragonMap_) memDragonMap_->UpdateDPSAddition();
}

float MemBuffManager::GetBuffAddition(EBuffType buffType) const {
  float sum = 0;
  if (const auto held = buffList_.find(buffType); held != buffList_.end())
    for (auto& item : held->second) sum += item.buffVal;
  return sum;
}

FIELDS(MemBuffManager)

}  // namespace VelGame
