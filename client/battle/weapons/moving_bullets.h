// Bullets that fly.
#pragma once
#include "client/battle/weapons/bullet_object_config.h"

namespace VelGame {

// Straight ahead.
class BulletMoveLineCfg : public BulletObjectConfig {
  ASSET(BulletMoveLineCfg)
 public:
  void LateUpdate() override;
  void Trigger(const BulletHit& hit) override { Strike(hit); }
  void TriggerStay(const BulletHit& hit) override { Hurt(hit.target); }
};

// In a curve to the right that grows faster and faster.
class BulletCentrifugalCfg : public BulletObjectConfig {
  ASSET(BulletCentrifugalCfg)
 public:
  // In so many seconds the sideways push grows or falls to that value.
  class CentrifugalSpeedCfg : public engine::Asset {
    ASSET(CentrifugalSpeedCfg)
   public:
    float time = 0, speedChange = 0;
  };
  float centrifugalSpeed = 0;                                   // sideways push of each frame
  std::vector<CentrifugalSpeedCfg> centrifugalSpeedChangeList;  // added to it, one after another

  void ResetBulletCfg(const FirePointController& firePoint) override;
  void LateUpdate() override;
  void Trigger(const BulletHit& hit) override { Strike(hit); }

 private:
  void ChangePush();
  engine::Vec2 runVector_{0};
  size_t change_ = 0;                                 // the one under way
  float changeTime_ = 0, changeFrom_ = 0, push_ = 0;  // push_ stays from shot to shot
};

// Stays where it is born and grows: a blast, a puddle.
class BulletChangeCfg : public BulletObjectConfig {
  ASSET(BulletChangeCfg)
 public:
  enum class ColliderChangeType : int {
    ChangeScale,
    ChangeCircle,
    ChangeBox
  };  // only the first begins small

  ColliderChangeType colliderChangeType = ColliderChangeType::ChangeScale;
  float changeTime = 0.5f;         // its whole life
  bool changeBulletObject = true;  // begins at startScale; else as it was
  float startScale = 0, endScale = 0;

  void ResetBulletCfg(const FirePointController& firePoint) override;
  void LateUpdate() override;
  void Trigger(const BulletHit& hit) override { Strike(hit); }

 private:
  float from_ = 0;
};

// Turns towards the nearest enemy.
class BulletFollowCfg : public BulletObjectConfig {
  ASSET(BulletFollowCfg)
 public:
  float followDelay = 0;  // flies straight at first
  float pyAngle = 6;      // degrees that it can turn in a frame; 0: half of what is missing
  // While it turns as hard as it can, that limit changes by so many degrees a second.
  float pyAngleSub = 3, pyAngleMin = 0.5f;
  float pyAngleAdd = 0, pyAngleMax = 0;
  bool followOnce = false;  // seeks no second one

  void ResetBulletCfg(const FirePointController& firePoint) override;
  void LateUpdate() override;
  void Trigger(const BulletHit& hit) override;

 private:
  void FollowTarget();
  void FindTarget();
  void Steer();

  engine::Ref<PanelDragonMapController> target_;
  float delayLeft_ = 0, limit_ = 0;
  float straightSpeed_ = 0;  // during the delay: it may grow, but brakes only take hold afterwards
  bool stopFollow_ = false;
};

}  // namespace VelGame
