/*
 * Drives three kinds of beams that stay in place and hurt whatever they reach. All of them draw by
 * handing two ends to the BulletLinkController, but they find their victims differently: the ray
 * casts into the contacts each frame, the column is told by contact events of its own body, and
 * the link asks the scene for a dragon. Bullets are used again, so each ResetBulletCfg has to
 * clear what the last shot left behind.
 */
#include "client/battle/weapons/beam_bullets.h"

#include "client/battle/weapons/bullet_link_controller.h"
#include "client/battle/weapons/bullet_object_controller.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/dragon_system.h"
#include "engine/contacts/contacts.h"
#include "engine/scene/display.h"

namespace VelGame {

using engine::Now, engine::Vec2;

// --- what all beams do ---

void BeamConfig::Init(BulletObjectController& bullet) {
  BulletObjectConfig::Init(bullet);
  // Only the drawing is lost then; the methods below check for the controller, and the beam still
  // hurts.
  if (!bullet.bulletLinkController)
    engine::Log::Error("beam " + assetName + ": its bullet template has no BulletLinkController to draw it");
}
void BeamConfig::ResetBulletCfg(const FirePointController& firePoint) {
  BulletObjectConfig::ResetBulletCfg(firePoint);
  if (Bullet().bulletLinkController) Bullet().bulletLinkController->Reset();
}
// For beams that look for their victims themselves and need no contacts of their own.
void BeamConfig::SwitchOffBody() {
  if (const auto body = Bullet().object().Find<engine::Body>()) body->SetEnabled(false);
}
void BeamConfig::StayAtFirePoint() { Bullet().PlaceAtFirePoint(Bullet().StartPositionOffset()); }
Vec2 BeamConfig::Place() const { return Bullet().object().WorldPosition(); }
void BeamConfig::DrawTo(Vec2 end) {
  if (Bullet().bulletLinkController) Bullet().bulletLinkController->SetTransform(Place(), end);
}
void BeamConfig::EndIfStopped() {
  const auto dragon = Source();
  // A source that is gone counts as stopped, just like a dead one or a fire point that has ceased
  // to fire.
  if (dragon && !dragon->GetIsDead() && FirePoint().IsFire()) return;
  FirePoint().StopSoundEffect();
  Bullet().Recover();
}

// --- a ray ---

void BulletRayCfg::Init(BulletObjectController& bullet) {
  BeamConfig::Init(bullet);
  SwitchOffBody();
}
void BulletRayCfg::ResetBulletCfg(const FirePointController& firePoint) {
  BeamConfig::ResetBulletCfg(firePoint);
  sinceHit_ = 0;
}
void BulletRayCfg::LateUpdate() {
  // Shine reads the source without a check of its own, so it may run only while there is one.
  if (Source()) Shine();
  EndIfStopped();
}
void BulletRayCfg::Shine() {
  StayAtFirePoint();
  const Vec2 from = Place();
  const auto seen = engine::Contacts::Get().CastRay(from, FliesUp() ? 90 : -90, sight, EnemyLayer(*Source()));
  // Nobody in the way: the beam ends 200 pixels beyond the edge, and sinceHit_ stands still until
  // somebody is met.
  if (!seen) return DrawTo({from.x, FliesUp() ? engine::Display::size.y + 200 : -200});
  DrawTo(seen.point + Vec2(0, seen.body->BoundsSize().y / 2));
  const auto enemy = seen.body->object().Find<PanelDragonMapController>();
  const float hitPause = FirePoint().fireSchedule ? FirePoint().fireSchedule->fireCD : 0;
  sinceHit_ += Now().delta;
  if (enemy && sinceHit_ > hitPause) {
    // Taking off the pause rather than setting zero keeps the rest for the next hit. With a pause
    // of 0.2 and frames of 0.15 seconds, the second frame reaches 0.3, hits and keeps 0.1; the
    // third reaches 0.25 and hits again. One frame gives one hit at most.
    sinceHit_ -= hitPause;
    if (const auto attack = Hurt(enemy->MemData)) Show(*attack, enemy->MemData, {});
  }
}

// --- a column of light ---

void BulletLightCrossCfg::Init(BulletObjectController& bullet) {
  BeamConfig::Init(bullet);
  isDotDamage = unDestructible = true;
  if (const auto body = bullet.object().Find<engine::BoxBody>()) {  // as long as the screen is high
    // The size is in the object's own units, so the scale is divided out: 1920 pixels at scale 2
    // give 960. Half of that as offset makes the box begin at the bullet instead of being centred
    // on it.
    body->size.y = engine::Display::size.y / std::max(bullet.object().WorldScale().y, 1e-3f);
    body->offset.y = body->size.y / 2;
  }
}
void BulletLightCrossCfg::ResetBulletCfg(const FirePointController& firePoint) {
  BeamConfig::ResetBulletCfg(firePoint);
  victims_.clear();
}

void BulletLightCrossCfg::LateUpdate() {
  StayAtFirePoint();
  DrawTo({Place().x, FliesUp() ? engine::Display::size.y : 0});
  EndIfStopped();
}

BulletLightCrossCfg::Victim* BulletLightCrossCfg::Find(engine::Ref<engine::Body> body) {
  for (auto& victim : victims_)
    if (victim.body == body) return &victim;
  return nullptr;
}
bool BulletLightCrossCfg::IsFull() {
  // Bodies that were switched off or are gone give up their places here. This can move the entries
  // of victims_, so a pointer from Find must not be used after this call.
  std::erase_if(victims_, [](auto& victim) { return !victim.body || !victim.body->IsActiveAndEnabled(); });
  return hitMaxCount > 0 && victims_.size() >= size_t(hitMaxCount);
}

void BulletLightCrossCfg::Trigger(const BulletHit& hit) {
  // A body already listed or one beyond the limit gets nothing; the latter may still get in by
  // TriggerStay.
  if (Find(hit.body) || IsFull()) return;
  victims_.push_back({hit.body, 0});
  if (const auto attack = Hurt(hit.target)) Show(*attack, hit.target, hit.point);
}
void BulletLightCrossCfg::TriggerStay(const BulletHit& hit) {
  constexpr int32_t stepsPerNumber = 20;
  Victim* victim = Find(hit.body);
  // Without a limit nobody has to wait for a place: a body that isn't listed is hurt all the same,
  // but shows no number.
  if (!victim && hitMaxCount <= 0) {
    Hurt(hit.target);
    return;
  }
  if (!victim) {  // a place has become free
    if (IsFull()) return;
    // Starts with a full count, so that the first hurt of a late arrival shows its number at once.
    victim = &victims_.emplace_back(hit.body, stepsPerNumber);
  }
  const bool shows = victim->steps >= stepsPerNumber;
  // Each step hurts, but numbers would pile up: after one is shown, twenty steps pass in silence
  // and the twenty-first shows the next.
  victim->steps = shows ? 0 : victim->steps + 1;
  const auto attack = Hurt(hit.target);
  if (attack && shows) Show(*attack, hit.target, hit.point);
}
void BulletLightCrossCfg::TriggerExit(const BulletHit& hit) {
  std::erase_if(victims_, [&](auto& victim) { return victim.body == hit.body; });
}

// --- a link ---

void BulletLinkCfg::Init(BulletObjectController& bullet) {
  BeamConfig::Init(bullet);
  SwitchOffBody();
}
void BulletLinkCfg::ResetBulletCfg(const FirePointController& firePoint) {
  BeamConfig::ResetBulletCfg(firePoint);
  target_ = nullptr;
  finishAttack_ = false;
}
void BulletLinkCfg::LateUpdate() {
  if (!GrowOld()) AttackAndRefreshUI();
}

// The order counts: the bullet is moved first, because both the search for the nearest dragon and
// the drawn line start from its place.
void BulletLinkCfg::AttackAndRefreshUI() {
  if (followFirePoint) StayAtFirePoint();
  FindTarget();
  if (target_)
    DrawTo(target_->object().WorldPosition());
  else if (Bullet().bulletLinkController)
    Bullet().bulletLinkController->Reset();
}

// Keeps a living target. Otherwise it tries the shared one and, if that is dead or missing, asks
// the scene; the outcome is shared in turn, even when it is nobody.
void BulletLinkCfg::FindTarget() {
  const auto source = Source();
  auto* scene = DragonSystem::Instance().dragonCtrl.Get();
  if (!source || !scene) return;
  const auto isAlive = [](auto& panel) { return panel && panel->MemData && !panel->MemData->GetIsDead(); };
  if (isAlive(target_)) return;
  target_ = nullptr;
  if (const auto shared = GetAimConvergeTraget()) {
    target_ = shared->Find<PanelDragonMapController>();
    if (!isAlive(target_)) target_ = nullptr;
  }
  if (!target_)
    target_ = randomAim ? scene->GetRandomDragon(source->charater)
                        : scene->GetNearestDragon(Place().x, Place().y, source->charater);
  SetaimConvergeTarget(target_ ? &target_->object() : nullptr);
  if (target_) AttackOnce();
}

void BulletLinkCfg::AttackOnce() {
  // The flag belongs to the shot, not to the target: when the victim dies and the link moves on,
  // the next one isn't hurt. An indestructible link with hitMaxCount 0 does no damage at all.
  if ((unDestructible && hitMaxCount == 0) || std::exchange(finishAttack_, true)) return;
  const auto dragon = target_->MemData;
  if (const auto attack = Hurt(dragon)) Show(*attack, dragon, {});
}

FIELDS(BeamConfig)
FIELDS(BulletRayCfg)
FIELDS(BulletLightCrossCfg)
FIELDS(BulletLinkCfg, followFirePoint, randomAim)

}  // namespace VelGame
