/*
 * Places the dragons of each side of the live fight on their slots, again after every frame. A
 * dragon's GridId is looked up in gridIndexs, which gives the slot in gridList. To move a dragon
 * it is therefore enough to change its GridId, and one that the player lets go of returns to its
 * slot by itself.
 */
#include "client/battle/scenes/fight_grids.h"

#include "client/battle/scenes/fight_scene.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace VelGame {

static DragonController& Dragons() { return *FightScene::live->Dragon; }

void FightGrid::LineUp() {
  if (!FightScene::live) return;
  for (const auto& dragon : Side()) {
    // The cast turns a negative GridId into a huge number, so one test skips ids on both sides of
    // the range.
    if (size_t(dragon->GridId) >= gridIndexs.size() || dragon == Dragons().CurrTouchDragonData) continue;
    const auto slot = gridList.at(size_t(gridIndexs[size_t(dragon->GridId)]));
    if (const auto overlay = Dragons().GetDragonUI(dragon)) overlay->SetUIPos(slot->WorldPosition());
  }
}

// --- the enemies ---

const MemGamePlay::DragonList& EnemyFightGrid::Side() const {
  return FightScene::live->memData->npcDragonList;
}

void EnemyFightGrid::InitSupDragonPos() {
  for (const auto& dragon : Side()) {
    // The model turns first, because TurnWithModel below brings the overlay in line with it.
    Dragons().GetDragonMap(dragon)->object().SetWorldRotation({0, 180, 0});
    const auto overlay = Dragons().GetDragonUI(dragon);
    overlay->posSynchType = DragonMovePosSynch::Scene;
    overlay->SetTouch(false);
    overlay->TurnWithModel();  // its first shot comes before the first physics step, and a beam never turns
  }
  LineUp();
}

// --- the player's dragons ---

const MemGamePlay::DragonList& PlayerFightGrid::Side() const {
  return FightScene::live->memData->playerSupDragonList;
}

void PlayerFightGrid::InitSupDragonPos() {
  for (const auto& dragon : Side()) Dragons().GetDragonUI(dragon)->SetTouch(MayDrag());
  SetAllGridState(false);
  LineUp();
}

void PlayerFightGrid::SetAllGridState(bool show) {
  // Only the alpha changes; the slots stay active.
  for (const auto& slot : gridList)
    if (const auto light = slot->FindBelow<engine::Image>()) light->SetAlpha(show ? 1 : 0);
}

int32_t PlayerFightGrid::CheckGrid(engine::Ref<engine::Object> obj, engine::Vec3 offset) const {
  // The reach grows with the canvas: at a scale of 1.5 it is 150 world units. The first slot
  // within it wins, even if a later one is nearer, and the result is an index into gridList, not a
  // GridId.
  const float reach = 100 * object().FindAbove<engine::Canvas>()->ScaleFactor();
  for (size_t slot = 0; slot < gridList.size(); ++slot)
    if (glm::distance(gridList[slot]->WorldPosition(), obj->WorldPosition() + offset) <= reach)
      return int32_t(slot);
  return -1;
}

engine::Ref<MemDragonMap> PlayerFightGrid::GetOnePosDragonMap(int32_t slot) const {
  return FightScene::live->memData->GetSupDragonGridData(slot);
}

FIELDS(FightGrid, gridList, gridIndexs)
FIELDS(EnemyFightGrid)
FIELDS(PlayerFightGrid)
FIELDS(BattleDragonGridControllerForNPC)
FIELDS(BattleDragonGridControllerForPlayer)
FIELDS(ArenaDragonGridControllerForNPC)
FIELDS(ArenaDragonGridControllerForPlayer)

}  // namespace VelGame
