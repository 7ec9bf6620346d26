/*
 * Builds a throwaway MemDragonMap for a player's dragon, has it take its aura and then its level,
 * and copies out its stats along with the power, damage and defence that DragonFormula reckons
 * from them.
 */
#include "client/data/dragon_figures.h"

#include "client/data/data_system.h"

namespace VelGame {

DragonFigures DragonFigures::Of(int32_t id, int32_t level, int32_t star, int32_t breakLv) {
  MemDragonMap dragon;
  dragon.stData = CfgMgr::GetRecordById<Config::dragon_map>(id);
  dragon.charater = EBattleUnitCharacter::Player;
  dragon.InitAura(dragon.charater);
  // The player's own level is raised to at least 1; star and breakLv go on unchanged, even as -1.
  dragon.InitLevel(level > 0 ? level : std::max(DataSystem::Instance().GetDragonNowLv(id), 1), star, breakLv);
  return {.power = int32_t(std::nearbyint(DragonFormula::GetDragonPower(dragon))),
          .dps = DragonFormula::GetDragonDPS(dragon),
          .defence = DragonFormula::GetDragonDefense(dragon),
          .basicDPS = dragon.basicDPS,
          .criticalChance = dragon.criticalChance,
          .cirticalDamage = dragon.cirticalDamage,
          .defensePenetration = dragon.defensePenetration,
          .typeDamage = dragon.typeDamage,
          .HP = dragon.HP,
          .armor = dragon.armor,
          .immunity = dragon.immunity};
}

}  // namespace VelGame
