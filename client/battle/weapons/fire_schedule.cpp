/*
 * Counts out the pauses and volleys of a fire point and works out how much damage each bullet
 * carries. Init has to come first, since the rest reaches the dragon, the angle and the bullets
 * through firePoint_. Begin then starts a run, and Advance moves it on frame by frame, calling
 * Volley of the rhythm whenever a pause is over. The rhythms turn the volley's index into angles
 * and places and pass them to Shoot. GetDPSPercent uses the same counts and pauses as Advance, so
 * a new rhythm has to keep both in step.
 */
#include "client/battle/weapons/fire_schedule.h"

#include <numeric>

#include "client/battle/weapons/bullet_object_controller.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/data/dragon_system.h"
#include "engine/contacts/contacts.h"
#include "engine/system/random.h"

namespace VelGame {

using engine::Random, engine::Vec2;

// --- the common rhythm ---

void BaseFireSchedule::Init(FirePointController& firePoint) {
  firePoint_ = firePoint;
  delayed_ = false;
  // Comes before the check of the counts, because a rhythm may still correct its own count here,
  // as FormantionFireSchedule does.
  InitFireSchedule();
  if (VolleyCount() < 1 || BulletsPerVolley() < 1)
    engine::Log::Error("fire schedule " + assetName + " never shoots: a count in it is below 1");
}

void BaseFireSchedule::Begin() {
  volley_ = 0;
  pauseScale_ = 1;
  // delayed_ is set as soon as the wait begins, so a later Begin without a reset waits for
  // StartOffset() alone.
  Wait((std::exchange(delayed_, true) ? 0 : fireDelay) + StartOffset());
  isStarting_ = pause_ > 0;
}

void BaseFireSchedule::Wait(float seconds) {
  pause_ = seconds;
  waited_ = 0;
}

void BaseFireSchedule::Advance(float delta) {
  if (pause_ > 0) {
    const BulletSystem& bullets = BulletSystem::Instance();
    const auto dragon = FirePoint().MemDragon();
    // Taps shorten the pauses within and after a cycle, but not the wait at the start of a run. At
    // a speed scale of 2 a pause of 0.4 s ends after 0.2 s. The scale is kept when the tapping
    // stops and goes back to 1 with the next cycle.
    if (!isStarting_ && IsQuickenedByTaps() && dragon && bullets.DragonBullsetSpeedScaleChanged(*dragon) &&
        bullets.dragonBulletSpeedScale > 0)
      pauseScale_ = 1 / bullets.dragonBulletSpeedScale;
    waited_ += delta;
    constexpr float rounding = 1e-4f;  // else three frames of 1/30 s don't make 0.1 s
    if (waited_ < pause_ * pauseScale_ - rounding) return;
    pause_ = 0;
    if (std::exchange(isStarting_, false)) delayed_ = true;  // a reset in that wait has had its delay
  }
  // With no bullets in a volley the count is 0, so the loop goes straight to the end of the cycle
  // and still keeps to fireCD.
  const int32_t count = BulletsPerVolley() > 0 ? VolleyCount() : 0;
  // A pause of 0 keeps the loop going: three volleys with no pause between them all leave in this
  // one frame.
  while (pause_ <= 0) {
    const bool isFire = FirePoint().IsFire();
    if (volley_ == 0) {
      if (!isFire) return;
      pauseScale_ = 1;
      // Catches a reset that came after the starting wait. A cycle under way is finished first,
      // and the delay is served before the next one.
      if (!std::exchange(delayed_, true) && fireDelay > 0) return Wait(fireDelay);
    }
    // Ceasing fire cuts the cycle short at the next volley where the rhythm allows it. The cut
    // cycle still goes through EndCycle and the pause of fireCD.
    if (volley_ < count && (isFire || !MayStopBefore(volley_))) {
      Volley(volley_++);
      Wait(VolleyPause());
    } else {
      EndCycle();
      volley_ = 0;
      // Returning here also keeps the loop from running for ever when all pauses are 0.
      return Wait(fireCD);  // even without a pause the next cycle waits for the next frame
    }
  }
}

engine::Ref<BulletObjectController> BaseFireSchedule::Shoot(const DynamicBulletConfig& shot) const {
  const auto bullet = FirePoint().GetFreeBullet();
  if (bullet) bullet->StarUp(shot);
  return bullet;
}
void BaseFireSchedule::PlaySound() const { FirePoint().PlaySoundEffect(); }

// --- its share of the damage ---

float BaseFireSchedule::DpsFactor() const { return FirePoint().dpsPercent * (1 + FirePoint().dpsPercentFix); }

// The damage of a whole cycle, dealt out to its bullets.
float BaseFireSchedule::GetSourceFirePointTotalDPSPercent() const {
  const int32_t volleys = VolleyCount(), bullets = BulletsPerVolley();
  if (volleys < 1 || bullets < 1) return 0;
  // The pause counts once for each volley, since Advance waits after the last one too. With fireCD
  // 0.5, three volleys, pauses of 0.1 and two bullets each, a cycle lasts 0.8 s and a bullet
  // carries 0.8 / 3 / 2, about 0.13, before the factor.
  return (fireCD + VolleyPause() * float(volleys)) / float(volleys) / float(bullets) * DpsFactor();
}

float BaseFireSchedule::GetDPSPercent() const {
  const auto* carried = dynamic_cast<const BulletFirePointController*>(&FirePoint());
  if (!carried) {
    const float own = GetSourceFirePointTotalDPSPercent();
    return FirePoint().bindFirePointId == -1 ? own : own * FirePoint().bulletSplitDpsPercent;
  }
  const auto parent = carried->ParentFirePoint();
  if (!parent || !parent->fireSchedule) return 0;
  // Starts from the parent's figure before its split, because DpsFix() is a part of the whole and
  // not of what the parent's bullets keep.
  const float part = parent->fireSchedule->GetSourceFirePointTotalDPSPercent() * carried->DpsFix();
  // Only one volley leaves when the bullet ends, so the part is divided by the bullets of a volley
  // and the length of a cycle plays no role.
  if (carried->startType == BulletFirePointController::StartType::StartInTheEnd)
    return part / float(std::max(BulletsPerVolley(), 1)) * carried->dpsPercent * (1 + carried->dpsPercentFix);
  const auto* bullet = SharesByParentLife() ? parent->BulletConfig() : carried->BulletConfig();
  const float life = bullet ? bullet->liveMaxTime : 0;
  // Over its life the fire point shoots about life divided by its own figure, so this share adds
  // up to the part again. With a part of 0.2, an own figure of 0.5 and a life of 2 s, four bullets
  // carry 0.05 each. Without a life there is nothing to divide by, and the share is 0.
  return life > 0 ? part * GetSourceFirePointTotalDPSPercent() / life : 0;
}

// --- the rhythms ---

void NormalFireSchedule::ShootOnce() {
  Shoot({fireShake ? Random::Shared().Float(fireShakeRotationMin, fireShakeRotationMax) : 0, {}});
  PlaySound();
}

void OnOffFireSchedule::Volley(int32_t index) {
  // With shootTimes 3 and returnStep the steps run 0, 1, 2, 2, 1, 0. At an angle of 4 they stand
  // for 0, 4 and 8 degrees to each side, or 2, 6 and 10 with rmSingleBullet.
  const int32_t step = index < shootTimes ? index : 2 * shootTimes - 1 - index;  // the outermost one twice
  const float aside = angle * (float(step) + (rmSingleBullet ? 0.5f : 0));
  Shoot({aside, {}});
  if (step > 0 || rmSingleBullet) Shoot({-aside, {}});
  PlaySound();
}

// Volley 0 goes straight ahead and belongs to no sweep. With 4 bullets to a sweep and 10 degrees
// between them, the next ones go to 10, 20, 30, 40, then 30, 20, 10, 0, and the third and fourth
// sweeps repeat that with the sign turned.
void SwingFireSchedule::Volley(int32_t index) {
  float steps = 0;
  if (index > 0) {
    const int32_t sweep = (index - 1) / PerSweep(), bullet = (index - 1) % PerSweep();
    steps = sweep % 2 == 0 ? float(bullet + 1) : swingBulletCount - float(bullet + 1);  // out, then back
    if (sweep % 4 >= 2) steps = -steps;
  }
  Shoot({includedAngle * (swingReverse ? -steps : steps), {}});
  PlaySound();
}
bool SwingFireSchedule::MayStopBefore(int32_t index) const {
  // With 4 bullets to a sweep it may stop before volleys 1, 5, 9 and so on, where a new sweep
  // would begin. The lower bound of 1 avoids a remainder by zero.
  return index == 0 || (index - 1) % std::max(PerSweep(), 1) == 0;
}
float SwingFireSchedule::GetSourceFirePointTotalDPSPercent() const {
  // Uses swingBulletCount as it is, not rounded up as in PerSweep(). Four bullets and three sweeps
  // make 13 with the first one.
  const float bullets = std::max(swingBulletCount * float(swingCount) + 1, 1.f);
  return (fireCD + shootCd * bullets) / bullets * DpsFactor();
}

void HeapFireSchedule::InitFireSchedule() {
  slices_.resize(size_t(std::max(shootTimes * bulletCount, 0)));
  std::iota(slices_.begin(), slices_.end(), 0);
  nextSlice_ = 0;
}
// Plays no sound itself: EndCycle does so once for all volleys of a cycle. Four bullets in a
// circle go to -135, -45, 45 and 135 degrees, and three in an arc of interval 10 to -10, 0 and 10.
void HeapFireSchedule::ShootOnce() {
  for (int32_t i = 0; i < bulletCount; ++i) {
    const float fromMiddle = float(i) - float(bulletCount - 1) / 2;
    switch (heapFireScheduleType) {
      case HeapFireScheduleType::FireRandom:
        Shoot({RandomRotation(), {}});
        break;
      case HeapFireScheduleType::FireCircle:
        Shoot({fromMiddle * float(360 / bulletCount), {}});
        break;
      case HeapFireScheduleType::FireArc:
        Shoot({fromMiddle * intervalRotation, {}});
        break;
    }
  }
}
// Evenly spread: the range is cut into as many slices as a cycle has bullets, and each is used once.
float HeapFireSchedule::RandomRotation() {
  const int32_t count = int32_t(slices_.size());
  if (!uniformRandom || count == 0) return Random::Shared().Float(randomMin, randomMax);
  // Draws among the slices not yet used and swaps the drawn one to the front, so none comes twice
  // before all have been used. A cycle cut short leaves nextSlice_ where it is, and the next one
  // goes on from there.
  const size_t next = size_t(nextSlice_), drawn = size_t(Random::Shared().Int(nextSlice_, count - 1));
  std::swap(slices_[drawn], slices_[next]);
  nextSlice_ = (nextSlice_ + 1) % count;
  const float width = (randomMax - randomMin) / float(count);
  // A range from -30 to 30 in six slices makes each 10 wide, and slice 2 covers -10 to 0.
  const float start = randomMin + width * float(slices_[next]);
  return Random::Shared().Float(start, start + width);
}

void FormantionFireSchedule::InitFireSchedule() {
  // ShootOnce reads both lists up to bulletCount, so the shorter one sets the limit.
  const size_t known = std::min(pointCfg.size(), angleCfg.size());
  if (size_t(std::max(bulletCount, 0)) <= known) return;
  engine::Log::Error("fire schedule " + assetName + " needs a place and an angle for each of its bullets");
  bulletCount = int32_t(known);
}
void FormantionFireSchedule::ShootOnce() {
  for (size_t i = 0; i < size_t(bulletCount); ++i) {
    const float stray = fireShake ? Random::Shared().Float(fireShakeRotationMin, fireShakeRotationMax) : 0;
    Shoot({angleCfg[i] + stray, pointCfg[i]});
  }
  PlaySound();
}

void CustomFireSchedule1::ShootOnce() {
  // The three places form an equilateral triangle with sides of 100.
  Shoot({-6, {50, 0}});
  Shoot({6, {-50, 0}});
  Shoot({0, {0, 86.6f}});
  PlaySound();
}

void RayFireSchedule::Reset() {
  // Has to come before Begin(), which reads delayed_ to decide whether fireDelay applies.
  BaseFireSchedule::Reset();
  fireFinish_ = false;
  Begin();  // at once, not after the pause
}
void RayFireSchedule::ShootOnce() {
  ray_ = Shoot({0, firePointOffset});
  PlaySound();
}
void RayFireSchedule::Volley(int32_t) {
  const bool shines = ray_ && ray_->IsFlying();  // told to fire while it does
  // Cycles go on while the ray shines, but fireFinish_ keeps them from shooting again. It is set
  // even if a ray still flies, so a reset at that moment is used up without a new ray.
  if (!std::exchange(fireFinish_, true) && !shines) ShootOnce();
}

void FanShapedSchedule::Volley(int32_t) {
  // Without a dragon, or with no enemy to be found, Aim() gives no angle and no bullet leaves.
  if (const auto rotation = Aim()) Shoot({*rotation, {}});
  PlaySound();
}
// Straight ahead, else to the first enemy that a look finds, else to the side where the nearest one is.
std::optional<float> FanShapedSchedule::Aim() const {
  const auto dragon = FirePoint().MemDragon();
  if (!dragon) return {};
  const Vec2 place = FirePoint().object().WorldPosition();
  const float ahead = FirePoint().fireAngle + 90;
  const int looks = fireRotation / 20, layer = BulletObjectConfig::EnemyLayer(*dragon);
  const auto sees = [&](float rotation) {
    return bool(engine::Contacts::Get().CastRay(place, ahead + rotation, BulletObjectConfig::sight, layer));
  };
  if (sees(0)) return 0.f;
  // With fireRotation 90 and an interval of 5, looks is 4, so the rays go from -20 to 20 degrees.
  // The first hit in that order wins, even if another enemy is closer to the middle.
  for (int i = -looks; i <= looks; ++i)
    if (const float rotation = float(i * raycastInterval); sees(rotation)) return rotation;

  auto* scene = DragonSystem::Instance().dragonCtrl.Get();
  const auto nearest = scene ? scene->GetNearestDragon(place.x, place.y, dragon->charater) : nullptr;
  if (!nearest) return {};
  const Vec2 way = Vec2(nearest->object().WorldPosition()) - place;
  // Angle from the enemy's direction to straight ahead, from 0 up to 360; the 720 keeps fmod from
  // a negative result. Looking up at 90 with the enemy at 0, this is 90, so the shot goes to -45,
  // its side. An enemy exactly ahead or behind counts as on the left.
  const float right = std::fmod(ahead - glm::degrees(std::atan2(way.y, way.x)) + 720, 360.f);
  const float half = float(fireRotation / 2);
  return right > 0 && right < 180 ? -half : half;
}
float FanShapedSchedule::StartOffset() const {
  const float most = fireCD * DragonFormula::EnemyFireDelayScale;
  return most > 0 ? Random::Shared().Float(0, most) : 0;
}

FIELDS(BaseFireSchedule, fireCD, fireDelay)
FIELDS(NormalFireSchedule, shootTimes, shootCd, fireShake, fireShakeRotationMin, fireShakeRotationMax)
FIELDS(OnOffFireSchedule, shootTimes, shootCd, angle, returnStep, rmSingleBullet)
FIELDS(SwingFireSchedule, swingCount, shootCd, includedAngle, swingBulletCount, swingReverse)
FIELDS(HeapFireSchedule, shootTimes, shootCd, heapFireScheduleType, bulletCount, randomMin, randomMax,
       uniformRandom, intervalRotation)
FIELDS(FormantionFireSchedule, shootTimes, shootCd, bulletCount, pointCfg, angleCfg, fireShake,
       fireShakeRotationMin, fireShakeRotationMax)
FIELDS(CustomFireSchedule1, shootTimes, shootCd)
FIELDS(RayFireSchedule, firePointOffset)
FIELDS(FanShapedSchedule, fireRotation, raycastInterval)

}  // namespace VelGame
