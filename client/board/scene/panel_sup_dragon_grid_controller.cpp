/*
 * Keeps dragons on the numbered cells of a formation and writes their places to the player's stage
 * data. A dragon's GridId decides where it stands; PushGrid brings its overlay, and the model with
 * it, to that cell. Moves run through UpdateGrid, which changes the stored entry, the GridId and
 * the overlay before it tells others, and a swap is two such moves. The base class does this work,
 * while the derived class says which cells are open and reacts to moves in OnMoved.
 */
#include "client/board/scene/panel_sup_dragon_grid_controller.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "engine/scene/display.h"
#include "engine/ui/layout.h"

namespace VelGame {

using engine::Vec3;
using Dragon = SupDragonGridBase::Dragon;

// Needs a live table. LastSupDragonPos, which runs in every late frame, therefore checks for one
// before it calls this.
static MemGamePlay& Table() { return *MemGamePlay::live; }
static Msg::PlayerExtendInfo& Stored() { return Player().extInfo; }

// --- the cells ---

void SupDragonGridBase::Light(int32_t index, bool isOn) const {
  // Numbers without a cell are ignored, among them the -1 that stands for no cell.
  if (index < 0 || size_t(index) >= gridList.size()) return;
  if (const auto light = gridList[size_t(index)]->FindBelow<engine::Image>(true))
    light->SetAlpha(isOn ? 1 : 0);
}
void SupDragonGridBase::ShowOneGrid(bool isShow, int32_t index) {
  // A closed cell is neither lit nor darkened here; ShowGrid darkens through Light for that
  // reason.
  if (std::ranges::count(OpenCells(), index)) Light(index, isShow);
}
// A cell may have closed while it was lit: hiding is for all.
void SupDragonGridBase::ShowGrid(bool isShow) {
  for (int32_t cell = 0; size_t(cell) < gridList.size(); ++cell)
    if (isShow)
      ShowOneGrid(true, cell);
    else
      Light(cell, false);
}
int32_t SupDragonGridBase::InRect(Vec3 point) const {
  // -1 also marks that nothing has been compared yet, so the first cell is taken whatever its
  // distance. With distances of 90, 40 and 40 for cells 0, 1 and 2 the answer is 1.
  int32_t nearest = -1;
  float best = 0;
  for (const int32_t cell : OpenCells()) {
    if (cell < 0 || size_t(cell) >= gridList.size()) continue;
    const float distance = glm::distance(gridList[size_t(cell)]->WorldPosition(), point);
    if (nearest != -1 && distance >= best) continue;
    best = distance;
    nearest = cell;
  }
  return nearest;
}
int32_t SupDragonGridBase::CheckGrid(engine::Ref<engine::Object> obj, Vec3 offset) {
  // Darkens the cell lit by the previous call, so that one at most stays lit as the dragon moves
  // along.
  ShowGrid(false);
  const int32_t cell = InRect(obj->WorldPosition() + offset);
  ShowOneGrid(true, cell);
  return cell;
}

// --- who stands where ---

Dragon SupDragonGridBase::GetSupDragon(int32_t gridIndex) const {
  return Table().GetSupDragonGridData(gridIndex);
}

void SupDragonGridBase::PushGrid(Dragon memData) {
  const auto overlay = DragonSystem::Instance().dragonCtrl->GetDragonUI(memData);
  // A dragon may have no overlay or no cell; then nothing moves.
  if (!overlay || memData->GridId < 0 || size_t(memData->GridId) >= gridList.size()) return;
  overlay->SetUIPos(gridList[size_t(memData->GridId)]->WorldPosition());
  overlay->SetTouch(true);
}
void SupDragonGridBase::LastSupDragonPos() {
  const auto dragons = DragonSystem::Instance().dragonCtrl;
  if (!dragons || !MemGamePlay::live) return;
  // The held dragon follows the finger and must not be pulled back to its cell.
  const Dragon held = dragons->CurrTouchDragonData;
  for (auto* list : {&Table().playerSupDragonList, &Table().playerVLitDragonList})
    for (auto& dragon : *list)
      if (dragon && !(dragon == held)) PushGrid(dragon);
}

void SupDragonGridBase::InitSupDragonPos() {
  LastSupDragonPos();
  for (auto& dragon : MemGamePlay::DragonList(Table().playerSupDragonList)) {
    const auto& copies = Table().playerVLitDragonList;
    // A super dragon takes precedence: a copy on the same cell is removed. The copies are searched
    // afresh for each dragon, as a removal changes them.
    if (std::any_of(copies.begin(), copies.end(), [&](auto& copy) { return copy->GridId == dragon->GridId; }))
      Table().DelVStageLitDragon(dragon->GridId);
  }
  UpdateMemPlayerData();
}
void SupDragonGridBase::UpdateMemPlayerData() {
  auto& team = *Stored().mutable_stagesupdragons();
  // Rebuilt from nothing, so dragons that have left the team leave no entry behind. Copies are
  // kept in a list of their own and are not touched.
  team.Clear();
  for (auto& dragon : Table().playerSupDragonList) {
    auto& entry = *team.Add();
    entry.set_id(dragon->stData->id());
    entry.set_gridindex(dragon->GridId);
  }
}

// --- moves ---

void SupDragonGridBase::UpdateGrid(Dragon memData, int32_t newGridIndex) {
  // Both are needed after GridId has changed: the old cell finds the stored copy and goes out with
  // the event.
  const int32_t old = memData->GridId, id = memData->stData->id();
  int32_t target = -1;
  for (auto& entry : *Stored().mutable_stagevdragons())
    if (entry.gridindex() == old && entry.id() == id) {
      entry.set_gridindex(newGridIndex);
      target = entry.targetgridindex();
      break;
    }
  for (auto& entry : *Stored().mutable_stagesupdragons())
    if (entry.id() == id) entry.set_gridindex(newGridIndex);
  // Has to precede PushGrid, which reads the new cell from here.
  memData->GridId = newGridIndex;
  PushGrid(memData);
  OnMoved();
  Table().SendEvent(EEventType::UpdateSupDragonGridData, memData, old, target);
}

bool SupDragonGridBase::ChangeGrid(const engine::PointerEvent&, Dragon memData, int32_t newGridIdx) {
  // Kept because the first UpdateGrid overwrites it. From 1 to 4, this dragon moves to 4 and then
  // the other to 1; in between both have the number 4. A dragon without a cell has nothing to
  // offer in exchange, so it can't swap.
  const int32_t own = memData->GridId;
  const Dragon other = GetSupDragon(newGridIdx);
  if (own == -1 || !other || other == memData) return false;
  UpdateGrid(memData, newGridIdx);
  UpdateGrid(other, own);
  return true;
}

// --- in the play scene ---

void PanelSupDragonGridController::OnStarted() {
  ShowGrid(false);
  // On a higher screen the formation stands higher, and its rows further apart.
  const Vec3 place = object().WorldPosition();
  // In proportion to the screen's height: 600 at 2493, 400 at 1662.
  const float y = engine::Display::size.y * 600 / 2493;
  object().SetWorldPosition({place.x, y, place.z});
  if (const auto layout = object().Find<engine::GridLayout>(); layout && place.y > 0) {
    // Rows grow as the formation rises: from y = 500 to 600 a row goes from 350 to 420, while the
    // width stays. The check for place.y > 0 keeps the division valid.
    layout->cell = {350, y * 350 / place.y};
    engine::Layout::ArrangeBelow(object());
  }
}

std::vector<int32_t> PanelSupDragonGridController::OpenCells() const { return Table().gridIndexs; }
int32_t PanelSupDragonGridController::GetEmptyGrid() const { return Table().GetFreeSupDragonGridIndex(); }
void PanelSupDragonGridController::OnMoved() {
  if (const auto drawer = GamePlayScene::Instance->uiMergeView) drawer->UpdateBattleMark();
}

void PanelSupDragonGridController::InitSupDragonPos() {
  // The number of cells is settled before the base class puts dragons on them.
  Table().InitGridNum(int32_t(Player().GetAllSuperDragonEntity().size()));
  SupDragonGridBase::InitSupDragonPos();
  OnMoved();
}
bool PanelSupDragonGridController::ChangeGrid(const engine::PointerEvent& event, Dragon memData,
                                              int32_t newGridIdx) {
  const int32_t own = memData->GridId;
  // Asked for before the swap, because afterwards this cell holds memData itself. The event below
  // follows the two that UpdateGrid sends.
  const Dragon other = GetSupDragon(newGridIdx);
  if (!SupDragonGridBase::ChangeGrid(event, memData, newGridIdx)) return false;
  Table().SendEvent(EEventType::ChangeSupDragonGridData, own, newGridIdx, memData, other);
  return true;
}

FIELDS(SupDragonGridBase, gridList)
FIELDS(PanelSupDragonGridController)

}  // namespace VelGame
