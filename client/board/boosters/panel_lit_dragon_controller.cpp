#include "client/board/boosters/panel_lit_dragon_controller.h"

#include "client/data/data_system.h"

namespace VelGame {

void PanelLitDragonController::RemoveUILitDragon(int32_t uiIdx) {
  DataSystem::Instance().memPlayer->RemoveGoldDragon(uiIdx);
}

FIELDS(PanelLitDragonController, arrUIGrid)

}  // namespace VelGame
