#include "client/tutorial/event_permeate.h"

namespace VelGame {

using engine::PointerEvent;

void EventPermeate::ResetData() {
  dragObject = nullptr;
  eventDownOk = eventUpOk = eventOnClickOk = eventOnDragEnd = nullptr;
  cantOnClick = false;
}

engine::Ref<engine::Object> EventPermeate::TargetAt(engine::Vec2 point) const {
  for (auto& hit : engine::Pointer::Hits(point))
    if (std::ranges::count(targets, hit)) return hit;
  return nullptr;
}

// The callback is that of the step in which the event came: the target's answer may begin the next step, or
// end the mask.
template <class Handler>
void EventPermeate::PassAndTell(PointerEvent& event, void (Handler::*kind)(PointerEvent&),
                                std::function<void()> tell) {
  if (PassEvent(event, kind) && tell && IsActiveAndEnabled()) tell();
}

void EventPermeate::OnPointerDown(PointerEvent& event) {
  PassAndTell(event, &PointerDownHandler::OnPointerDown, eventDownOk);
}
void EventPermeate::OnPointerUp(PointerEvent& event) {
  PassAndTell(event, &PointerUpHandler::OnPointerUp, eventUpOk);
}
void EventPermeate::OnPointerClick(PointerEvent& event) {
  if (!cantOnClick) PassAndTell(event, &PointerClickHandler::OnPointerClick, eventOnClickOk);
}

// Where it was pressed: a quick finger has left its target by now.
void EventPermeate::OnBeginDrag(PointerEvent& event) {
  dragObject = TargetAt(event.pressed);
  dragObject = PassEvent(event, &BeginDragHandler::OnBeginDrag);
}
void EventPermeate::OnDrag(PointerEvent& event) { dragObject = PassEvent(event, &DragHandler::OnDrag); }
void EventPermeate::OnEndDrag(PointerEvent& event) {
  PassAndTell(event, &EndDragHandler::OnEndDrag, eventOnDragEnd);
  dragObject = nullptr;
}

FIELDS(EventPermeate, targets, cantOnClick)

}  // namespace VelGame
