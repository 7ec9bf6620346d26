// What a cast does.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

class PanelDragonMapController;
class SkillCastController;
class SkillController;

// Each cast has a copy of its own, which also holds how far the cast has come. By itself it only shows its
// effect in the middle of the screen.
class SkillCastConfig : public engine::Asset {
  ASSET(SkillCastConfig)
 public:
  bool hasEffect = false;
  engine::Ref<engine::Object> particleEffect;    // template
  engine::Ref<engine::Object> skillParticleObj;  // made from it
  engine::Ref<SkillCastController> skillCastController;

  virtual void Init(SkillCastController& cast);
  virtual void LateUpdate() {}
  virtual float GetDPSPercent() const;
  virtual std::vector<float> GetSkillParameters() const;

  void CreateParticleSkillEffect();
  void LastUpdateParticle() const;  // puts it in its place
  void RemoveSkill() const;

 protected:
  SkillController& Skill() const;
};

// Hurts every enemy, in a few ticks.
class SkillCast_Character1_1 : public SkillCastConfig {
  ASSET(SkillCast_Character1_1)
 public:
  int32_t damageSplitCount = 4;

  void Init(SkillCastController& cast) override;
  void LateUpdate() override;
  float GetDPSPercent() const override;  // of one tick

  void DamageOnce() const;
  void AttacOneEnemy(const PanelDragonMapController& enemy) const;

 private:
  float duration_ = 0, tickTime_ = 0;
  int32_t currCastCount_ = 0;
};

// A halo of more damage, for those who are on the caster's side at that moment.
class SkillCast_Belief1_1 : public SkillCastConfig {
  ASSET(SkillCast_Belief1_1)
 public:
  void Init(SkillCastController& cast) override;
  void AddBuff() const;
};

}  // namespace VelGame
