/*
 * Keeps a rectangle placed and sized against its parent's, and tests screen points against it. Fit
 * compares the parent's present size and pivot with those it last stored and applies just the
 * difference; Resize then has each child rectangle do the same, so a change runs down the tree.
 * SizeDelta and Anchored undo that arithmetic to give the values as content writes them.
 */
#include "engine/objects/rect.h"

namespace engine {

// An anchor's place in a rectangle, seen from that rectangle's pivot.
Vec2 Rect::AnchorPoint(Vec2 frame, Vec2 framePivot) const {
  return (glm::mix(anchorMin, anchorMax, pivot) - framePivot) * frame;
}

void Rect::Fit() {
  Vec2 frame{0}, framePivot{0.5f};
  if (Object* parent = object().parent_; parent && parent->rect_) {
    frame = parent->rect_->size_;
    framePivot = parent->rect_->pivot;
  }
  if (frame == frame_ && framePivot == framePivot_) return;
  const Vec2 shift = AnchorPoint(frame, framePivot) - AnchorPoint(frame_, framePivot_);
  // Counts from the last fit, so a first fit from a zero frame adds the whole stretch: a size of
  // -20 with anchors 0 and 1 under a parent 800 wide becomes 780, and 980 when the parent grows to
  // 1000.
  const Vec2 stretch = (anchorMax - anchorMin) * (frame - frame_);
  frame_ = frame;
  framePivot_ = framePivot;
  if (shift != Vec2(0)) object().SetPosition(object().Position() + Vec3(shift, 0));
  if (stretch != Vec2(0)) Resize(size_ + stretch);
}

void Rect::Resize(Vec2 size) {
  size_ = size;
  ++interfaceVersion;
  for (auto& child : object().children_)
    if (child->rect_) child->rect_->Fit();
  resized();
}

void Rect::SetSize(Vec2 size) {
  if (size != size_) Resize(size);
}
Vec2 Rect::SizeDelta() const { return size_ - (anchorMax - anchorMin) * frame_; }

Vec2 Rect::Anchored() const { return Vec2(object().Position()) - AnchorPoint(frame_, framePivot_); }
void Rect::SetAnchored(Vec2 position) {
  object().SetPosition(Vec3(position + AnchorPoint(frame_, framePivot_), object().Position().z));
}

void Rect::SetPivot(Vec2 newPivot) {
  const Vec2 shift = (newPivot - pivot) * size_;
  pivot = newPivot;
  object().SetPosition(object().Position() + Vec3(shift, 0) * object().Scale());
  for (auto& child : object().children_)
    if (child->rect_) child->rect_->Fit();
}

std::array<Vec3, 4> Rect::WorldCorners() const {
  const Vec2 min = Min(), max = Max();
  const Object& o = object();
  return {o.ToWorld({min, 0}), o.ToWorld({min.x, max.y, 0}), o.ToWorld({max, 0}),
          o.ToWorld({max.x, min.y, 0})};
}

Vec2 Rect::ToLocalPoint(Vec2 screenPoint) const {
  const Mat4& m = object().WorldMatrix();  // seen straight from the front, however deep or tilted it lies
  const glm::mat2 flat{Vec2(m[0]), Vec2(m[1])};
  return glm::determinant(flat) == 0 ? Vec2(0) : glm::inverse(flat) * (screenPoint - Vec2(m[3]));
}
bool Rect::Contains(Vec2 screenPoint) const {
  const Mat4& m = object().WorldMatrix();
  // Needed although ToLocalPoint handles this case too: that answers (0, 0), which can lie within
  // the rectangle and would count as a hit.
  if (m[0].x * m[1].y == m[0].y * m[1].x) return false;  // scaled to nothing
  const Vec2 point = ToLocalPoint(screenPoint), min = Min(), max = Max();
  return point.x >= min.x && point.y >= min.y && point.x <= max.x && point.y <= max.y;
}

FIELDS(Rect, size_, anchorMin, anchorMax, pivot)
FIELDS(InterfacePart)

}  // namespace engine
