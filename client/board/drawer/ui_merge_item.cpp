/*
 * Draws a record as a card and turns a drag of it into one of three outcomes: placed on the
 * formation, merged with another card, or put in a slot. While the finger moves, DragToScene notes
 * the formation's cell below it and swaps between card and dragon. The release reads that cell,
 * clears the held state and then picks the outcome. The drawer's own merging rests from the start
 * of a hold until LetGo, which must therefore run however the hold ends.
 */
#include "client/board/drawer/ui_merge_item.h"

#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/data/data_system.h"
#include "client/ui/drag_controller.h"
#include "client/ui/ui_system.h"

namespace VelGame {

using engine::Vec2;

// This and Drawer follow their pointers unchecked, so OnDisabled tests for the scene and the
// drawer before it uses them.
static GamePlayScene& Scene() { return *GamePlayScene::Instance; }
static UIMergeView& Drawer() { return *Scene().uiMergeView; }

// --- what it shows ---

void UIMergeItem::SetView(engine::Ref<MemDragonMap> record, bool isTouch) {
  memDragonMap = record;
  SetStep(record->stData->step());
  SetTouch(isTouch);
  ShowBattleMark(Player().IsVStageDragonMergeGridIdx(record->GridId));
}

// Steps count from 1 and pictures from 0, so step 3 takes the picture at index 2. A step outside a
// list keeps the old picture, while the number still changes. From step 9 on the head shines.
void UIMergeItem::SetStep(int32_t step) {
  step_ = step;
  const auto& pictures = *UISystem::Instance().uiCfg;
  const auto show = [&](engine::Ref<engine::Image> image, const UICfg::Pictures& byStep) {
    if (image && step >= 1 && size_t(step) <= byStep.size()) image->sprite = byStep[size_t(step) - 1];
  };
  show(imgBg, pictures.mergeDragonItemBg);
  show(imgHead, pictures.mergeDragonItemHead);
  show(imgCircleMark, pictures.mergeDragonItemCircle);
  if (imgHead) imgHead->shines = step > 8;
  if (txtLevel) txtLevel->text = std::to_string(step);
}

void UIMergeItem::SetTouch(bool isTouch) {
  const auto handle = dragonArea ? dragonArea->Find<DragController>() : nullptr;
  if (!handle) return;
  // Cleared first, so that a second call doesn't make each drag event arrive twice.
  handle->RemoveAllListener();
  dragonArea->SetActive(isTouch);  // else it would take the finger from what lies below
  if (!isTouch) return;
  handle->onBeginDrag.Add(this, &UIMergeItem::DragCardStart);
  handle->dragEvent.Add(this, &UIMergeItem::DragCard);
  handle->endDragEvent.Add(this, &UIMergeItem::DragCardEnd);
  handle->IsUpdateLimitArea = true;
}

void UIMergeItem::ShowBattleMark(bool isShow) {
  for (auto& mark : uiBattleMark) mark->SetActive(isShow);
}
void UIMergeItem::SetOpacity(float alpha) { object().Need<engine::CanvasGroup>().alpha = alpha; }

// --- a drag ---

bool UIMergeItem::IsFree() const { return memDragonMap && !memDragonMap->toDel; }

void UIMergeItem::DragCardStart() {
  if (!IsFree()) return;
  object().SetAsLastSibling();
  // The exchange lets one hold ask for one pause, which LetGo gives back once.
  if (!std::exchange(isHeld_, true)) Drawer().SetStopAutoMergeIE(true);
}
void UIMergeItem::DragCard(engine::PointerEvent& event) {
  if (!IsFree()) return;
  object().SetWorldPosition({event.position, 0});
  DragToScene(event.position.x, event.position.y);
}
// Outside the drawer its dragon takes the card's place under the finger.
void UIMergeItem::DragToScene(float x, float y) {
  Scene().supDragonGrid->ShowGrid(true);
  const bool isInside = Drawer().rect().Contains({x, y});
  SetOpacity(isInside ? 1 : 0);
  if (isInside)
    Scene().Dragon->DelTouchDragon();
  else
    Scene().Dragon->UpdateTouchDragon(x, y, memDragonMap->stData->id());
  // Kept for the release, which has no cell of its own to look up. Inside the drawer it is -1, so
  // a drop there never reaches the formation.
  newSupGridIndex_ = isInside ? -1 : Scene().supDragonGrid->CheckGrid(object());
}

// Undoes everything a drag has changed except the card's position. It serves both the normal end
// and OnDisabled, and without a hold it leaves the drawer's pause alone.
void UIMergeItem::LetGo() {
  if (std::exchange(isHeld_, false)) Drawer().SetStopAutoMergeIE(false);
  newSupGridIndex_ = -1;
  Scene().supDragonGrid->ShowGrid(false);
  Scene().Dragon->DelTouchDragon();
  SetOpacity(1);
}
void UIMergeItem::BackToSlot() {
  if (memDragonMap) object().SetWorldPosition(Drawer().GetPosById(memDragonMap->GridId));
}
// A card that goes while it is held never hears of the drag's end.
void UIMergeItem::OnDisabled() {
  const auto scene = GamePlayScene::Instance;
  if (!isHeld_ || !scene || !scene->uiMergeView || !scene->supDragonGrid) return;
  LetGo();
  BackToSlot();
}

// --- a drop ---

void UIMergeItem::DragCardEnd(engine::PointerEvent&) {
  // Read before LetGo, which sets the index back to -1.
  const int32_t cell = newSupGridIndex_;
  LetGo();
  // Checked only after LetGo: a record taken during the drag gets no drop, but the grid, the touch
  // dragon and the pause still have to be cleared.
  if (!IsFree()) return;
  if (cell != -1)
    DropOnCell(cell);
  else if (!DropOnCard())
    DropOnSlot();
}

// The card returns to its slot in every case; only its dragon's id goes to the cell, together with
// the slot that it came from.
void UIMergeItem::DropOnCell(int32_t cell) {
  BackToSlot();
  if (memDragonMap->GridId < 0) return;
  if (Scene().memData->HasSupDragonGrid(cell))
    UISystem::Instance().ShowAlertTableText("TEXT_UPDATE_STGE_DRAGONS_ERR4");
  else
    Scene().memData->CreateVStageLitDragonEvent(memDragonMap->stData->id(), cell, memDragonMap->GridId);
}

// Looks for the nearest card within reach and tries that one alone. If the merge is refused,
// DragCardEnd goes on to DropOnSlot.
bool UIMergeItem::DropOnCard() {
  const engine::Vec3 here = mergeArea->WorldPosition();
  engine::Ref<MemDragonMap> nearest;
  // The reach follows the canvas: at a scale of 0.5 it is 75. As the starting value of best it
  // shuts out whatever lies further off.
  float best = 150 * UISystem::Instance().UICanvas->Scale().x;
  for (auto& other : Drawer().mergeDragonView->FindAllBelow<UIMergeItem>()) {
    const float distance = glm::distance(Vec2(here), Vec2(other->mergeArea->WorldPosition()));
    if (other.Get() == this || !other->memDragonMap || distance >= best) continue;
    best = distance;
    nearest = other->memDragonMap;
  }
  if (!nearest || !Scene().memData->MergeDragonEvent(memDragonMap, nearest, Msg::EMDTNormal)) return false;
  // Starts the flight at the place of the drop, not at the slot of the dragged card.
  Drawer().AddMergeEffect(memDragonMap, nearest, here);
  return true;
}

void UIMergeItem::DropOnSlot() {
  const engine::Vec3 here = object().WorldPosition();
  // The old slot counts as available too, so with nothing nearer the card stays where it was.
  const int32_t old = memDragonMap->GridId, slot = Drawer().GetNearestPos(here.x, here.y, old);
  if (slot != old) {
    // For a move from slot 3 to 5 the account is told of both, 3 is freed, the record takes 5, and
    // 5 is marked as taken. The old number is kept in a variable because the record loses it on
    // the way.
    Player().UpdateVStageLitDragon(old, slot);
    Drawer().ResetOneEmptyId(old);
    memDragonMap->GridId = slot;
    Drawer().SetOneEmptyId(slot);
  }
  // Has to follow the change of GridId, for it places the card by the record's present slot.
  BackToSlot();
  // Only by its old slot can the account tell it from another card of its step.
  Scene().memData->MoveDragonMap(memDragonMap->object().WorldPosition(), memDragonMap,
                                 slot == old ? -1 : old);
}

FIELDS(UIMergeItem, imgBg, imgHead, imgCircleMark, txtLevel, dragonArea, mergeArea, uiBattleMark)

}  // namespace VelGame
