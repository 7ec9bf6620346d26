// How beams look.
#pragma once
#include "engine/scene/line.h"

namespace VelGame {

// Base of what is drawn between a bullet and what it aims at: on an object below the bullet, with the lines
// that it bends.
class BulletLinkController : public engine::Component {
  COMPONENT(BulletLinkController)
 public:
  engine::Ref<engine::Object> startPoint, targetPoint;     // flashes that stand at its ends,
  bool updateStartPoint = true, updateTargetPoint = true;  // or else where their content has them
  float yOffset = 0;                                       // design pixels by which the line is drawn higher

  void Reset();  // nothing to be seen until the next SetTransform
  void SetTransform(engine::Vec2 start, engine::Vec2 target);  // pixels

 protected:
  void OnCreated() override;
  void OnLateFrame() override;
  virtual void Draw(engine::Vec2 start, engine::Vec2 target, std::vector<engine::Vec3>& points) = 0;

 private:
  std::vector<engine::Ref<engine::Line>> lines_;
  std::vector<engine::Vec3> points_;
  engine::Vec2 start_{0}, target_{0};
  bool isSet_ = false;
};

// Straight.
class BulletLaserController : public BulletLinkController {
  COMPONENT(BulletLaserController)
 protected:
  void Draw(engine::Vec2 start, engine::Vec2 target, std::vector<engine::Vec3>& points) override;
};

// The same, for a template with several lines side by side.
class MultipleBulletLaserController : public BulletLaserController {
  COMPONENT(MultipleBulletLaserController)
};

// Jagged, and another one in each frame.
class BulletChainLightningController : public BulletLinkController {
  COMPONENT(BulletChainLightningController)
 public:
  static constexpr float unit = 8;  // design pixels; what the two below count in
  float detail = 1;                 // smaller swerves are left out
  float displacement = 15;          // of the middle

 protected:
  void Draw(engine::Vec2 start, engine::Vec2 target, std::vector<engine::Vec3>& points) override;

 private:
  void CollectLinPos(engine::Vec2 start, engine::Vec2 target, float swerve,
                     std::vector<engine::Vec3>& points);
};

}  // namespace VelGame
