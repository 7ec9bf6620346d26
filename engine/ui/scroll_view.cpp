#include "engine/ui/scroll_view.h"

namespace engine {

static constexpr float slowing = 0.135f;    // what is left of the speed after a second
static constexpr float comingBack = 0.1f;   // seconds in which an overshoot shrinks to a third
static constexpr float resistance = 0.55f;  // how easily the content is pulled beyond its ends

Rect* ScrollView::ContentRect() const {
  const auto chosen = content ? content : object().Child(0);
  return chosen ? chosen->rect() : nullptr;
}
Vec2 ScrollView::Scrolled() const {
  const Rect* inner = ContentRect();
  if (!inner) return Vec2(0);
  const Vec2 place(inner->object().Position()), scale(inner->object().Scale());
  return {rect().Min().x - (place.x + inner->Min().x * scale.x),
          place.y + inner->Max().y * scale.y - rect().Max().y};
}
void ScrollView::Put(Vec2 scrolled) {
  if (Rect* inner = ContentRect()) {
    const Vec2 by = scrolled - Scrolled();
    inner->object().SetPosition(inner->object().Position() + Vec3(-by.x, by.y, 0));
  }
}
Vec2 ScrollView::Range() const {
  const Rect* inner = ContentRect();
  if (!inner) return Vec2(0);
  return glm::max(Vec2(0), inner->Size() * Vec2(inner->object().Scale()) - rect().Size());
}
void ScrollView::ScrollTo(Vec2 scrolled) { Put(glm::clamp(scrolled, Vec2(0), Range())); }

Vec2 ScrollView::NormalisedPosition() const {
  const Vec2 range = Range(), at = Scrolled();
  return {range.x > 0 ? at.x / range.x : 0, range.y > 0 ? 1 - at.y / range.y : 1};
}

void ScrollView::OnBeginDrag(PointerEvent&) {
  dragged_ = true;
  velocity_ = Vec2(0);
  grip_ = Scrolled();
}
void ScrollView::OnDrag(PointerEvent& event) {
  if (!dragged_) return;
  const Vec2 by = rect().ToLocalPoint(event.position) - rect().ToLocalPoint(event.position - event.delta);
  if (horizontal) grip_.x -= by.x;
  if (vertical) grip_.y += by.y;
  const Vec2 range = Range(), inside = glm::clamp(grip_, Vec2(0), range);
  Vec2 over = elastic ? grip_ - inside : Vec2(0);
  for (int i = 0; i < 2; ++i)  // ever harder to pull, and never further than the window is large
    if (const float size = rect().Size()[i]; size > 0 && over[i] != 0)
      over[i] *= size * resistance / (size + resistance * std::abs(over[i]));
  Put(inside + over);
}
void ScrollView::OnEndDrag(PointerEvent&) { dragged_ = false; }
void ScrollView::OnDisabled() {
  dragged_ = false;
  velocity_ = Vec2(0);
}

void ScrollView::Glide(float delta) {
  const Vec2 at = Scrolled(), inside = glm::clamp(at, Vec2(0), Range());
  Vec2 next = at;
  for (int i = 0; i < 2; ++i) {
    if (at[i] != inside[i]) {  // beyond an end: back, whatever its speed was
      velocity_[i] = 0;
      next[i] = Mix(inside[i], at[i], std::exp(-delta / comingBack));
      if (!elastic || std::abs(next[i] - inside[i]) < 0.5f) next[i] = inside[i];
    } else if (velocity_[i] != 0) {
      velocity_[i] *= std::pow(slowing, delta);
      if (!inertia || std::abs(velocity_[i]) < 5) velocity_[i] = 0;
      next[i] += velocity_[i] * delta;
      if (!elastic) next[i] = std::clamp(next[i], 0.f, Range()[i]);
    }
  }
  if (next != at) Put(next);
}
void ScrollView::OnLateFrame() {
  const float delta = Now().realDelta;
  if (dragged_) {
    if (delta > 0) velocity_ = Mix(velocity_, (Scrolled() - seen_) / delta, std::min(1.f, delta * 10));
  } else {
    const auto pressed = Pointer::Get().PressedObject();
    if (velocity_ != Vec2(0) && pressed && pressed->IsBelow(object()))
      velocity_ = Vec2(0);  // a finger holds it
    Glide(delta);
  }
  const Vec2 at = Scrolled();
  if (at == seen_) return;
  seen_ = at;
  moved(NormalisedPosition());
}

FIELDS(ScrollView, content, horizontal, vertical, inertia, elastic, moved, StopMovement)

}  // namespace engine
