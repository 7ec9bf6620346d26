/*
 * Keeps the points of lines and trails. A trail puts its newest point first and drops old ones
 * from the end; points_ and times_ change together there, so an index means the same moment in
 * both.
 */
#include "engine/scene/line.h"

#include "engine/scene/material.h"

namespace engine {

void Line::SetPoint(size_t index, Vec3 point) {
  // A gap is filled with the new point too, so no stray band runs to the world's origin.
  if (index >= points_.size()) points_.resize(index + 1, point);
  points_[index] = point;
}

void Trail::Clear() {
  points_.clear();
  times_.clear();
}

void Trail::OnEnabled() {
  Ribbon::OnEnabled();
  Clear();
}

void Trail::OnLateFrame() {
  const Vec3 place = object().WorldPosition();
  const double now = Now().time;
  // The first point moves along with the object until it is far enough from the second.
  if (points_.size() > 1 && glm::distance(points_[1], place) < step) {
    points_[0] = place;
    times_[0] = now;
  } else {
    points_.insert(points_.begin(), place);
    times_.insert(times_.begin(), now);
  }
  while (times_.size() > 1 && times_.back() < now - seconds) {
    times_.pop_back();
    points_.pop_back();
  }
}

FIELDS(Ribbon, picture, material, additive, widths, colours, core)
FIELDS(Line, points_)
FIELDS(Trail, seconds, step, Clear)

}  // namespace engine
