/*
 * Decides when a skill casts and how long a cast lasts. SkillCtrlAwake must store the controller
 * before anything casts; then a Permanent skill casts once from Init, while Circulation and
 * Trigger skills run the routine that IE_Update returns. Families with a cooldown build it with
 * Loop and read their waits at that moment, so a later change of skillLv reaches the waits only
 * when the routine is started anew.
 */
#include "client/battle/weapons/skill_object_config.h"

#include "client/battle/weapons/skill_controller.h"

namespace VelGame {

using enum SkillObjectConfig::ESkillTriggerType;

void SkillObjectConfig::SkillCtrlAwake(SkillController& controller) {
  skillController = controller;
  // An error here does not stop the skill: OfLevel gives 0 for a level that a list lacks.
  if (!CheckSkillLv())
    engine::Log::Error("skill configuration error in " + controller.Name() +
                       ": every list needs skillMaxLv entries, and skillLv must be one of these levels");
}

void SkillObjectConfig::Init() {
  if (skillType == Permanent) CastSkillOnce();
}

bool SkillObjectConfig::SkillNeedUpdate() const { return skillType == Circulation || skillType == Trigger; }

float SkillObjectConfig::GetSkillDuration() const {
  // With a skillTime of 3, SkillObject_Character5_1 lasts 3 seconds as Circulation but 1 second as
  // Trigger.
  return skillType == Circulation ? GetSkillDurationForCirCle() : 1;
}

void SkillObjectConfig::CastSkillOnce() const { skillController->CreateNewSkill(); }

// Every wait takes at least a frame, so no numbers can make it spin.
static engine::Routine IE_Loop(engine::Ref<SkillController> skill, float wait, std::optional<float> rest) {
  // As a free function the routine holds its own reference and numbers, not a pointer to the
  // configuration. With a wait of 5 and a rest of 3 the casts come 8 seconds apart while the
  // dragon fires, which is what GetSkillTimeForCircle of SkillObject_Character5_1 reckons with.
  for (;;) {
    while (!skill->isUpdate) co_await engine::NextFrame();
    co_await engine::Seconds(wait);
    skill->skillCfg->CastSkillOnce();
    if (rest) co_await engine::Seconds(*rest);
  }
}
engine::Routine SkillObjectConfig::Loop(float wait, std::optional<float> rest) const {
  return IE_Loop(skillController, wait, rest);
}

static engine::Routine IE_OneFrame() { co_await engine::NextFrame(); }
engine::Routine SkillObject_Belief1_1::IE_Update() const { return IE_OneFrame(); }

FIELDS(SkillObjectConfig, skillType, skillMaxLv, skillLv)
FIELDS(SkillObject_Belief1_1, skillVal)
FIELDS(ShieldSkill, skillCD, shieldVal)
FIELDS(HealingSkill, skillCD, hpVal)
FIELDS(SkillObject_Character6_1, hpVal)
FIELDS(LastingSkill, skillCD, skillDuration)
FIELDS(AddingSkill, addVal)
FIELDS(SkillObject_Character3_1, dpsAdd)
FIELDS(DamageSkill, skillCDArr, skillDPSPercent)
FIELDS(SkillObject_Character5_1, skillTime)

// Skills that differ from their family only in the values that content gives them.
#define SKILL(Name, Family) \
  struct Name : Family {    \
    ASSET(Name)             \
  };                        \
  FIELDS(Name)

SKILL(SkillObject_Character1_1, ShieldSkill)
SKILL(SkillObject_Character1_2, ShieldSkill)
SKILL(SkillObject_Character1_3, ShieldSkill)
SKILL(SkillObject_Character1_4, ShieldSkill)
SKILL(SkillObject_Character1_5, ShieldSkill)
SKILL(SkillObject_Character2_2, AddingSkill)
SKILL(SkillObject_Character2_3, AddingSkill)
SKILL(SkillObject_Character4_1, LastingSkill)
SKILL(SkillObject_Character4_2, LastingSkill)
SKILL(SkillObject_Character4_3, LastingSkill)
SKILL(SkillObject_Character5_2, DamageSkill)
SKILL(SkillObject_Character5_3, DamageSkill)
SKILL(SkillObject_Character6_2, HealingSkill)
SKILL(SkillObject_Character6_3, HealingSkill)
SKILL(SkillObject_Character6_4, HealingSkill)

}  // namespace VelGame
