// The formation of the story.
#pragma once
#include "client/board/scene/panel_sup_dragon_grid_controller.h"

namespace VelGame {

// The cells that the story's dragons take. All are open, and they stand where the scene has them. Unlike the
// board's, it doesn't hold the dragons there: at the end they fly off.
class PanelStroySetDragonGridController : public SupDragonGridBase {
  COMPONENT(PanelStroySetDragonGridController)
 public:
  static constexpr int32_t gridIndexs[] = {1, 4, 0, 3, 2, 5};  // in the order in which they are given away

  int32_t GetEmptyGrid() const;  // -1: none

 protected:
  void OnStarted() override { ShowGrid(false); }
  std::vector<int32_t> OpenCells() const override;
  void OnMoved() override;
};

}  // namespace VelGame
