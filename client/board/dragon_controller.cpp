/*
 * Most of these are hooks with empty bodies: calling them changes nothing, and StartTrack gives
 * null. Only DelDragonMap, which needs a dragon, and SetDragonFire act.
 */
#include "client/board/dragon_controller.h"

namespace VelGame {

void DragonController::OnCreated() {}
void DragonController::OnStarted() {}
void DragonController::OnDestroyed() {}
void DragonController::DelDragonMap(Dragon memData) { memData->Delete(); }
void DragonController::ReloadDragon(Dragon) {}
void DragonController::SetDragonFire(bool isOpen) { isAllDragonFire = isOpen; }
std::shared_ptr<TrackEngine> DragonController::StartTrack(const std::string&, int32_t, engine::Vec2&) {
  return nullptr;
}

FIELDS(DragonController, randomEffect)

}  // namespace VelGame
