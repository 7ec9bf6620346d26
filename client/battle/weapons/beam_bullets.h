// Bullets that don't fly: they hold on to their fire point and draw a beam, by the BulletLinkController of
// their template.
#pragma once
#include "client/battle/weapons/bullet_object_config.h"

namespace VelGame {

// What all beams do.
class BeamConfig : public BulletObjectConfig {
  ASSET(BeamConfig)
 public:
  void Init(BulletObjectController& bullet) override;
  void ResetBulletCfg(const FirePointController& firePoint) override;

 protected:
  void SwitchOffBody();
  void StayAtFirePoint();
  engine::Vec2 Place() const;  // on the screen
  void DrawTo(engine::Vec2 end);
  void EndIfStopped();  // when its dragon is dead or fires no more
  bool FliesUp() const { return direction_.y > 0; }
};

// Straight up or down to the first enemy in its way, which it hits again and again: as often as its
// schedule's fireCD says.
class BulletRayCfg : public BeamConfig {
  ASSET(BulletRayCfg)
 public:
  void Init(BulletObjectController& bullet) override;
  void ResetBulletCfg(const FirePointController& firePoint) override;
  void LateUpdate() override;

 private:
  void Shine();
  float sinceHit_ = 0;  // grows only while it meets somebody
};

// A column of light to the edge of the screen. Hurts all in it, or as many at a time as hitMaxCount says.
class BulletLightCrossCfg : public BeamConfig {
  ASSET(BulletLightCrossCfg)
 public:
  void Init(BulletObjectController& bullet) override;
  void ResetBulletCfg(const FirePointController& firePoint) override;
  void LateUpdate() override;
  void Trigger(const BulletHit& hit) override;
  void TriggerStay(const BulletHit& hit) override;
  void TriggerExit(const BulletHit& hit) override;

 private:
  struct Victim {
    engine::Ref<engine::Body> body;
    int32_t steps;  // since its last number
  };
  Victim* Find(engine::Ref<engine::Body> body);
  bool IsFull();
  std::vector<Victim> victims_;
};

// To one enemy wherever it is. Hits it once, then follows it until its time is over.
class BulletLinkCfg : public BeamConfig {
  ASSET(BulletLinkCfg)
 public:
  bool followFirePoint = true;  // else it stays where it began
  bool randomAim = false;       // any enemy, not the nearest

  void Init(BulletObjectController& bullet) override;
  void ResetBulletCfg(const FirePointController& firePoint) override;
  void StartBullet() override { AttackAndRefreshUI(); }
  void LateUpdate() override;

 private:
  void AttackAndRefreshUI();
  void FindTarget();
  void AttackOnce();

  engine::Ref<PanelDragonMapController> target_;
  bool finishAttack_ = false;
};

}  // namespace VelGame
