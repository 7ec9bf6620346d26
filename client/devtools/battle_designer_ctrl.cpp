/*
 * Gives a designer's two teams their slots and completes them for the tower's battle. Only ids and
 * levels need to be entered: GetData derives the rest each time it is asked.
 */
#include "client/devtools/battle_designer_ctrl.h"

#include "client/data/mem_dragon_map.h"

namespace VelGame {

void BattleDesignerCtrl::InitDragonData() {
  for (auto* side : {&npcDragon, &playerDragon}) {
    // A side of the right size keeps what was entered for it; any other size is replaced as a
    // whole.
    if (side->size() == towerSlots) continue;
    *side = std::vector<Slot>(towerSlots);
    for (int32_t index = 0; auto& slot : *side) slot.index = index++;
  }
}

ChallengeTowerData BattleDesignerCtrl::GetData() {
  for (auto* side : {&npcDragon, &playerDragon})
    for (auto& slot : *side) {
      // An id below 1 marks an empty slot.
      if (slot.id < 1) continue;
      slot.star = MemDragonMap::GetPlayerDragonStarByLevel(slot.level);
      slot.breakLv = -1;
    }
  return {.playerCfg{playerDragon.begin(), playerDragon.end()},
          .enemyCfg{npcDragon.begin(), npcDragon.end()}};
}

FIELDS(BattleDesignerCtrl::Slot, index, id, level, star, breakLv)
FIELDS(BattleDesignerCtrl, debugMode, battleType, playerDragon, npcDragon)

}  // namespace VelGame
