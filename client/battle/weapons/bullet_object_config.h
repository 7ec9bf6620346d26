// How bullets behave. Each kind of flight is a data asset in content/data/bullet; every bullet works on a
// copy of its own.
#pragma once
#include "client/data/dragon_formula.h"
#include "engine/contacts/body.h"

namespace VelGame {

class BulletObjectController;
class FirePointController;
class PanelDragonMapController;

// What a schedule says about one shot.
struct DynamicBulletConfig {
  float rotation = 0;        // degrees added to the direction
  engine::Vec2 position{0};  // where it starts, seen from the fire point; y is ahead
};

// What a bullet has met: a dragon of the other side, and where.
struct BulletHit {
  engine::Ref<engine::Body> body;
  engine::Ref<MemDragonMap> target;
  engine::Vec2 point{0};
};

// Base of all behaviours: direction, speed, life and hits of one shot. Places and speeds are design pixels on
// the bullet layer, directions are degrees: 90 flies up the screen, more turns to the left.
class BulletObjectConfig : public engine::Asset {
  ASSET(BulletObjectConfig)
 public:
  float speed = 0;
  float speedRandomChange = -1;   // above 0: each shot is up to so much faster or slower
  float startRotation = 0;        // added to the direction of every shot
  bool aimShoot = false;          // each shot aims at the nearest enemy
  bool unUpdateRotation = false;  // the picture stays upright
  float liveMaxTime = 2;
  bool isDotDamage = false;     // hurts for as long as it touches
  bool unDestructible = false;  // flies on after its hits
  int32_t hitMaxCount = -1;     // hits of one shot; -1: ends at the first one, or never if it can't end
  bool aimConverge = false;     // all such beams of a dragon share one target
  bool speedHasAcc = false;
  float accSpeed = 0, speedMax = 0;
  bool speedHasDacc = false;
  float daccSpeed = 0, speedMin = 0;
  engine::Ref<engine::Object> hitEffect;  // template

  virtual void Init(BulletObjectController& bullet);  // once, for its bullet
  virtual void ResetDynamicBulletConfig(const DynamicBulletConfig& cfg) { dyBulletCfg_ = cfg; }
  virtual void ResetBulletCfg(const FirePointController& firePoint);  // direction and speed of a new shot
  virtual void StartBullet() {}                                       // it is in its place and visible
  virtual void LateUpdate() {}
  virtual void Trigger(const BulletHit&) {}      // it begins to touch
  virtual void TriggerStay(const BulletHit&) {}  // each step; only with isDotDamage, like the next
  virtual void TriggerExit(const BulletHit&) {}

  // The overlay that all converging beams of its dragon point at. Without aimConverge there is none.
  virtual void SetaimConvergeTarget(engine::Ref<engine::Object> target);
  engine::Ref<engine::Object> GetAimConvergeTraget() const;

  float Rotation() const { return rotation_; }

  static constexpr float sight = 3000;                // how far rays reach, in pixels
  static int EnemyLayer(const MemDragonMap& dragon);  // of the bodies that it fights

 protected:
  BulletObjectController& Bullet() const;
  FirePointController& FirePoint() const;
  engine::Ref<MemDragonMap> Source() const;
  void Turn(float rotation);
  void Accelerate();
  void Move(engine::Vec2 velocity);
  bool GrowOld();                     // true when its life is over: it has gone back to its fire point
  void Strike(const BulletHit& hit);  // damage, effect, and perhaps its end
  std::optional<AttackInfo> Hurt(engine::Ref<MemDragonMap> target);
  void Show(const AttackInfo& attack, engine::Ref<MemDragonMap> target, std::optional<engine::Vec2> point);

  float speedNow_ = 0, rotation_ = 90, liveTime_ = 0;
  int32_t hitsLeft_ = -1;
  engine::Vec2 direction_{0, 1};

 private:
  engine::Ref<BulletObjectController> bullet_;
  DynamicBulletConfig dyBulletCfg_;
};

}  // namespace VelGame
