// The panel of gold little dragons.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

class PanelLitDragonController : public engine::Component {
  COMPONENT(PanelLitDragonController)
 public:
  std::vector<engine::Ref<engine::Object>> arrUIGrid;  // its cells: where gold dragons fly from

  void RemoveUILitDragon(int32_t uiIdx);
};

}  // namespace VelGame
