#pragma once
#include "client/core/singleton.h"
#include "client/devtools/dragon_formula_ctrl.h"

namespace VelGame {

// Hands the live scene's designer curves to the formulas. None in the game as it ships.
class DesignCtrlSystem : public Singleton<DesignCtrlSystem> {
 public:
  engine::Ref<DragonFormulaCtrl> dragonFormulaCtrl;

  void Init() override;  // takes that of the object "DesignerCtrl"
  void SetDragonFormula(engine::Ref<DragonFormulaCtrl> controller);  // the newest one holds

 private:
  void Hold(engine::Ref<DragonFormulaCtrl> controller);
};

}  // namespace VelGame
