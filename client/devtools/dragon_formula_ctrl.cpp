/*
 * Reports a designer's curves to DesignCtrlSystem as soon as their component is created, which
 * makes them the current ones for the formulas. A controller created later takes the place of an
 * earlier one, so with several in a scene the last to wake decides. The level data is prepared in
 * the same call.
 */
#include "client/devtools/dragon_formula_ctrl.h"

#include "client/devtools/design_ctrl_system.h"

namespace VelGame {

void DragonFormulaCtrl::OnCreated() {
  DesignCtrlSystem::Instance().SetDragonFormula(this);
  InitCustomLevelDataDic();
}

FIELDS(DragonFormulaCtrl::CustomLevelData, level, hp, dps)
FIELDS(DragonFormulaCtrl, debugMode, npcDragonHpK1, npcDragonHpK2, npcDragonHpK3, npcDragonDPSK1,
       npcDragonDPSK2, npcDragonDPSK3, npcDragonArmorSmallK1, npcDragonArmorSmallK2, npcDragonArmorNormalK1,
       npcDragonArmorNormalK2, npcDragonArmorBigK1, npcDragonArmorBigK2, npcDragonArmorBossK1,
       npcDragonArmorBossK2, npcDragonArmorBossK3, playerHeroDragonDPSK1, playerHeroDragonDPSK2,
       playerHeroDragonDPSK3, playerHeroDragonDPSK4, playerHeroDragonHPK1, playerHeroDragonHPK2,
       playerHeroDragonHPK3, playerHeroDragonHPK4, playerHeroDragonArmorK1, playerHeroDragonArmorK2,
       playerHeroDragonArmorK3, topTenPlayerDragonHp, topTenPlayerDragonDPS, customLevelDataList)

}  // namespace VelGame
