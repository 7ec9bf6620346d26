/*
 * Moves the bullets once a frame: straight on, in a curve, by growing on the spot, or towards an
 * enemy. ResetBulletCfg prepares each shot and runs the base's version first, because the
 * direction and speed read after it belong to the new shot. LateUpdate then does the work of a
 * frame, and a hit comes in through Trigger. Bullets are used again, so what a shot changes in its
 * own fields lasts until a reset sets it anew.
 */
#include "client/battle/weapons/moving_bullets.h"

#include "client/battle/weapons/bullet_object_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/dragon_system.h"

namespace VelGame {

using engine::Now, engine::Vec2, engine::Vec3;

void BulletMoveLineCfg::LateUpdate() {
  if (GrowOld()) return;
  Accelerate();
  Move(direction_ * speedNow_);
}

// --- a curve ---

void BulletCentrifugalCfg::ResetBulletCfg(const FirePointController& firePoint) {
  BulletObjectConfig::ResetBulletCfg(firePoint);
  runVector_ = direction_ * speedNow_;
  change_ = 0;
  changeTime_ = 0;
  // The first change starts from the push that the last shot left behind, not from 0.
  changeFrom_ = push_;
}

void BulletCentrifugalCfg::LateUpdate() {
  if (GrowOld()) return;
  ChangePush();
  // A zero vector has no direction to normalize. The push stands at a right angle to the flight,
  // to its right, so it turns the bullet and also speeds it up: a speed of 3 with a push of 4
  // becomes 5.
  if (runVector_ != Vec2(0))
    runVector_ += glm::normalize(Vec2(runVector_.y, -runVector_.x)) * (centrifugalSpeed + push_);
  Move(runVector_);
}

void BulletCentrifugalCfg::ChangePush() {
  if (change_ >= centrifugalSpeedChangeList.size()) return;
  const auto& change = centrifugalSpeedChangeList[change_];
  changeTime_ += Now().delta;
  const float part = change.time > 0 ? std::min(changeTime_ / change.time, 1.f) : 1;
  // speedChange is the value to reach, not a difference. From 1 to 3 in 2 s, the push is already
  // 2.5 after 1 s, since outQuad is fast at first.
  push_ = std::lerp(changeFrom_, change.speedChange, engine::Eased(engine::Ease::outQuad, part));
  if (part < 1) return;
  ++change_;
  changeTime_ = 0;
  changeFrom_ = push_;
}

// --- growth ---

void BulletChangeCfg::ResetBulletCfg(const FirePointController& firePoint) {
  BulletObjectConfig::ResetBulletCfg(firePoint);
  if (changeBulletObject && colliderChangeType == ColliderChangeType::ChangeScale)
    Bullet().object().SetScale(startScale);
  // Read after the scale may have been set, so growth begins at startScale or at whatever size the
  // object has.
  from_ = Bullet().object().Scale().x;
}

void BulletChangeCfg::LateUpdate() {
  liveTime_ += Now().delta;
  const float part = changeTime > 0 ? std::min(liveTime_ / changeTime, 1.f) : 1;
  Bullet().object().SetScale(std::lerp(from_, endScale, engine::Eased(engine::Ease::outQuad, part)));
  // part is capped at 1, so the exact comparison holds, and endScale is set before the bullet
  // goes.
  if (part == 1) Bullet().Recover();
}

// --- homing ---

// From -180 to 180 degrees.
static float GetRightAngle(float angle) {
  // Corrects by one full turn at most: 190 becomes -170.
  return angle < -180 ? angle + 360 : angle > 180 ? angle - 360 : angle;
}

void BulletFollowCfg::ResetBulletCfg(const FirePointController& firePoint) {
  BulletObjectConfig::ResetBulletCfg(firePoint);
  target_ = nullptr;
  stopFollow_ = false;
  // Steer changes the limit during a flight, so each shot has to start from pyAngle again.
  limit_ = pyAngle;
  delayLeft_ = followDelay;
  straightSpeed_ = speedNow_;
}

void BulletFollowCfg::LateUpdate() {
  if (GrowOld()) return;
  Accelerate();
  if (delayLeft_ <= 0) return FollowTarget();
  delayLeft_ -= Now().delta;
  if (speedHasAcc && speedNow_ < speedMax) straightSpeed_ = speedNow_;
  Move(direction_ * straightSpeed_);
}

void BulletFollowCfg::FollowTarget() {
  FindTarget();
  if (target_) Steer();
  Move(direction_ * speedNow_);
}

void BulletFollowCfg::FindTarget() {
  const auto dragon = target_ ? target_->MemData : nullptr;
  // A living target is kept even if another enemy comes closer. With followOnce, stopFollow_ bars
  // a second search, and the bullet flies on in its last direction.
  if (dragon && !dragon->GetIsDead()) return;
  target_ = nullptr;
  auto* scene = DragonSystem::Instance().dragonCtrl.Get();
  if (stopFollow_ || !scene || !Source()) return;
  const Vec3 place = Bullet().object().WorldPosition();
  target_ = scene->GetNearestDragon(place.x, place.y, Source()->charater);
  stopFollow_ = target_ && followOnce;
}

void BulletFollowCfg::Steer() {
  const Vec2 way = target_->object().WorldPosition() - Bullet().object().WorldPosition();
  // The remainder picks the shorter way round: from 170 to -170 it is 20 degrees, not -340. With a
  // limit of 6 the bullet turns to 176 in this frame.
  float turn = GetRightAngle(std::remainder(glm::degrees(std::atan2(way.y, way.x)) - Rotation(), 360.f));
  if (pyAngle == 0) {
    turn *= 0.5f;
  } else if (std::abs(turn) > limit_) {
    turn = std::copysign(limit_, turn);
    // The limit is in degrees a frame but changes by degrees a second, and only in frames where
    // the turn was cut.
    if (pyAngleSub > 0 && limit_ > pyAngleMin) limit_ -= pyAngleSub * Now().delta;
    if (pyAngleAdd > 0 && limit_ < pyAngleMax) limit_ += pyAngleAdd * Now().delta;
  }
  Turn(GetRightAngle(Rotation() + turn));
  // Rotation() counts from the x axis, so a bullet that flies straight up, at 90, leaves its
  // object unturned.
  if (!unUpdateRotation) Bullet().object().SetRotation({0, 0, Rotation() - 90});
}

void BulletFollowCfg::Trigger(const BulletHit& hit) {
  // Read before Strike, so that the choice rests on the count from before this hit.
  const int32_t before = hitsLeft_;
  Strike(hit);
  if (before > 0) target_ = nullptr;  // on to the next one
}

FIELDS(BulletMoveLineCfg)
FIELDS(BulletCentrifugalCfg::CentrifugalSpeedCfg, time, speedChange)
FIELDS(BulletCentrifugalCfg, centrifugalSpeed, centrifugalSpeedChangeList)
FIELDS(BulletChangeCfg, colliderChangeType, changeTime, changeBulletObject, startScale, endScale)
FIELDS(BulletFollowCfg, followDelay, pyAngle, pyAngleSub, pyAngleMin, pyAngleAdd, pyAngleMax, followOnce)

}  // namespace VelGame
