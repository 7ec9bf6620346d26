#include "client/board/scene/panel_sup_dragon_grid_controller.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "engine/scene/display.h"
#include "engine/ui/layout.h"

namespace VelGame {

using engine::Vec3;
using Dragon = PanelSupDragonGridController::Dragon;

static MemGamePlay& Table() { return *GamePlayScene::Instance->memData; }
static Msg::PlayerExtendInfo& Stored() { return DataSystem::Instance().memPlayer->extInfo; }

// --- the cells ---

void PanelSupDragonGridController::OnStarted() {
  for (size_t i = 0; i < gridList.size(); ++i)
    if (const auto light = Light(int32_t(i))) light->SetAlpha(0);
  // On a higher screen the formation stands higher, and its rows further apart.
  const Vec3 place = object().WorldPosition();
  const float y = engine::Display::size.y * 600 / 2493;
  object().SetWorldPosition({place.x, y, place.z});
  if (const auto layout = object().Find<engine::GridLayout>(); layout && place.y > 0) {
    layout->cell = {350, y * 350 / place.y};
    engine::Layout::ArrangeBelow(object());
  }
}

engine::Ref<engine::Image> PanelSupDragonGridController::Light(int32_t index) const {
  if (index < 0 || size_t(index) >= gridList.size()) return nullptr;
  return gridList[size_t(index)]->FindBelow<engine::Image>(true);
}
void PanelSupDragonGridController::ShowOneGrid(bool isShow, int32_t index) {
  const auto& open = Table().gridIndexs;
  if (std::find(open.begin(), open.end(), index) == open.end()) return;
  if (const auto light = Light(index)) light->SetAlpha(isShow ? 1 : 0);
}
void PanelSupDragonGridController::ShowGrid(bool isShow) {
  for (const int32_t cell : Table().gridIndexs) ShowOneGrid(isShow, cell);
}
int32_t PanelSupDragonGridController::InRect(Vec3 point) const {
  int32_t nearest = -1;
  float best = 0;
  for (const int32_t cell : Table().gridIndexs) {
    if (cell < 0 || size_t(cell) >= gridList.size()) continue;
    const float distance = glm::distance(gridList[size_t(cell)]->WorldPosition(), point);
    if (nearest != -1 && distance >= best) continue;
    best = distance;
    nearest = cell;
  }
  return nearest;
}
int32_t PanelSupDragonGridController::CheckGrid(engine::Ref<engine::Object> obj, Vec3 offset) {
  ShowGrid(false);
  const int32_t cell = InRect(obj->WorldPosition() + offset);
  ShowOneGrid(true, cell);
  return cell;
}

// --- who stands where ---

int32_t PanelSupDragonGridController::GetEmptyGrid() const { return Table().GetFreeSupDragonGridIndex(); }
Dragon PanelSupDragonGridController::GetSupDragon(int32_t gridIndex) const {
  return Table().GetSupDragonGridData(gridIndex);
}

void PanelSupDragonGridController::PushGrid(Dragon memData) {
  const auto overlay = GamePlayScene::Instance->Dragon->GetDragonUI(memData);
  if (!overlay || memData->GridId < 0 || size_t(memData->GridId) >= gridList.size()) return;
  overlay->GlideTo(gridList[size_t(memData->GridId)]->WorldPosition());
  overlay->SetTouch(true);
}
void PanelSupDragonGridController::LastSupDragonPos() {
  const auto scene = GamePlayScene::Instance;
  if (!scene || !scene->memData) return;
  const Dragon held = scene->Dragon->CurrTouchDragonData;
  for (auto* list : {&scene->memData->playerSupDragonList, &scene->memData->playerVLitDragonList})
    for (auto& dragon : *list)
      if (dragon && !(dragon == held)) PushGrid(dragon);
}

void PanelSupDragonGridController::InitSupDragonPos() {
  Table().InitGridNum(int32_t(DataSystem::Instance().memPlayer->GetAllSuperDragonEntity().size()));
  LastSupDragonPos();
  for (auto& dragon : MemGamePlay::DragonList(Table().playerSupDragonList)) {
    const auto& copies = Table().playerVLitDragonList;
    if (std::any_of(copies.begin(), copies.end(), [&](auto& copy) { return copy->GridId == dragon->GridId; }))
      Table().DelVStageLitDragon(dragon->GridId);
  }
  UpdateMemPlayerData();
  if (const auto drawer = GamePlayScene::Instance->uiMergeView) drawer->UpdateBattleMark();
}
void PanelSupDragonGridController::UpdateMemPlayerData() {
  auto& team = *Stored().mutable_stagesupdragons();
  team.Clear();
  for (auto& dragon : Table().playerSupDragonList) {
    auto& entry = *team.Add();
    entry.set_id(dragon->stData->id());
    entry.set_gridindex(dragon->GridId);
  }
}

// --- moves ---

void PanelSupDragonGridController::UpdateGrid(Dragon memData, int32_t newGridIndex) {
  const int32_t old = memData->GridId, id = memData->stData->id();
  int32_t target = -1;
  for (auto& entry : *Stored().mutable_stagevdragons())
    if (entry.gridindex() == old && entry.id() == id) {
      entry.set_gridindex(newGridIndex);
      target = entry.targetgridindex();
      break;
    }
  for (auto& entry : *Stored().mutable_stagesupdragons())
    if (entry.gridindex() == old && entry.id() == id) {
      entry.set_gridindex(newGridIndex);
      break;
    }
  memData->GridId = newGridIndex;
  PushGrid(memData);
  if (const auto drawer = GamePlayScene::Instance->uiMergeView) drawer->UpdateBattleMark();
  Table().SendEvent(EEventType::UpdateSupDragonGridData, memData, old, target);
}

bool PanelSupDragonGridController::ChangeGrid(Dragon memData, int32_t newGridIdx) {
  const int32_t own = memData->GridId;
  const Dragon other = GetSupDragon(newGridIdx);
  if (own == -1 || !other || other == memData) return false;
  UpdateGrid(memData, newGridIdx);
  UpdateGrid(other, own);
  Table().SendEvent(EEventType::ChangeSupDragonGridData, own, newGridIdx, memData, other);
  return true;
}

FIELDS(PanelSupDragonGridController, gridList)

}  // namespace VelGame
