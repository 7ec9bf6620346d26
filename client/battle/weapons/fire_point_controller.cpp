/*
 * Supplies fire points with bullets and drives their schedules. AddWeapon clones a weapon onto a
 * dragon's overlay; a fire point then advances its own schedule each frame, once Init has given it
 * a dragon. GetFreeBullet takes an idle bullet or clones a new one, and FreeBullet takes it back
 * after its shot. A fire point carried by a bullet builds on the same class, and the swing
 * animation only changes the angle in the swing field.
 */
#include "client/battle/weapons/fire_point_controller.h"

#include "client/battle/weapons/bullet_object_controller.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/sound_effect_controller.h"
#include "engine/objects/scene.h"

namespace VelGame {

void FirePointController::AddWeapon(const VelGame::MemDragonMap& dragon, int32_t skillLevel,
                                    engine::Object& overlay) {
  const auto weapons = engine::Template("battle/weapons");
  const auto levels = weapons && dragon.stData ? weapons->Child(dragon.stData->file_name()) : nullptr;
  if (!levels) return engine::Log::Error(dragon.dragonName + " has no weapon in battle/weapons");
  engine::Ref<engine::Object> weapon;
  // Falls back to the nearest lower level: with weapons for 1 and 3, a skillLevel of 5 gets 3.
  // Levels below 1 count as 1.
  for (int32_t level = std::max(skillLevel, 1); level > 0 && !weapon; --level)
    weapon = levels->Child(std::to_string(level));
  if (weapon) engine::Clone(*weapon, overlay);
}

void FirePointController::Init(engine::Ref<VelGame::MemDragonMap> memData,
                               engine::Ref<PanelDragonMapController> ctrl) {
  memDragon_ = memData;
  panel_ = ctrl;
}

void FirePointController::OnCreated() {
  if (!fireSchedule) return engine::Log::Error(object().Path() + " has no fireSchedule and never shoots");
  fireSchedule.Mine().Init(*this);
}
void FirePointController::OnEnabled() {
  if (fireSchedule) fireSchedule.Mine().Begin();
}
void FirePointController::OnFrame() {
  // The schedule's time stands still until there is a dragon, as CreateNewBullet can make nothing
  // without one.
  if (fireSchedule && memDragon_) fireSchedule.Mine().Advance(engine::Now().delta);
}
void FirePointController::OnDestroyed() {
  // Bullets hang in the layer and not below the fire point, so they would outlive it. Some may be
  // gone already, hence the check.
  for (auto& bullet : allBulletList_)
    if (bullet) engine::Destroy(bullet->object());
  StopSoundEffect();
}

void FirePointController::SetFireState(bool isFire, bool resetFirePoint) {
  isFire_ = isFire;
  if (resetFirePoint) ResetFireSchedule();
  if (!isFire) StopSoundEffect();
}
void FirePointController::ResetFireSchedule() {
  if (fireSchedule) fireSchedule.Mine().Reset();
}

// --- bullets ---

const BulletObjectConfig* FirePointController::BulletConfig() const {
  // The same precedence as in InitBullet: the fire point's behaviour goes before that of the
  // bullet template.
  if (bulletCfg) return bulletCfg.Get();
  const auto bullet = bulletObject ? bulletObject->Find<BulletObjectController>() : nullptr;
  return bullet ? bullet->bulletST.Get() : nullptr;
}

engine::Ref<BulletObjectController> FirePointController::GetFreeBullet() {
  // CreateNewBullet puts what it makes into freeBullets_, so after a success the list has a front.
  // Taking from the front and returning to the back uses the longest idle bullet first.
  if (freeBullets_.empty() && !CreateNewBullet()) return nullptr;
  const auto bullet = freeBullets_.front();
  freeBullets_.erase(freeBullets_.begin());
  return bullet;
}
void FirePointController::FreeBullet(BulletObjectController& bullet) { freeBullets_.push_back(bullet); }

engine::Ref<BulletObjectController> FirePointController::CreateNewBullet() {
  auto* layer = BulletSystem::Instance().bullet.Get();
  // May be a passing state, so no error is logged and the next call tries again.
  if (!layer || !memDragon_) return nullptr;
  if (!bulletObject || !bulletObject->Find<BulletObjectController>() || !BulletConfig()) {
    engine::Log::Error(object().Path() + " shoots nothing: it needs a bulletObject and a bulletCfg");
    // Switches the fire point off for good, so that the error isn't logged again at each shot.
    bulletObject = nullptr;
    SetEnabled(false);
    return nullptr;
  }
  engine::Object& made = engine::Clone(*bulletObject, layer->GetBulletRoot(*memDragon_));
  // Hidden until StarUp has placed it.
  made.Hide();
  const auto bullet = made.Find<BulletObjectController>();
  // Its result needs no check: BulletConfig has just found a behaviour in one of the two places
  // where InitBullet looks.
  bullet->InitBullet(*this);
  allBulletList_.push_back(bullet);
  freeBullets_.push_back(bullet);
  return bullet;
}

engine::Ref<BulletFirePointController> FirePointController::GetOneBulletFirePointController(
    int32_t id) const {
  // Any id outside the list gives null, and InitBullet then leaves the bullet without a fire point
  // of its own.
  if (!panel_ || id < 0 || size_t(id) >= panel_->bulletFirePointList.size()) return nullptr;
  return panel_->bulletFirePointList[size_t(id)];
}

// --- sound ---

void FirePointController::PlaySoundEffect() const {
  auto* sounds = SoundEffectController::instance.Get();
  if (fireAudio.empty() || !sounds) return;
  // Stopped first, so that quick shots begin the sound anew instead of layering it.
  sounds->StopEffect(fireAudio);
  sounds->PlayEffect(fireAudio);
}
void FirePointController::StopSoundEffect() const {
  if (auto* sounds = SoundEffectController::instance.Get(); sounds && !fireAudio.empty())
    sounds->StopEffect(fireAudio);
}

// --- carried by a bullet ---

void BulletFirePointController::Init(engine::Ref<VelGame::MemDragonMap> memData,
                                     BulletObjectController& bullet) {
  source_ = bullet;
  parent_ = bullet.FirePoint();
  // A bulletSplitDpsPercent of 0.3 on the parent gives 0.7 here. The parent is known by now,
  // because InitBullet stores its fire point before it calls this.
  dpsFix_ = 1 - parent_->bulletSplitDpsPercent;
  FirePointController::Init(memData, parent_->Panel());
}
void BulletFirePointController::OnFrame() {
  // With the other start type the schedule never advances by itself; the bullet's Recover asks for
  // its shot.
  if (startType == StartType::StartAtOnce) FirePointController::OnFrame();
}

// --- swing ---

void FirePointRotationController::startAnim() {
  // Two running sequences would both write swing.
  sequence_.Kill();
  const auto firePoint = object().Find<FirePointController>();
  if (!firePoint) return;
  const auto swingTo = [&](float angle) {
    return engine::Change<float>(
        firePoint, [firePoint] { return firePoint->swing; },
        [firePoint](float value) { firePoint->swing = value; }, angle, swingTime);
  };
  const float angle = float(reverse ? -swingAngle : swingAngle);
  sequence_ = engine::Sequence(this);
  // With a swingAngle of 30 it goes 0, 30, 0, -30, 0, four legs of swingTime each. It ends where
  // it began, so loops join without a jump; reverse starts with -30.
  sequence_.Append(swingTo(angle)).Append(swingTo(0)).Append(swingTo(-angle)).Append(swingTo(0));
  sequence_.Loops(loopCount);
}
void FirePointRotationController::stopAnim() { sequence_.Kill(); }

FIELDS(FirePointController, bulletObject, bulletEffectParticle, bulletParticle, fireAudio, bindFirePointId,
       bulletCfg, fireSchedule, dpsPercent, dpsPercentFix, bulletSplitDpsPercent, firePointAngle, fireAngle)
FIELDS(BulletFirePointController, startType, followBulletRotation)
FIELDS(FirePointRotationController, swingAngle, swingTime, loopCount, reverse)

}  // namespace VelGame
