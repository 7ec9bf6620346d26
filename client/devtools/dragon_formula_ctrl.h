#pragma once
#include "client/data/designer_curves.h"

namespace VelGame {

// The curves of a designer's scene, on its object "DesignerCtrl".
class DragonFormulaCtrl : public engine::Component, public DesignerCurves {
  COMPONENT(DragonFormulaCtrl)
 protected:
  void OnCreated() override;
};

}  // namespace VelGame
