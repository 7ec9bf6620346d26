#include "client/board/boosters/panel_lit_dragon_controller.h"

#include "client/data/data_system.h"

namespace VelGame {

void PanelLitDragonController::RemoveUILitDragon(int32_t uiIdx) { Player().RemoveGoldDragon(uiIdx); }

FIELDS(PanelLitDragonController, arrUIGrid)

}  // namespace VelGame
