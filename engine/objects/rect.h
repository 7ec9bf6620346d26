// The rectangle of an object that belongs to the interface.
#pragma once
#include "engine/objects/object.h"

namespace engine {

// Where an interface object hangs in its parent's rectangle, and how large it is. In content, the object's
// "position" and "size" are given against its "anchor": with the anchor in one point, size is the size; with
// a stretch, it is what the rectangle is larger than that stretch. At run time the object's position is its
// pivot's, from its parent's pivot.
class Rect : public Component {
  COMPONENT(Rect)
 public:
  Vec2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f};

  Vec2 Size() const { return size_; }
  void SetSize(Vec2 size);
  float Width() const { return size_.x; }
  float Height() const { return size_.y; }
  void SetWidth(float width) { SetSize({width, size_.y}); }
  void SetHeight(float height) { SetSize({size_.x, height}); }
  // The size as content gives it: without the stretch between the anchors.
  Vec2 SizeDelta() const;

  // The pivot's place, counted from the anchors.
  Vec2 Anchored() const;
  void SetAnchored(Vec2 position);
  void SetPivot(Vec2 newPivot);  // the rectangle stays where it is

  // Its corners as seen from its own pivot, and on the
  // screen: bottom left, top left, top right, bottom right.
  Vec2 Min() const { return -pivot * size_; }
  Vec2 Max() const { return (Vec2(1) - pivot) * size_; }
  std::array<Vec3, 4> WorldCorners() const;
  bool Contains(Vec2 screenPoint) const;
  Vec2 ToLocalPoint(Vec2 screenPoint) const;

  // Takes on the parent's size: moves with the anchors and stretches between them, and its children after it.
  void Fit();
  Event<> resized;

 private:
  friend class Object;
  friend class Loader;
  friend class World;
  void Resize(Vec2 size);
  Vec2 AnchorPoint(Vec2 frame, Vec2 framePivot) const;

  Vec2 size_{0};
  Vec2 frame_{0}, framePivot_{0.5f};  // the parent's size and pivot that it was last fitted to
};

// Base of components that make sense only in the interface: their object always has a rectangle.
class InterfacePart : public Component {
  COMPONENT(InterfacePart)
 public:
  Rect& rect() const { return *object().rect(); }
};

}  // namespace engine
