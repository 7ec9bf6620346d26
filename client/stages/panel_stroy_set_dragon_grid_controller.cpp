/*
 * Picks the next cell to give a dragon in the story, opens every cell of gridList and marks the
 * player's stage dragons as changed after a move.
 */
#include "client/stages/panel_stroy_set_dragon_grid_controller.h"

#include <numeric>

#include "client/data/data_system.h"

namespace VelGame {

int32_t PanelStroySetDragonGridController::GetEmptyGrid() const {
  // With 1 and 4 taken, 0 comes next.
  for (const int32_t cell : gridIndexs)
    if (!GetSupDragon(cell)) return cell;
  return -1;
}
std::vector<int32_t> PanelStroySetDragonGridController::OpenCells() const {
  std::vector<int32_t> all(gridList.size());
  std::iota(all.begin(), all.end(), 0);
  return all;
}
void PanelStroySetDragonGridController::OnMoved() { Player().IsUpdateStageDragons = true; }

FIELDS(PanelStroySetDragonGridController)

}  // namespace VelGame
