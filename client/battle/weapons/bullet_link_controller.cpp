/*
 * Draws a beam between two ends that the bullet hands over. SetTransform only stores them;
 * OnLateFrame asks the subclass's Draw for the points, copies these to every line and places the
 * flashes. Reset empties the lines and stops the drawing until new ends come.
 */
#include "client/battle/weapons/bullet_link_controller.h"

#include "engine/system/random.h"

namespace VelGame {

using engine::Vec2, engine::Vec3;

void BulletLinkController::OnCreated() { lines_ = object().FindAllBelow<engine::Line>(true); }

void BulletLinkController::Reset() {
  isSet_ = false;
  for (auto& line : lines_)
    if (line) line->SetPointCount(0);
  for (auto& end : {startPoint, targetPoint})
    if (end) end->Hide();
}

void BulletLinkController::SetTransform(Vec2 start, Vec2 target) {
  start_ = start;
  target_ = target;
  isSet_ = true;
}

void BulletLinkController::OnLateFrame() {
  // While the game's time stands still, the last picture stays, so lightning doesn't flicker in a
  // pause.
  if (!isSet_ || engine::Now().scale == 0) return;
  points_.clear();
  // Lifts the lines only; the flashes below are placed at the ends as they were given.
  const Vec2 up(0, yOffset * object().WorldScale().y);
  Draw(start_ + up, target_ + up, points_);
  for (auto& line : lines_) {
    if (!line) continue;
    line->SetPointCount(points_.size());
    for (size_t i = 0; i < points_.size(); ++i) line->SetPoint(i, points_[i]);
  }
  const auto mark = [](auto& end, bool moves, Vec2 place) {
    if (!end) return;
    if (moves) end->SetWorldPosition({place, 0});
    end->Show();
  };
  mark(startPoint, updateStartPoint, start_);
  mark(targetPoint, updateTargetPoint, target_);
}

void BulletLaserController::Draw(Vec2 start, Vec2 target, std::vector<Vec3>& points) {
  points = {{start, 0}, {target, 0}};
}

void BulletChainLightningController::Draw(Vec2 start, Vec2 target, std::vector<Vec3>& points) {
  CollectLinPos(start, target, displacement, points);
  // CollectLinPos adds just the start of each piece, so the far end is still to come.
  points.emplace_back(target, 0);
}
// Halves the way again and again; each middle swerves half as much as the one before.
void BulletChainLightningController::CollectLinPos(Vec2 start, Vec2 target, float swerve,
                                                   std::vector<Vec3>& points) {
  // The floor of 0.1 ends the recursion even if detail is zero or negative. With the defaults the
  // swerve goes 15, 7.5, 3.75, 1.875 and stops at 0.9375: four halvings, 16 pieces and, with the
  // target, 17 points.
  if (swerve < std::max(detail, 0.1f)) {
    points.emplace_back(start, 0);
    return;
  }
  auto& random = engine::Random::Shared();
  const Vec2 aside(random.Uniform() - 0.5f, random.Uniform() - 0.5f);
  const Vec2 middle = (start + target) * 0.5f + aside * swerve * unit * object().WorldScale().x;
  // The first half goes before the second, so that the points come in order from start to target.
  CollectLinPos(start, middle, swerve / 2, points);
  CollectLinPos(middle, target, swerve / 2, points);
}

FIELDS(BulletLinkController, startPoint, targetPoint, updateStartPoint, updateTargetPoint, yOffset)
FIELDS(BulletLaserController)
FIELDS(MultipleBulletLaserController)
FIELDS(BulletChainLightningController, detail, displacement)

}  // namespace VelGame
