/*
 * Turns the children of gridShow into numbered slots, records which are taken, and shows one
 * marker at a time during a drag. Creation collects the slots, and the start puts the stored
 * dragons on them. A search that finds a free slot takes it in the same call, so a caller that
 * doesn't use it has to release it. Places come in two kinds: that of the marker itself, and the
 * same one projected into the scene at the dragons' height.
 */
#include "client/board/scene/grid_controller.h"

#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "client/data/item_system.h"
#include "client/ui/ui_system.h"
#include "engine/system/random.h"

namespace VelGame {

using engine::Vec2;
using engine::Vec3;

// --- places ---

static Vec3 InScene(engine::Ref<engine::Object> place) {
  const auto& ui = UISystem::Instance();
  return ui.UIAnchoredPos2Scene(place, ui.dragonCameraHeight);
}
Vec3 GridController::GetPosInDragonRoot(int32_t id) const {
  return Exists(id) ? InScene(slots_[size_t(id)].marker) : Vec3(0);
}
Vec3 GridController::GetPosByGridId(int32_t id) const {
  return Exists(id) ? slots_[size_t(id)].marker->WorldPosition() : Vec3(0);
}
Vec3 GridController::GetSupDragonPos() const {
  // The random shift of up to 1 either way in x makes two calls differ, so keep the result if it
  // is needed twice.
  return InScene(superDragonPos) + Vec3(engine::Random::Shared().Float(-1, 1), 0, 0);
}

int32_t GridController::GetNearestPos(float x, float y, int32_t GridId) const {
  int32_t nearest = GridId;
  // Below zero means that none was measured yet. When no slot qualifies, the caller gets its own
  // GridId back.
  float best = -1;
  for (int32_t id = 0; Exists(id); ++id) {
    if (slots_[size_t(id)].used && id != GridId) continue;
    const float distance = glm::distance(Vec2(GetPosByGridId(id)), Vec2(x, y));
    if (best >= 0 && distance >= best) continue;
    best = distance;
    nearest = id;
  }
  return nearest;
}

// --- who is where ---

bool GridController::GetOneEmptyId(int32_t& id, Vec3& pos) {
  const auto free = std::find_if(slots_.begin(), slots_.end(), [](auto& slot) { return !slot.used; });
  id = free == slots_.end() ? -1 : int32_t(free - slots_.begin());
  pos = GetPosInDragonRoot(id);
  // With no free slot the id is -1: the place becomes zero and the lock is ignored.
  SetOnePosLock(id);
  return id != -1;
}
bool GridController::currPosCanUse(Vec3 pos, Vec3& newPos, int32_t& newId) {
  const auto slot =
      std::ranges::find_if(slots_, [&](auto& one) { return one.marker->rect()->Contains(Vec2(pos)); });
  newId = slot == slots_.end() || slot->used ? -1 : int32_t(slot - slots_.begin());
  newPos = GetPosByGridId(newId);
  SetOnePosLock(newId);
  return newId != -1;
}
void GridController::SetOnePosLock(int32_t id) {
  if (Exists(id)) slots_[size_t(id)].used = true;
}
void GridController::ResetOnePosInGridState(int32_t id) {
  if (Exists(id)) slots_[size_t(id)].used = false;
}

void GridController::OnCreated() {
  // The order of the children gives the ids, so reordering them in content moves the stored
  // dragons.
  for (size_t i = 0; i < gridShow->ChildCount(); ++i) slots_.push_back({gridShow->Child(i)});
  for (auto& slot : slots_) slot.marker->Hide();
}
void GridController::OnStarted() {
  InitGridIndex();
  // Comes after the stored dragons have their slots, so that waiting ones can't take those.
  ItemSystem::Instance().PlaceWaitingDragons();
}

// Every stored dragon to its slot. Two on one slot, or a slot that doesn't exist: the later one gets the next
// free slot, and the server hears of it.
void GridController::InitGridIndex() {
  const auto scene = GamePlayScene::Instance;
  const auto put = [&](engine::Ref<MemDragonMap> dragon, int32_t id, Vec3 place) {
    dragon->GridId = id;
    dragon->x = place.x;
    dragon->y = place.z;
    if (const auto map = scene->Dragon->GetDragonMap(dragon)) map->object().SetPosition(place);
    if (const auto overlay = scene->Dragon->GetDragonUI(dragon)) overlay->ResetPosByDragonMap();
  };
  // Conflicts are put off until all valid slots are taken. With stored ids 3, 3 and 4, the second
  // dragon waits, the third keeps 4, and only then does the second get the first free slot.
  std::vector<engine::Ref<MemDragonMap>> waiting;
  for (auto& dragon : scene->memData->playerLitDragonList) {
    const int32_t id = dragon->GridId;
    if (!Exists(id) || slots_[size_t(id)].used) {
      waiting.push_back(dragon);
      continue;
    }
    SetOnePosLock(id);
    put(dragon, id, GetPosInDragonRoot(id));
    Player().MoveDragon(dragon, -1);
  }
  for (auto& dragon : waiting) {
    const int32_t old = dragon->GridId;
    int32_t id;
    Vec3 place;
    if (!GetOneEmptyId(id, place)) place = {dragon->x, 0, dragon->y};  // it stays where it was
    put(dragon, id, place);
    // put() has already overwritten GridId, hence the copy in "old".
    scene->memData->MoveDragonMap(place, dragon, old);
  }
}

// --- what a drag shows ---

void GridController::StartShowGird() { gridShow->Show(); }
void GridController::StopShowGrid() {
  // The marker goes out before its parent, or the next drag would begin with it still lit.
  HideOneGrid(currShowId_);
  gridShow->Hide();
}
void GridController::ShowOneGrid(int32_t id) {
  if (!Exists(id) || id == currShowId_) return;
  HideOneGrid(currShowId_);
  slots_[size_t(id)].marker->Show();
  currShowId_ = id;
}
void GridController::HideOneGrid(int32_t id) {
  if (Exists(id)) slots_[size_t(id)].marker->Hide();
  currShowId_ = -1;
}

FIELDS(GridController, gridShow, superDragonPos)

}  // namespace VelGame
