/*
 * Takes one bullet through its repeated shots: InitBullet binds it to a fire point and must come
 * first, StarUp places and shows it, Recover hides it and hands it back. Late frames and contacts
 * reach the behaviour only while isFlying_ is set. A fire point carried by the bullet is switched
 * on and off along with it.
 */
#include "client/battle/weapons/bullet_object_controller.h"

#include "client/battle/weapons/bullet_link_controller.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/game_cfg.h"

namespace VelGame {

using engine::Contact, engine::Vec2, engine::Vec3;

bool BulletObjectController::InitBullet(FirePointController& firePoint) {
  firePoint_ = firePoint;
  if (firePoint.bulletCfg) bulletST = firePoint.bulletCfg;
  if (!bulletST) return false;
  // The behaviour is chosen before Mine hands out this bullet's own copy, so hitEffect is set in
  // the copy and not in the shared asset.
  BulletObjectConfig& config = bulletST.Mine();
  if (firePoint.bulletEffectParticle) config.hitEffect = firePoint.bulletEffectParticle;
  if (firePoint.bulletParticle) engine::Clone(*firePoint.bulletParticle, object());
  object().tag = firePoint.MemDragon()->charater == EBattleUnitCharacter::NPC ? GameTag::BulletNPC
                                                                              : GameTag::BulletPlayer;
  config.Init(*this);
  if (const auto carried = firePoint.GetOneBulletFirePointController(firePoint.bindFirePointId)) {
    bulletFirePoint_ = engine::Clone(carried, object());
    bulletFirePoint_->Init(firePoint.MemDragon(), *this);
    bulletFirePoint_->object().Show();
  }
  return true;
}

void BulletObjectController::PlaceAtFirePoint(Vec2 offset) {
  // Fire point and bullet hang below different parents, so the place goes through world
  // coordinates.
  const Vec3 place = object().Parent()->ToLocal(firePoint_->object().WorldPosition());
  object().SetPosition({place.x + offset.x, place.y + offset.y, 0});
}

void BulletObjectController::StarUp(const DynamicBulletConfig& shot) {
  BulletObjectConfig& config = bulletST.Mine();
  // The schedule's part has to be in before ResetBulletCfg adds it to the direction, and Rotation
  // is read only after both.
  config.ResetDynamicBulletConfig(shot);
  config.ResetBulletCfg(*firePoint_);
  const float turn = config.Rotation() - 90, c = std::cos(glm::radians(turn)),
              s = std::sin(glm::radians(turn));
  // Turns the offset with the shot: for a rotation of 180, turn is 90, and (0, 50) ahead becomes
  // (-50, 0), to the left.
  const Vec2 offset(c * shot.position.x - s * shot.position.y, s * shot.position.x + c * shot.position.y);
  if (shot.position != Vec2(0)) startPositionOffset_ = offset;
  PlaceAtFirePoint(offset);
  if (!config.unUpdateRotation) object().SetRotation({0, 0, turn});
  // Set before StartBullet, so that a behaviour which ends its shot right there gets a Recover
  // that works.
  isFlying_ = true;
  if (bulletFirePoint_)
    bulletFirePoint_->SetFireState(true, true);  // before it wakes: its delay runs from there
  object().Show();
  config.StartBullet();
}

void BulletObjectController::Recover() {
  // The flag falls first, so a second call does nothing; otherwise the bullet would enter the free
  // list twice and serve two shots at once.
  if (!std::exchange(isFlying_, false)) return;
  object().Hide();
  if (bulletFirePoint_) {
    bulletFirePoint_->SetFireState(false, false);
    // With StartInTheEnd its own frames don't advance the schedule, so the shot is asked for here,
    // while the bullet still stands where it ended.
    if (bulletFirePoint_->startType == BulletFirePointController::StartType::StartInTheEnd &&
        bulletFirePoint_->fireSchedule)
      bulletFirePoint_->fireSchedule.Mine().ShootOnce();
  }
  // Comes last, since from here on the bullet may be given out for another shot.
  if (firePoint_) firePoint_->FreeBullet(*this);
}

void BulletObjectController::OnLateFrame() {
  if (isFlying_) bulletST.Mine().LateUpdate();
}

// None when the other one is no dragon or of the own side.
std::optional<BulletHit> BulletObjectController::HitOf(const Contact& contact) const {
  const auto panel = contact.other ? contact.other->object().Find<PanelDragonMapController>() : nullptr;
  const auto source = firePoint_ ? firePoint_->MemDragon() : nullptr;
  if (!panel || !panel->MemData || !source || panel->MemData->charater == source->charater) return {};
  return BulletHit{contact.other, panel->MemData, contact.point};
}

void BulletObjectController::OnContactEnter(const Contact& contact) {
  if (!isFlying_) return;
  if (const auto hit = HitOf(contact)) bulletST.Mine().Trigger(*hit);
}
void BulletObjectController::OnContactStay(const Contact& contact) {
  if (!isFlying_ || !bulletST->isDotDamage) return;
  if (const auto hit = HitOf(contact)) bulletST.Mine().TriggerStay(*hit);
}
void BulletObjectController::OnContactExit(const Contact& contact) {
  if (!isFlying_ || !bulletST->isDotDamage) return;
  if (const auto hit = HitOf(contact)) bulletST.Mine().TriggerExit(*hit);
}

FIELDS(BulletObjectController, bulletST, bulletLinkController)

}  // namespace VelGame
