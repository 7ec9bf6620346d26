// When a skill casts, and how strong it is on each level.
#pragma once
#include "engine/objects/routine.h"

namespace VelGame {

class SkillController;

// The values of a skill. Each SkillController has a copy of its own. What a cast does is not decided here,
// but by the controller's cast template.
class SkillObjectConfig : public engine::Asset {
  ASSET(SkillObjectConfig)
 public:
  enum class ESkillTriggerType : int {
    Null,         // never casts
    Circulation,  // again and again while the dragon fires
    Trigger,      // the same, but each cast takes one second
    Permanent     // once, when the dragon is set up
  };

  ESkillTriggerType skillType = ESkillTriggerType::Null;
  int32_t skillMaxLv = 1;  // every list has so many entries
  int32_t skillLv = 1;     // from 1
  engine::Ref<SkillController> skillController;

  void SkillCtrlAwake(SkillController& controller);
  void Init();
  bool SkillNeedUpdate() const;
  float GetSkillDuration() const;  // of one cast

  virtual engine::Routine IE_Update() const = 0;
  virtual void CastSkillOnce() const;
  virtual bool CheckSkillLv() const = 0;
  virtual float GetSkillDurationForCirCle() const { return 1; }
  virtual float GetSkillTimeForCircle() const { return 1; }  // from one cast to the next
  virtual float GetSkillDPSPercent() const { return 0; }
  virtual std::vector<float> GetSkillParameters() const { return {}; }

 protected:
  // While the dragon fires: waits, casts, rests if there is a rest. A wait that has begun ends in a cast.
  engine::Routine Loop(float wait, std::optional<float> rest = {}) const;

  bool HaveAllLevels(const auto&... lists) const {
    return skillLv >= 1 && skillLv <= skillMaxLv && ((std::ssize(lists) == skillMaxLv) && ...);
  }
  // 0 for a level that the list lacks.
  float OfLevel(const auto& list) const {
    return skillLv >= 1 && skillLv <= std::ssize(list) ? float(list[size_t(skillLv - 1)]) : 0;
  }
};

// --- the families ---
// All lists are by level. Shields, healing and additions are checked, but have no effect.

struct SkillObject_Belief1_1 : SkillObjectConfig {
  ASSET(SkillObject_Belief1_1)
  std::vector<float> skillVal;

  engine::Routine IE_Update() const override;  // never casts: this one is for Permanent skills
  bool CheckSkillLv() const override { return HaveAllLevels(skillVal); }
  std::vector<float> GetSkillParameters() const override { return {OfLevel(skillVal)}; }
};

struct ShieldSkill : SkillObjectConfig {
  ASSET(ShieldSkill)
  std::vector<float> skillCD, shieldVal;

  engine::Routine IE_Update() const override { return Loop(OfLevel(skillCD)); }
  bool CheckSkillLv() const override { return HaveAllLevels(skillCD, shieldVal); }
};

struct HealingSkill : SkillObjectConfig {
  ASSET(HealingSkill)
  std::vector<float> skillCD, hpVal;

  engine::Routine IE_Update() const override { return Loop(OfLevel(skillCD)); }
  bool CheckSkillLv() const override { return HaveAllLevels(skillCD, hpVal); }
};

struct SkillObject_Character6_1 : ShieldSkill {
  ASSET(SkillObject_Character6_1)
  std::vector<float> hpVal;

  bool CheckSkillLv() const override { return HaveAllLevels(skillCD, shieldVal, hpVal); }
};

struct LastingSkill : SkillObjectConfig {
  ASSET(LastingSkill)
  std::vector<float> skillCD, skillDuration;

  engine::Routine IE_Update() const override { return Loop(OfLevel(skillCD), OfLevel(skillDuration)); }
  bool CheckSkillLv() const override { return HaveAllLevels(skillCD, skillDuration); }
};

struct AddingSkill : LastingSkill {
  ASSET(AddingSkill)
  std::vector<float> addVal;

  bool CheckSkillLv() const override { return HaveAllLevels(skillCD, skillDuration, addVal); }
};

struct SkillObject_Character3_1 : LastingSkill {
  ASSET(SkillObject_Character3_1)
  std::vector<float> dpsAdd;

  bool CheckSkillLv() const override { return HaveAllLevels(skillCD, skillDuration, dpsAdd); }
};

struct DamageSkill : SkillObjectConfig {
  ASSET(DamageSkill)
  std::vector<int32_t> skillCDArr;
  std::vector<float> skillDPSPercent;

  engine::Routine IE_Update() const override { return Loop(OfLevel(skillCDArr)); }
  bool CheckSkillLv() const override { return HaveAllLevels(skillCDArr, skillDPSPercent); }
  float GetSkillTimeForCircle() const override { return OfLevel(skillCDArr); }
  float GetSkillDPSPercent() const override { return OfLevel(skillDPSPercent); }
};

struct SkillObject_Character5_1 : DamageSkill {
  ASSET(SkillObject_Character5_1)
  std::vector<int32_t> skillTime;

  engine::Routine IE_Update() const override { return Loop(OfLevel(skillCDArr), OfLevel(skillTime)); }
  bool CheckSkillLv() const override { return HaveAllLevels(skillCDArr, skillTime, skillDPSPercent); }
  float GetSkillDurationForCirCle() const override { return OfLevel(skillTime); }
  float GetSkillTimeForCircle() const override { return OfLevel(skillTime) + OfLevel(skillCDArr); }
};

}  // namespace VelGame
