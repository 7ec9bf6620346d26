// How beams look.
#pragma once
#include "engine/scene/line.h"

namespace VelGame {

// Base of what is drawn between a bullet and what it aims at: on an object below the bullet, with the lines
// that it bends.
class BulletLinkController : public engine::Component {
  COMPONENT(BulletLinkController)
 public:
  engine::Ref<engine::Object> startPoint, targetPoint;  // flashes that stand at its ends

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

// Jagged, and another one in each frame.
class BulletChainLightningController : public BulletLinkController {
  COMPONENT(BulletChainLightningController)
 public:
  float detail = 8;          // pixels; smaller swerves are left out
  float displacement = 120;  // of the middle

 protected:
  void Draw(engine::Vec2 start, engine::Vec2 target, std::vector<engine::Vec3>& points) override;

 private:
  void CollectLinPos(engine::Vec2 start, engine::Vec2 target, float swerve,
                     std::vector<engine::Vec3>& points);
};

}  // namespace VelGame
