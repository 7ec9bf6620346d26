/*
 * Shows the outcome of hits over a fight. A hit enters through AddHitEfffect, which settles its
 * point, borrows an effect copy from a pool and, where the setting allows, asks the layer for a
 * damage number. The layer gives the number its position and the edges of the face; the number
 * then picks the freest spot for its digits, animates itself and returns to the pool. BulletSystem
 * reaches the layer through a reference that the layer sets when it is created, and without one
 * hits show nothing.
 */
#include "client/battle/weapons/bullet_system.h"

#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/common_utils.h"
#include "client/data/dragon_system.h"
#include "client/ui/ui_system.h"
#include "engine/contacts/body.h"
#include "engine/system/preferences.h"
#include "engine/system/random.h"

namespace VelGame {

using engine::Ease, engine::Now, engine::Vec2, engine::Vec3;

// --- the layer ---

void BulletController::OnCreated() {
  BulletSystem::Instance().bullet = this;
  size_t index = 0;
  // The order matters: GetBulletRoot and SetLitDragonBulletAlpha use these positions as indices, 1
  // being the little dragons.
  for (const char* name : {"NPCBullet", "LitDragonBullet", "SupDragonBullet"}) {
    auto& group = groups_[index++] = bulletUIRoot->AddChild(name).Add<engine::CanvasGroup>();
    group->takesHits = false;
  }
}

void BulletController::OnStarted() {
  const auto canvas = UISystem::Instance().UICanvas;
  if (!canvas) return;
  bulletUIScale = canvas->Scale().x;
  if (canvas->Scale().y != bulletUIScale)
    engine::Log::Error("the canvas is scaled unevenly: bullets take its x scale");
}

engine::Object& BulletController::GetBulletRoot(const MemDragonMap& dragon) {
  // The side is asked first, so an enemy's little dragon flies in group 0 and
  // SetLitDragonBulletAlpha leaves it alone.
  const size_t group = dragon.charater == EBattleUnitCharacter::NPC ? 0 : dragon.IsLitDragon() ? 1 : 2;
  return groups_[group]->object();
}
void BulletController::SetLitDragonBulletAlpha(float alpha) { groups_[1]->alpha = alpha; }

// All effects of a kind are seen equally long, so the one that was shown first is free first.
engine::Object& BulletController::GetFreeHitEffect(engine::Ref<engine::Object> effect) {
  constexpr double seconds = 0.3;
  auto& kind = effects_[effect.Identity()];
  if (kind.next >= kind.all.size()) kind.next = 0;
  // A ring with next at the oldest copy. A new one goes in just before the oldest, which keeps the
  // order: shots at 0, 0.1 and 0.2 s give A, then B A, then B C A with next at A. At 0.35 s A has
  // ended and is used again, and B follows.
  if (kind.all.empty() || kind.all[kind.next].end > Now().time)
    kind.all.insert(kind.all.begin() + long(kind.next), {engine::Clone(*effect, *bulletHitEffectRoot), 0});
  Effect& one = kind.all[kind.next++];
  one.end = Now().time + seconds;
  one.object->Hide();  // it begins anew when it is shown
  one.object->Show();
  return *one.object;
}

void BulletController::OnFrame() {
  for (auto& [identity, kind] : effects_)
    for (auto& one : kind.all)
      if (one.end <= Now().time) one.object->Hide();
}

BulletDamageController& BulletController::GetOneBulletDamage() {
  // A new number enters only numbers_; it joins freeDamage_ once it has been seen.
  if (freeDamage_.empty())
    return *numbers_.emplace_back(
        engine::Clone(*bulletDamagePb, *damageParentNode).Find<BulletDamageController>());
  BulletDamageController& number = *freeDamage_.front();
  freeDamage_.erase(freeDamage_.begin());
  return number;
}
void BulletController::ShowDamage(const AttackInfo& attack, Vec2 screenPoint,
                                  engine::Ref<engine::Object> target) {
  auto& random = engine::Random::Shared();
  auto& number = GetOneBulletDamage();
  const float up = float(attack.isCC ? random.Int(20, 60) : random.Int(-20, 20));
  const Vec3 aside(float(random.Int(-30, 30)), up, 0);
  engine::Object& object = number.object();
  // Position and face edges must be set before SetDamageInfo, which chooses the place of the
  // digits from them.
  object.SetPosition(damageParentNode->ToLocal({screenPoint, 0}) + aside);
  if (attack.isCC) object.SetAsLastSibling();
  const auto body = target ? target->Find<engine::CircleBody>() : nullptr;
  const float middle = body ? damageParentNode->ToLocal(target->WorldPosition()).x : 0;
  // Without a body both edges become 0, and a face of no width never counts as covered. The edges
  // are written each time, as the number still holds those of its last target.
  const float half = body ? body->radius * 0.85f : 0;
  number.faceLeft = middle - half;
  number.faceRight = middle + half;
  number.SetDamageInfo(attack);
}
void BulletController::SetOneBulletDamage(BulletDamageController& number) {
  number.object().Hide();
  freeDamage_.push_back(number);
}

// --- a number ---

void BulletDamageController::SetDamageInfo(const AttackInfo& attack) {
  // Rounded up, so damage of 0.2 reads 1 and not 0.
  const double value = std::ceil(attack.isDotDamage ? attack.dotShowAttack : attack.finalAtt);
  // Just below the largest int64_t, about 9.22e18: converting a larger double would be undefined.
  // Negative values show as 0.
  constexpr double most = 9e18;
  text->text = CommonUtils::AbbreviateNumber1(int64_t(std::clamp(value, 0., most)));
  const auto layer = BulletSystem::Instance().bullet;
  startAnim(attack.isCC || (layer && layer->debugBulletHitCCEffect));
}
void BulletDamageController::startAnim(bool critical) {
  critical_ = critical;
  time_ = 0;
  start_ = object().Position();
  text->size = critical ? criticalSize : size;
  // Half the font size for each character: a text of length 5 at size 40 counts as 100 wide.
  width_ = size * 0.5f * float(text->text->size());
  object().Hide();  // it isn't in its own way
  place_ = FreestPlace();
  text->object().SetPosition({place_, 0});
  // Posed before it is shown, or the scale and colour of its last use could be seen for a moment.
  Pose();
  object().Show();
}

float BulletDamageController::Rise(float time) const {
  // Still until 0.55 s, then up by 80 in 0.8 s, quick at first: at 0.95 s it has risen 60. Pose
  // moves by the same curve, so Overlap foresees the real path.
  return critical_ ? 0 : 80 * engine::Eased(Ease::outQuad, std::clamp((time - 0.55f) / 0.8f, 0.f, 1.f));
}
// How much digits at that place would overlap the other's, while both can be read.
float BulletDamageController::Overlap(Vec2 place, const BulletDamageController& other) const {
  constexpr float faded = 1.15f;
  const Vec2 apart = start_ + place - other.start_ - other.place_;
  const float across = (width_ + other.width_) / 2 - std::abs(apart.x);
  // Rising changes only the height, so digits that are apart sideways never meet.
  if (across <= 0) return 0;
  float sum = 0;
  // Samples the time ahead until the other has faded. One that has just started is met at 0.3,
  // 0.5, 0.7, 0.9 and 1.1 s, one already 0.5 s old only twice, so older numbers weigh less.
  for (float time = 0.3f; other.time_ + time < faded; time += 0.2f)
    sum +=
        across * std::max(size * 0.8f - std::abs(apart.y + Rise(time) - other.Rise(other.time_ + time)), 0.f);
  return sum;
}
// The same for the face and what lies beyond the edges of the screen.
float BulletDamageController::OutOfPlace(Vec2 place) const {
  const float middle = start_.x + place.x, left = middle - width_ / 2, right = middle + width_ / 2;
  const float onFace = std::min(right, faceRight) - std::max(left, faceLeft);
  // On a layer 1000 wide, digits 100 wide around 480 reach 530 and stick out by 30, which costs 30
  // * 40 * 6 = 7200 at size 40.
  const float outside = std::max(-left, right) - object().Parent()->rect()->Width() / 2;
  constexpr float weight = 6;  // worse than covering another number
  return (std::max(onFace, 0.f) + std::max(outside, 0.f)) * size * weight;
}
Vec2 BulletDamageController::FreestPlace() const {
  const auto layer = BulletSystem::Instance().bullet;
  Vec2 freest(0);
  float least = INFINITY;
  for (const Vec2 place : places) {
    // Nothing beats a cost of 0, so the search ends there. With no layer or an empty list the
    // digits stay at the middle.
    if (!layer || least == 0) break;
    float covered = OutOfPlace(place);
    for (const auto& other : layer->Numbers())
      if (covered < least && other->object().ActiveSelf()) covered += Overlap(place, *other);
    if (covered >= least) continue;
    least = covered;
    freest = place;
  }
  return freest;
}

void BulletDamageController::OnFrame() {
  time_ += Now().delta;
  Pose();
  // The fades end at 0.9 + 0.4 and 0.55 + 0.8 s, so a number goes back just when it has become
  // invisible.
  if (time_ >= (critical_ ? 1.3f : 1.35f)) AnimFinishCb();
}
void BulletDamageController::AnimFinishCb() {
  if (auto* layer = BulletSystem::Instance().bullet.Get()) layer->SetOneBulletDamage(*this);
}

// Written out instead of as tweens: a fight shows hundreds of them.
void BulletDamageController::Pose() {
  // Progress of one phase: 0 before its start and 1 after its end, so phases can be chained
  // without remembering which one runs.
  const auto part = [&](float start, float length, Ease ease) {
    return engine::Eased(ease, std::clamp((time_ - start) / length, 0.f, 1.f));
  };
  if (critical_) {  // bursts out, settles, stays, fades
    // Grows to 3 by 0.4 s, then the lerp takes over: at 0.5 s it is three quarters of the way to
    // 1.5, at 1.875.
    const float scale = 3 * part(0, 0.4f, Ease::inQuad);
    text->object().SetScale(std::lerp(scale, 1.5f, part(0.4f, 0.2f, Ease::outQuad)));
    text->colour = engine::Colour{1, 0.137f, 0, 1 - part(0.9f, 0.4f, Ease::inQuad)};
  } else {  // pops up, shrinks, and fades on its way up
    const float scale = 1.2f * part(0.1f, 0.3f, Ease::inQuad);
    text->object().SetScale(std::lerp(scale, 0.6f, part(0.4f, 0.15f, Ease::outQuad)));
    object().SetPosition({start_.x, start_.y + Rise(time_), 0});
    text->colour = engine::Colour{1, 1, 1, 1 - part(0.55f, 0.8f, Ease::inQuad)};
  }
  // The outline goes first: it would show through fading digits, and blot those behind them.
  text->outlineColour = (critical_ ? criticalOutline : outline).WithAlpha(std::pow(text->colour->a, 4.f));
}

// --- the service ---

void BulletSystem::Init() {
  // Only these names exist: FireKeyEvent raises just them, and asking for or clearing another does
  // nothing.
  dicKeyFire_ = {{"FFS", false}, {"HFS", false}, {"NFS", false}};
  damageInfoShowType = engine::Preferences::GetInt("DamageText", 1);
}

bool BulletSystem::DragonBullsetSpeedScaleChanged(const MemDragonMap& dragon) const {
  // A bonus of 0 gives exactly 1, so the plain comparison holds.
  return dragonBulletSpeedScale != 1 && dragon.IsLitDragon();
}

void BulletSystem::FireKeyEvent() {
  for (auto& [key, flag] : dicKeyFire_) flag = true;
}
bool BulletSystem::IsFireKey(std::string_view key) const {
  const auto found = dicKeyFire_.find(key);
  return found != dicKeyFire_.end() && found->second;
}
void BulletSystem::ClearFireKey(std::string_view key) {
  if (const auto found = dicKeyFire_.find(key); found != dicKeyFire_.end()) found->second = false;
}

bool BulletSystem::ShowsNumber(const MemDragonMap& source) const {
  // In the arena both sides show their numbers, whatever the setting; elsewhere an enemy's hits
  // show none.
  if (DragonSystem::Instance().sceneType == DragonSystem::DragonSceneType::ArenaScene) return true;
  if (source.charater != EBattleUnitCharacter::Player) return false;
  return damageInfoShowType == 0 || (damageInfoShowType == 1 && !source.IsLitDragon());
}

void BulletSystem::AddHitEfffect(std::optional<Vec2> point, engine::Ref<engine::Object> effect,
                                 const MemDragonMap& source, engine::Ref<MemDragonMap> target,
                                 const AttackInfo& attack) {
  auto* layer = bullet.Get();
  if (!layer) return;
  auto* scene = DragonSystem::Instance().dragonCtrl.Get();
  const auto overlay = scene ? scene->GetDragonUI(target) : nullptr;
  if (!point) {
    // With neither a point nor an overlay there is no place to show anything.
    if (!overlay) return;
    point = overlay->object().WorldPosition();
  }
  // An enemy that this hit has killed is gone already, with an effect of its own.
  if (effect && scene && scene->GetDragonMap(target))
    layer->GetFreeHitEffect(effect).SetWorldPosition({*point, 0});
  // Not tied to the check above, so a killing hit still gets its number; without an overlay it has
  // no face to avoid.
  if (ShowsNumber(source)) layer->ShowDamage(attack, *point, overlay ? &overlay->object() : nullptr);
}

FIELDS(BulletController, bulletUIRoot, bulletHitEffectRoot, damageParentNode, bulletDamagePb)
FIELDS(BulletDamageController, text, outline, criticalOutline, size, criticalSize, places)

}  // namespace VelGame
