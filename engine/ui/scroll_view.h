// A window on contents that are larger than it.
#pragma once
#include "engine/objects/rect.h"
#include "engine/ui/pointer.h"

namespace engine {

// Its object is the window (with a Mask, which cuts off the rest), the content a child that drags move.
class ScrollView : public InterfacePart, public BeginDragHandler, public DragHandler, public EndDragHandler {
  COMPONENT(ScrollView)
 public:
  Ref<Object> content;  // when none is named: the first child
  bool horizontal = false, vertical = true;
  bool inertia = true;  // runs on when it is let go
  bool elastic = true;  // may be pulled beyond its ends, and comes back
  Event<Vec2> moved;    // with the normalised position; however it was moved

  // How far the content was moved: (0, 0) shows its upper left corner, y grows towards the lower end.
  Vec2 Scrolled() const;
  void ScrollTo(Vec2 scrolled);  // stays between the ends
  Vec2 Range() const;            // how far it can be moved
  // From (0, 1), the upper left end, to (1, 0).
  Vec2 NormalisedPosition() const;
  void StopMovement() { velocity_ = Vec2(0); }

  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;

 protected:
  void OnLateFrame() override;
  void OnDisabled() override;
  Rect* ContentRect() const;
  void Put(Vec2 scrolled);  // also beyond the ends

 private:
  void Glide(float delta);
  Vec2 velocity_{0};  // of Scrolled(), a second
  Vec2 seen_{0};      // Scrolled() in the last frame
  Vec2 grip_{0};      // where the finger would have it, without the resistance beyond the ends
  bool dragged_ = false;
};

}  // namespace engine
