// The way of a finger through a mask.
#pragma once
#include "engine/ui/pointer.h"

namespace VelGame {

// A mask covers the screen and takes every event. This hands those that meet one of its targets on to that
// very object, whatever else lies between, and swallows the rest.
class EventPermeate : public engine::Component,
                      public engine::PointerClickHandler,
                      public engine::PointerDownHandler,
                      public engine::PointerUpHandler,
                      public engine::DragHandler,
                      public engine::BeginDragHandler,
                      public engine::EndDragHandler {
  COMPONENT(EventPermeate)
 public:
  std::vector<engine::Ref<engine::Object>> targets;
  engine::Ref<engine::Object> dragObject;  // gets everything until its drag ends
  std::function<void()> eventDownOk, eventUpOk, eventOnClickOk, eventOnDragEnd;  // it has reached a target
  bool cantOnClick = false;                                                      // clicks reach nobody

  void ResetData();  // all but the targets

  // Answers who got it; none when it was swallowed.
  template <class Handler>
  engine::Ref<engine::Object> PassEvent(engine::PointerEvent& event,
                                        void (Handler::*kind)(engine::PointerEvent&)) {
    const auto receiver = dragObject ? dragObject : TargetAt(event.position);
    engine::Pointer::Send(receiver, kind, event);
    return receiver;
  }

  void OnPointerClick(engine::PointerEvent& event) override;
  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

 private:
  engine::Ref<engine::Object> TargetAt(engine::Vec2 point) const;
  template <class Handler>
  void PassAndTell(engine::PointerEvent& event, void (Handler::*kind)(engine::PointerEvent&),
                   std::function<void()> tell);
};

}  // namespace VelGame
