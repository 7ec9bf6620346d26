// The muzzles of a dragon.
#pragma once
#include "client/battle/weapons/fire_schedule.h"
#include "engine/objects/tween.h"
#include "engine/sound/sound.h"

namespace VelGame {

// Shoots by its schedule while it is told to. Owns its copy of the schedule and its bullets, which it uses
// again and again; they fly on the bullet layer and die with it.
//
// A dragon's overlay has them below it: AddWeapon puts them there. The overlay calls Init on each, switches
// them with SetFireState and turns them with SetFireAngle.
class FirePointController : public engine::Component {
  COMPONENT(FirePointController)
 public:
  engine::Ref<engine::Object> bulletObject;          // template of its bullets
  engine::Ref<engine::Object> bulletEffectParticle;  // template; in place of the behaviour's hit effect
  engine::Ref<engine::Object> bulletParticle;  // template that each of its bullets carries: a glow, a trail
  engine::NameOf<engine::SoundKind> fireAudio;
  int32_t bindFirePointId = -1;                // which of the overlay's bulletFirePointList its bullets carry
  engine::Data<BulletObjectConfig> bulletCfg;  // none: that of the bullet's template
  engine::Data<BaseFireSchedule> fireSchedule;
  // Factors of the damage: for weapons of several fire points, and for bullets that shoot themselves.
  float dpsPercent = 1, dpsPercentFix = 0;
  float bulletSplitDpsPercent = 1;  // what its own bullets keep; the fire points that they carry get the rest
  float firePointAngle = 0;         // degrees to the left of where the dragon looks
  float fireAngle =
      0;  // 0 shoots up the screen. The overlay sets it; one that a bullet carries keeps that of its content

  // Hangs a dragon's weapon below its overlay. The template battle/weapons has them all, by file_name of
  // dragon_map and by level of the weapon skill; the highest one that the level allows counts.
  static void AddWeapon(const MemDragonMap& dragon, int32_t skillLevel, engine::Object& overlay);

  void Init(engine::Ref<MemDragonMap> memData, engine::Ref<PanelDragonMapController> ctrl);
  // A reset holds back the first shot again, and lets a ray start anew.
  void SetFireState(bool isFire, bool resetFirePoint);
  void ResetFireSchedule();
  void SetFireAngle(float dragonAngle) { fireAngle = firePointAngle + swing + dragonAngle; }

  // How its bullets behave; none for lack of content.
  const BulletObjectConfig* BulletConfig() const;
  bool IsFire() const { return isFire_; }
  engine::Ref<MemDragonMap> MemDragon() const { return memDragon_; }
  engine::Ref<PanelDragonMapController> Panel() const { return panel_; }

  engine::Ref<BulletObjectController> GetFreeBullet();  // none, with an error in the log, for lack of content
  engine::Ref<BulletObjectController> CreateNewBullet();  // one more among the free ones
  void FreeBullet(BulletObjectController& bullet);
  engine::Ref<BulletFirePointController> GetOneBulletFirePointController(int32_t id) const;

  void PlaySoundEffect() const;
  void StopSoundEffect() const;

  float swing = 0;  // added to the angle; see FirePointRotationController

 protected:
  void OnCreated() override;
  void OnEnabled() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  engine::Ref<MemDragonMap> memDragon_;
  engine::Ref<PanelDragonMapController> panel_;
  bool isFire_ = false;
  std::vector<engine::Ref<BulletObjectController>> allBulletList_;
  std::vector<engine::Ref<BulletObjectController>> freeBullets_;  // the one that waits longest first
};

// A fire point that flies along with a bullet. The overlay holds the template in its bulletFirePointList;
// each bullet of a fire point that names it has a copy.
class BulletFirePointController : public FirePointController {
  COMPONENT(BulletFirePointController)
 public:
  enum class StartType : int {
    StartAtOnce,   // shoots for as long as the bullet flies
    StartInTheEnd  // once, when it ends
  };
  StartType startType = StartType::StartAtOnce;
  bool followBulletRotation = false;  // shoots as the bullet flies, not as the dragon looks

  void Init(engine::Ref<MemDragonMap> memData, BulletObjectController& bullet);

  engine::Ref<BulletObjectController> SourceBullet() const { return source_; }
  engine::Ref<FirePointController> ParentFirePoint() const { return parent_; }
  float DpsFix() const { return dpsFix_; }  // its part of the parent's damage

 protected:
  void OnFrame() override;

 private:
  engine::Ref<BulletObjectController> source_;
  engine::Ref<FirePointController> parent_;
  float dpsFix_ = 1;
};

// Lets the fire point beside it swing to and fro.
class FirePointRotationController : public engine::Component {
  COMPONENT(FirePointRotationController)
 public:
  int32_t swingAngle = 30;
  float swingTime = 0.5f;  // of each quarter
  int32_t loopCount = -1;  // -1: for ever
  bool reverse = false;    // begins to the right

  void startAnim();
  void stopAnim();  // the angle stays as it is

 protected:
  void OnEnabled() override { startAnim(); }
  void OnDisabled() override { stopAnim(); }

 private:
  engine::Sequence sequence_;
};

}  // namespace VelGame
