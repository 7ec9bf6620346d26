// Bullets that don't fly: they hold on to their fire point and draw a beam, by the BulletLinkController of
// their template.
#pragma once
#include <unordered_map>

#include "client/battle/bullet_object_config.h"

namespace VelGame {

// Straight up or down to the first enemy in its way, which it hits again and again.
class BulletRayCfg : public BulletObjectConfig {
  ASSET(BulletRayCfg)
 public:
  void Init(BulletObjectController& bullet) override;
  void ResetBulletCfg(const DynamicBulletConfig& shot) override;
  void LateUpdate() override;

 private:
  float fireCD_ = 0, sinceHit_ = 0;
};

// A column of light to the edge of the screen. Hurts all in it, or as many as hitMaxCount says.
class BulletLightCrossCfg : public BulletObjectConfig {
  ASSET(BulletLightCrossCfg)
 public:
  void Init(BulletObjectController& bullet) override;
  void ResetBulletCfg(const DynamicBulletConfig& shot) override;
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
class BulletLinkCfg : public BulletObjectConfig {
  ASSET(BulletLinkCfg)
 public:
  bool followFirePoint = true;
  bool randomAim = false;  // any enemy, not the nearest

  void Init(BulletObjectController& bullet) override;
  void ResetBulletCfg(const DynamicBulletConfig& shot) override;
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
