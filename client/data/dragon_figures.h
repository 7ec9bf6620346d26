// What a dragon is worth, for screens that show it without letting it fight.
#pragma once
#include <cstdint>

namespace VelGame {

// The numbers of a player's dragon at one level, star and break level. Reckoned on the spot: no table stays.
struct DragonFigures {
  // A level below 1, a star or a break level of -1: the player's own. Throws for an unknown id.
  static DragonFigures Of(int32_t id, int32_t level = -1, int32_t star = -1, int32_t breakLv = -1);

  int32_t power = 0;  // rounded, halves to even
  float dps = 0, defence = 0;
  float basicDPS = 0, criticalChance = 0, cirticalDamage = 0, defensePenetration = 0, typeDamage = 0;
  float HP = 0, armor = 0, immunity = 0;
};

}  // namespace VelGame
