/*
 * Keeps dragonFormulaCtrl and DesignerCurves::current the same. Init's search and a controller
 * that reports itself both end in Hold, which sets the two together, so the formulas use the
 * controller that this system holds.
 */
#include "client/devtools/design_ctrl_system.h"

#include "engine/objects/scene.h"

namespace VelGame {

void DesignCtrlSystem::Init() {
  const auto designer = engine::Scenes::Get().FindObject("DesignerCtrl");
  // A scene without that object leaves the curves as they are.
  if (!designer) return;
  engine::Log::Info("设置dragonFormulaCtrl,init function");
  Hold(designer->Find<DragonFormulaCtrl>());
}

void DesignCtrlSystem::SetDragonFormula(engine::Ref<DragonFormulaCtrl> controller) {
  engine::Log::Info("设置dragonFormulaCtrl, SetDragonFormula");
  Hold(controller);
}

void DesignCtrlSystem::Hold(engine::Ref<DragonFormulaCtrl> controller) {
  dragonFormulaCtrl = controller;
  DesignerCurves::current = controller;
}

}  // namespace VelGame
