/*
 * Keeps a body's shape in line with its object and enters the body in Contacts while it is
 * enabled. Follow reads the world matrix and has the subclass remake its shape when needed; Bounds
 * uses what Follow left, so Follow must run first.
 */
#include "engine/contacts/body.h"

#include "engine/contacts/contacts.h"

namespace engine {

FIELDS(Body, offset, swept)
FIELDS(BoxBody, size)
FIELDS(CircleBody, radius)

void Body::OnEnabled() { Contacts::Get().Add(*this); }
void Body::OnDisabled() { Contacts::Get().Remove(*this); }

void Body::Follow() {
  const Mat4& world = object().WorldMatrix();
  const Vec2 right(world[0]), up(world[1]);
  const Vec2 scale(glm::length(right), glm::length(up)), figures = Figures();
  // Both start at -1, which no length equals, so the first call makes the shape.
  if (scale != scale_ || figures != figures_) {
    Shape(scale);
    scale_ = scale;
    figures_ = figures;
  }
  // The axes still carry the scale: an offset of 10 at scale 2 moves the middle by 20.
  const Vec2 middle = Vec2(world[3]) + right * offset.x + up * offset.y;
  place_.p.Set(middle.x, middle.y);
  if (scale.x > 0) {
    place_.q.c = right.x / scale.x;
    place_.q.s = right.y / scale.x;
  } else {
    place_.q.SetIdentity();
  }
}

b2AABB Body::Bounds() const {
  b2AABB bounds;
  shape_.ComputeAABB(&bounds, place_, 0);
  return bounds;
}

Vec2 Body::BoundsSize() {
  Follow();
  const b2AABB bounds = Bounds();
  return {bounds.upperBound.x - bounds.lowerBound.x, bounds.upperBound.y - bounds.lowerBound.y};
}

void BoxBody::Shape(Vec2 scale) {
  const Vec2 half = glm::abs(size) * scale * 0.5f;
  box_.SetAsBox(half.x, half.y);
}

void CircleBody::Shape(Vec2 scale) { circle_.m_radius = std::abs(radius) * std::max(scale.x, scale.y); }

}  // namespace engine
