/*
 * Gives every flight behaviour its shared start, motion, ageing and damage. ResetBulletCfg settles
 * direction, speed, age and hits left before a shot; the frame and contact hooks of the base do
 * nothing, so a derived behaviour has to call Accelerate, Move, GrowOld and Strike from its own.
 * GrowOld and Strike both end a shot through the controller's Recover, which hands the bullet back
 * to its fire point.
 */
#include "client/battle/weapons/bullet_object_config.h"

#include "client/battle/weapons/bullet_object_controller.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "engine/system/random.h"

namespace VelGame {

using engine::Vec2;

void BulletObjectConfig::Init(BulletObjectController& bullet) { bullet_ = bullet; }
BulletObjectController& BulletObjectConfig::Bullet() const { return *bullet_; }
FirePointController& BulletObjectConfig::FirePoint() const { return *Bullet().FirePoint(); }
engine::Ref<MemDragonMap> BulletObjectConfig::Source() const { return FirePoint().MemDragon(); }

int BulletObjectConfig::EnemyLayer(const MemDragonMap& dragon) {
  static const int player = engine::Layers::Index("PlayerDragonRigidBody"),
                   enemy = engine::Layers::Index("NPCDragonRigidBody");
  return dragon.charater == EBattleUnitCharacter::NPC ? player : enemy;
}

void BulletObjectConfig::SetaimConvergeTarget(engine::Ref<engine::Object> target) {
  // Kept on the dragon, because each bullet has its own copy of this config and a field here would
  // stay unseen by the others.
  if (aimConverge && Source()) Source()->AimConvergeTarget = target;
}
engine::Ref<engine::Object> BulletObjectConfig::GetAimConvergeTraget() const {
  return aimConverge && Source() ? Source()->AimConvergeTarget : nullptr;
}

// --- a new shot ---

void BulletObjectConfig::ResetBulletCfg(const FirePointController& firePoint) {
  // The 90 makes a sum of zeros fly straight up. A startRotation of 10 and a fireAngle of 20 give
  // 120, up and to the left.
  float rotation = startRotation + firePoint.fireAngle + 90 + dyBulletCfg_.rotation;
  if (const auto* carried = dynamic_cast<const BulletFirePointController*>(&firePoint))
    if (carried->followBulletRotation && carried->SourceBullet())
      rotation += carried->SourceBullet()->Config().Rotation() - 90;
  // Aiming replaces the sum above instead of adding to it; with no scene or no enemy the sum
  // stands.
  if (aimShoot && Source())
    if (auto* scene = DragonSystem::Instance().dragonCtrl.Get()) {
      const Vec2 from = firePoint.object().WorldPosition();
      if (const auto enemy = scene->GetNearestDragon(from.x, from.y, Source()->charater)) {
        const Vec2 way = Vec2(enemy->object().WorldPosition()) - from;
        rotation = glm::degrees(std::atan2(way.y, way.x));
      }
    }
  Turn(rotation);
  // The same bullet serves many shots, so what the last one used up is set back; otherwise it
  // would start too old or with no hits left.
  liveTime_ = 0;
  hitsLeft_ = hitMaxCount;
  speedNow_ = speed;
  if (speedRandomChange > 0)
    speedNow_ += engine::Random::Shared().Float(-speedRandomChange, speedRandomChange);
}

void BulletObjectConfig::Turn(float rotation) {
  rotation_ = rotation;
  direction_ = {std::cos(glm::radians(rotation)), std::sin(glm::radians(rotation))};
}

// --- flight ---

bool BulletObjectConfig::GrowOld() {
  liveTime_ += engine::Now().delta;
  if (liveTime_ < liveMaxTime) return false;
  Bullet().Recover();
  return true;
}

void BulletObjectConfig::Accelerate() {  // the step that crosses a limit passes it
  // At 95 with a speedMax of 100, an accSpeed of 600 and a frame of 1/60 s, the speed becomes 105
  // and stays there.
  if (speedHasAcc && speedNow_ < speedMax) speedNow_ += accSpeed * engine::Now().delta;
  if (speedHasDacc && speedNow_ > speedMin) speedNow_ -= daccSpeed * engine::Now().delta;
}

void BulletObjectConfig::Move(Vec2 velocity) {
  engine::Object& object = Bullet().object();
  object.SetPosition(object.Position() + engine::Vec3(velocity * engine::Now().delta, 0));
}

// --- hits ---

std::optional<AttackInfo> BulletObjectConfig::Hurt(engine::Ref<MemDragonMap> target) {
  return DataSystem::Instance().NormalDamage(Source(), target, FirePoint(), isDotDamage);
}

void BulletObjectConfig::Show(const AttackInfo& attack, engine::Ref<MemDragonMap> target,
                              std::optional<Vec2> point) {
  if (Source()) BulletSystem::Instance().AddHitEfffect(point, hitEffect, *Source(), target, attack);
}

void BulletObjectConfig::Strike(const BulletHit& hit) {
  if (unDestructible && hitsLeft_ == 0) return;
  const auto attack = Hurt(hit.target);
  // Without a damage result the hit shows nothing and uses up no count.
  if (!attack) return;
  Show(*attack, hit.target, hit.point);
  // A hitMaxCount of 3 runs 3, 2, 1, 0 and a destructible bullet ends at the third hit. -1 is
  // never counted down, yet is below 1, so such a bullet ends at its first.
  if (hitsLeft_ > 0) --hitsLeft_;
  if (!unDestructible && hitsLeft_ < 1) Bullet().Recover();
}

FIELDS(BulletObjectConfig, speed, speedRandomChange, startRotation, aimShoot, unUpdateRotation, liveMaxTime,
       isDotDamage, unDestructible, hitMaxCount, aimConverge, speedHasAcc, accSpeed, speedMax, speedHasDacc,
       daccSpeed, speedMin, hitEffect)

}  // namespace VelGame
