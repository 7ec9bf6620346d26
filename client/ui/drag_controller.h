// What makes an element of the interface follow a finger.
#pragma once
#include "engine/ui/pointer.h"

namespace VelGame {

// Tells its owners of a drag and keeps the finger's place inside an area. It never moves anything itself.
class DragController : public engine::Component,
                       public engine::BeginDragHandler,
                       public engine::DragHandler,
                       public engine::EndDragHandler {
  COMPONENT(DragController)
 public:
  using TouchEvent = engine::Event<engine::PointerEvent&>;
  static inline bool isCanDrag = true;  // false: nobody hears of any drag, not even of its end

  // Each drag event comes first with what the pointer did, then without.
  TouchEvent beginDragEvent, dragEvent, endDragEvent;
  engine::Event<> onBeginDrag, onDrag, onEndDrag;

  engine::Ref<engine::Object> limitArea;       // none: no limit. Its images are the lines that mark its edge
  bool IsUpdateLimitArea = false;              // its own object may not stay outside either:
  engine::Event<engine::Vec3> onUpdateFixPos;  // gets the place where the object should be, each frame

  // newPos: the nearest place inside. Shows the edge while the pointer is outside.
  bool InRect(const engine::PointerEvent& event, engine::Vec2& newPos);
  engine::Vec2 FixPos(engine::Vec2 screenPos) const;
  void ShowTipsLine(bool isShow);
  void RemoveAllListener();

  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

 protected:
  void OnLateFrame() override;

 private:
  void Tell(engine::PointerEvent& event, const TouchEvent& full, const engine::Event<>& plain);
};

}  // namespace VelGame
