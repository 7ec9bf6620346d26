/*
 * Carries out a cast once its SkillCastController has set it up. Init must store that controller
 * first, because Skill() reaches the skill's configuration and the caster through it. One kind of
 * cast deals its damage in ticks from LateUpdate and then removes itself; the other hands out its
 * buff inside Init and is over at once.
 */
#include "client/battle/weapons/skill_cast_config.h"

#include "client/battle/weapons/bullet_system.h"
#include "client/battle/weapons/skill_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/data_system.h"
#include "engine/scene/display.h"

namespace VelGame {

SkillController& SkillCastConfig::Skill() const { return *skillCastController->skillController; }

void SkillCastConfig::Init(SkillCastController& cast) {
  skillCastController = cast;
  if (hasEffect) CreateParticleSkillEffect();
}

void SkillCastConfig::CreateParticleSkillEffect() {
  skillParticleObj = skillCastController->CreateParticleEffect(particleEffect);
  LastUpdateParticle();
}

void SkillCastConfig::LastUpdateParticle() const {
  // Half the screen size is floored to whole pixels: a width of 1125 gives 562, not 562.5.
  if (skillParticleObj) skillParticleObj->SetWorldPosition({glm::floor(engine::Display::size / 2.f), 0});
}

float SkillCastConfig::GetDPSPercent() const { return Skill().skillCfg->GetSkillDPSPercent(); }
std::vector<float> SkillCastConfig::GetSkillParameters() const {
  return Skill().skillCfg->GetSkillParameters();
}
void SkillCastConfig::RemoveSkill() const { skillCastController->RemoveCastSkill(); }

// --- damage ---

void SkillCast_Character1_1::Init(SkillCastController& cast) {
  SkillCastConfig::Init(cast);
  duration_ = Skill().skillCfg->GetSkillDuration();
  if (damageSplitCount < 1)
    engine::Log::Error(cast.Name() + " hurts nobody: damageSplitCount must be 1 or more");
}

void SkillCast_Character1_1::LateUpdate() {
  if (damageSplitCount < 1) return RemoveSkill();
  // A late frame gives at most one tick, and the time left over stays in tickTime_, so a long
  // frame delays ticks but loses none. A duration of 1 with 4 splits gives an interval of 0.25
  // seconds.
  const float interval = duration_ / float(damageSplitCount);
  tickTime_ += engine::Now().delta;
  if (tickTime_ < interval) return;
  ++currCastCount_;
  tickTime_ -= interval;
  DamageOnce();
  if (currCastCount_ == damageSplitCount) RemoveSkill();
}

float SkillCast_Character1_1::GetDPSPercent() const {
  constexpr float enemies = 6;  // that the damage is reckoned to be shared among
  // With a GetSkillDPSPercent of 1.2 and 4 splits this gives 1.2 / 4 / 6 = 0.05. AttacOneEnemy
  // multiplies it by the time between casts, so 10 seconds make it 0.5 for one enemy and tick.
  // Fewer than 1 split gives 0 instead of a division by zero.
  return damageSplitCount < 1 ? 0 : SkillCastConfig::GetDPSPercent() / float(damageSplitCount) / enemies;
}

void SkillCast_Character1_1::DamageOnce() const {
  const auto& skill = Skill();
  for (const auto& enemy : skill.Panel->DragonController->GetAllEnemyDragon(skill.MemDragon->charater))
    AttacOneEnemy(*enemy);
}

void SkillCast_Character1_1::AttacOneEnemy(const PanelDragonMapController& enemy) const {
  const auto caster = Skill().MemDragon;
  const float percent = GetDPSPercent() * Skill().skillCfg->GetSkillTimeForCircle();
  if (const auto attack = DataSystem::Instance().SkillDamage(caster, enemy.MemData, percent))
    BulletSystem::Instance().AddHitEfffect({}, nullptr, *caster, enemy.MemData, *attack);
}

// --- the halo ---

void SkillCast_Belief1_1::Init(SkillCastController& cast) {
  SkillCastConfig::Init(cast);
  AddBuff();
  // This runs before currSkillFreeObj refers to this cast, so FreeSkill destroys the previous one,
  // if there is one, and this one is only hidden.
  RemoveSkill();
}

void SkillCast_Belief1_1::AddBuff() const {
  const auto* side = Skill().Panel->DragonController->GetAllCampDragonMap(Skill().MemDragon->charater);
  const auto parameters = GetSkillParameters();
  if (!side || parameters.empty()) return;
  const std::string& name = assetName.empty() ? skillCastController->Name() : assetName;
  for (const auto& dragon : *side)
    if (dragon && dragon->buffManager)
      dragon->buffManager->CreateNewBuffItem(dragon->stData->id(), MemBuffManager::EBuffType::DPS,
                                             MemBuffManager::EBuffMixType::Halo, name, parameters[0]);
}

FIELDS(SkillCastConfig, hasEffect, particleEffect)
FIELDS(SkillCast_Character1_1, damageSplitCount)
FIELDS(SkillCast_Belief1_1)

}  // namespace VelGame
