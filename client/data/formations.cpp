/*
 * Cuts one round's team out of an arena formation, and reduces teams to their ids and those to
 * camp counts. A round owns groupSize keys in a row from KeyOf(round, 0); subtracting that first
 * key gives the slot.
 */
#include "client/data/formations.h"

#include "client/data/arena.h"
#include "client/data/data_system.h"

namespace VelGame {

std::vector<BattleDragonInfo> GroupOf(const ArenaFormation& formation, int32_t round) {
  const int32_t first = Arena::KeyOf(round, 0);
  std::vector<BattleDragonInfo> group;
  // The map is sorted by key, so the group comes out in slot order, with gaps where dragons are
  // left out.
  for (const auto& [key, dragon] : formation)
    if (key >= first && key < first + Arena::groupSize && Arena::IsKnown(dragon.id()))
      group.push_back({key - first, int32_t(dragon.id()),
                       std::clamp(dragon.level(), 1, GameCfg::MaxSupDragonLevel),
                       Arena::PossibleStar(dragon.star())});
  return group;
}

std::vector<int32_t> IdsOf(const std::vector<BattleDragonInfo>& team) {
  std::vector<int32_t> ids;
  for (const auto& dragon : team) ids.push_back(dragon.id);
  return ids;
}

TeamCampNum CampsOf(const std::vector<int32_t>& ids) {
  TeamCampNum camps;
  // An id without a record is skipped; an id listed twice counts twice.
  for (const int32_t id : ids)
    if (const auto record = CfgMgr::FindRecord<Config::dragon_map>(id)) camps.Add(record->camp());
  return camps;
}

}  // namespace VelGame
