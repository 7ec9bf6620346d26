/*
 * Passes drags on to listeners, after drawing the pointer's place into limitArea and showing the
 * area's edge while the pointer is outside. Apart from drags, OnLateFrame() reports where the
 * object itself should be once it has left the area.
 */
#include "client/ui/drag_controller.h"

#include "engine/ui/graphic.h"

namespace VelGame {

void DragController::Tell(engine::PointerEvent& event, const TouchEvent& full, const engine::Event<>& plain) {
  // InRect() also switches the edge lines. It sets inside to zero when the pointer is within the
  // area, so the value is used just for the outside case.
  if (engine::Vec2 inside; !InRect(event, inside)) event.position = inside;
  full(event);
  plain();
}
void DragController::OnBeginDrag(engine::PointerEvent& event) {
  if (isCanDrag) Tell(event, beginDragEvent, onBeginDrag);
}
void DragController::OnDrag(engine::PointerEvent& event) {
  if (isCanDrag) Tell(event, dragEvent, onDrag);
}
void DragController::OnEndDrag(engine::PointerEvent& event) {
  if (!isCanDrag) return;
  Tell(event, endDragEvent, onEndDrag);
  // Comes after Tell(), which turns the lines on when the finger lifts outside.
  ShowTipsLine(false);
}

bool DragController::InRect(const engine::PointerEvent& event, engine::Vec2& newPos) {
  const bool inside = !limitArea || limitArea->rect()->Contains(event.position);
  newPos = inside ? engine::Vec2(0) : FixPos(event.position);
  ShowTipsLine(!inside);
  return inside;
}
engine::Vec2 DragController::FixPos(engine::Vec2 screenPos) const {
  if (!limitArea) return screenPos;
  const auto corners = limitArea->rect()->WorldCorners();
  // Corners 0 and 2 must hold the lowest and highest x and y, as in an area that is not turned.
  // Between (100, 100) and (500, 300), a point at (620, 250) becomes (500, 250).
  return glm::clamp(screenPos, engine::Vec2(corners[0]), engine::Vec2(corners[2]));
}
void DragController::ShowTipsLine(bool isShow) {
  if (!limitArea) return;
  for (auto& line : limitArea->FindAllBelow<engine::Image>(true))
    if (line->IsEnabled() != isShow) line->SetEnabled(isShow);
}

void DragController::OnLateFrame() {
  if (!IsUpdateLimitArea || !limitArea) return;
  const engine::Vec2 position(object().WorldPosition());
  if (!limitArea->rect()->Contains(position)) onUpdateFixPos(engine::Vec3(FixPos(position), 0));
}

void DragController::RemoveAllListener() {
  for (auto* event : {&beginDragEvent, &dragEvent, &endDragEvent}) event->RemoveAll();
  for (auto* event : {&onBeginDrag, &onDrag, &onEndDrag}) event->RemoveAll();
}

FIELDS(DragController, limitArea, IsUpdateLimitArea, onBeginDrag, onDrag, onEndDrag)

}  // namespace VelGame
