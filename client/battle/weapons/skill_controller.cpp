/*
 * Runs a skill and the casts it makes. CreateNewSkill clones the template below the dragon's
 * overlay and sets the copy up; the cast is then driven on late frames until it removes itself.
 * OnCreated must come before Init, since it gives the configuration the controller that a
 * Permanent skill casts with.
 */
#include "client/battle/weapons/skill_controller.h"

#include "client/battle/weapons/bullet_system.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/game_cfg.h"

namespace VelGame {

// --- a skill ---

void SkillController::OnCreated() {
  if (!skillCfg) return engine::Log::Error(object().Path() + " has no skillCfg and never casts");
  skillCfg.Mine().SkillCtrlAwake(*this);
}

void SkillController::OnEnabled() {
  if (skillCfg && skillCfg->SkillNeedUpdate()) Start(skillCfg->IE_Update());
}

void SkillController::Init(engine::Ref<MemDragonMap> memData, engine::Ref<PanelDragonMapController> ctrl) {
  MemDragon = memData;
  Panel = ctrl;
  // MemDragon and Panel must be set by now: a Permanent skill casts here, and CreateNewSkill gives
  // nothing without MemDragon.
  if (skillCfg) skillCfg.Mine().Init();
}

engine::Ref<SkillCastController> SkillController::CreateNewSkill() {
  if (!MemDragon) return nullptr;
  if (!skillCastObject || !skillCastObject->skillCastCfg) {
    engine::Log::Error(object().Path() + " casts nothing: it needs a skillCastObject with a skillCastCfg");
    // Disabling stops the routine through OnDisabled, so the error does not come back on each
    // round.
    SetEnabled(false);
    return nullptr;
  }
  const auto cast = engine::Clone(skillCastObject, Panel->object());
  cast->InitSkill(*this);
  // An older cast that still runs is only let go of here, not destroyed. In RemoveCastSkill it
  // finds that it is no longer the latest and destroys just itself.
  return currSkillFreeObj = cast;
}

void SkillController::FreeSkill() {
  if (const auto cast = std::exchange(currSkillFreeObj, nullptr)) engine::Destroy(cast->object());
}

// --- a cast ---

void SkillCastController::InitSkill(SkillController& skill) {
  skillController = skill;
  const bool isEnemy = skill.MemDragon->charater == EBattleUnitCharacter::NPC;
  object().tag = isEnemy ? GameTag::BulletNPC : GameTag::BulletPlayer;
  skillCastCfg.Mine().Init(*this);
  isSetUp_ = true;
}

void SkillCastController::OnLateFrame() {
  if (skillController && skillController->MemDragon) skillCastCfg.Mine().LateUpdate();
}

void SkillCastController::RemoveCastSkill() {
  object().Hide();
  if (isSetUp_ && skillController->currSkillFreeObj != this)
    engine::Destroy(object());  // a newer one is under way, and must go on
  else
    skillController->FreeSkill();
}

engine::Ref<engine::Object> SkillCastController::CreateParticleEffect(
    engine::Ref<engine::Object> effect) const {
  const auto layer = BulletSystem::Instance().bullet;
  if (!layer || !effect) return nullptr;
  return engine::Clone(*effect, layer->GetBulletRoot(*skillController->MemDragon));
}

void SkillCastController::OnDestroyed() {
  // The effect hangs below the bullets, not below the cast, so without this it would outlive the
  // cast.
  if (skillCastCfg) engine::Destroy(skillCastCfg->skillParticleObj);
}

FIELDS(SkillController, skillCastObject, skillCfg)
FIELDS(SkillCastController, skillCastCfg)

}  // namespace VelGame
