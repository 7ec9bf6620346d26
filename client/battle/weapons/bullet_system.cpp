#include "client/battle/weapons/bullet_system.h"

#include "client/board/scene/dragon_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/core/common_utils.h"
#include "client/data/dragon_system.h"
#include "client/ui/ui_system.h"
#include "engine/system/preferences.h"
#include "engine/system/random.h"

namespace VelGame {

using engine::Ease, engine::Now, engine::Vec2, engine::Vec3;

// --- the layer ---

void BulletController::OnCreated() {
  BulletSystem::Instance().bullet = this;
  size_t index = 0;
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
  const size_t group = dragon.charater == EBattleUnitCharacter::NPC ? 0 : dragon.IsLitDragon() ? 1 : 2;
  return groups_[group]->object();
}
void BulletController::SetLitDragonBulletAlpha(float alpha) { groups_[1]->alpha = alpha; }

// All effects of a kind are seen equally long, so the one that was shown first is free first.
engine::Object& BulletController::GetFreeHitEffect(engine::Ref<engine::Object> effect) {
  constexpr double seconds = 0.3;
  auto& kind = effects_[effect.Identity()];
  if (kind.next >= kind.all.size()) kind.next = 0;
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
  if (freeDamage_.empty())
    return *engine::Clone(*bulletDamagePb, *damageParentNode).Find<BulletDamageController>();
  BulletDamageController& number = *freeDamage_.front();
  freeDamage_.erase(freeDamage_.begin());
  return number;
}
void BulletController::ShowDamage(const AttackInfo& attack, Vec2 screenPoint) {
  auto& random = engine::Random::Shared();
  auto& number = GetOneBulletDamage();
  const float up = float(attack.isCC ? random.Int(20, 60) : random.Int(-20, 20));
  const Vec3 aside(float(random.Int(-30, 30)), up, 0);
  engine::Object& object = number.object();
  object.SetPosition(damageParentNode->ToLocal({screenPoint, 0}) + aside);
  if (attack.isCC) object.SetAsLastSibling();
  number.SetDamageInfo(attack);
}
void BulletController::SetOneBulletDamage(BulletDamageController& number) {
  number.object().Hide();
  freeDamage_.push_back(number);
}

// --- a number ---

void BulletDamageController::SetDamageInfo(const AttackInfo& attack) {
  const double value = std::ceil(attack.isDotDamage ? attack.dotShowAttack : attack.finalAtt);
  constexpr double most = 9e18;
  text->text = CommonUtils::AbbreviateNumber1(int64_t(std::clamp(value, 0., most)));
  const auto layer = BulletSystem::Instance().bullet;
  startAnim(attack.isCC || (layer && layer->debugBulletHitCCEffect));
}
void BulletDamageController::startAnim(bool critical) {
  critical_ = critical;
  time_ = 0;
  start_ = object().Position();
  Pose();
  object().Show();
}

void BulletDamageController::OnFrame() {
  time_ += Now().delta;
  Pose();
  if (time_ >= (critical_ ? 1.3f : 1.35f)) AnimFinishCb();
}
void BulletDamageController::AnimFinishCb() {
  if (auto* layer = BulletSystem::Instance().bullet.Get()) layer->SetOneBulletDamage(*this);
}

// Written out instead of as tweens: a fight shows hundreds of them.
void BulletDamageController::Pose() {
  const auto part = [&](float start, float length, Ease ease) {
    return engine::Eased(ease, std::clamp((time_ - start) / length, 0.f, 1.f));
  };
  if (critical_) {  // bursts out, settles, stays, fades
    const float scale = 3 * part(0, 0.4f, Ease::inQuad);
    object().SetScale(std::lerp(scale, 1.5f, part(0.4f, 0.2f, Ease::outQuad)));
    text->colour = engine::Colour{1, 0.137f, 0, 1 - part(0.9f, 0.4f, Ease::inQuad)};
  } else {  // pops up, shrinks, and fades on its way up
    const float scale = 1.2f * part(0.1f, 0.3f, Ease::inQuad);
    object().SetScale(std::lerp(scale, 0.6f, part(0.4f, 0.15f, Ease::outQuad)));
    object().SetPosition(start_ + Vec3(0, 80 * part(0.55f, 0.8f, Ease::outQuad), 0));
    text->colour = engine::Colour{1, 1, 1, 1 - part(0.55f, 0.8f, Ease::inQuad)};
  }
  // The outline goes first: it would show through fading digits, and blot those behind them.
  text->outlineColour = (critical_ ? criticalOutline : outline).WithAlpha(std::pow(text->colour->a, 4.f));
}

// --- the service ---

void BulletSystem::Init() {
  dicKeyFire_ = {{"FFS", false}, {"HFS", false}, {"NFS", false}};
  damageInfoShowType = engine::Preferences::GetInt("DamageText", 1);
}

bool BulletSystem::DragonBullsetSpeedScaleChanged(const MemDragonMap& dragon) const {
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
  if (!point) {
    const auto overlay = scene ? scene->GetDragonUI(target) : nullptr;
    if (!overlay) return;
    point = overlay->object().WorldPosition();
  }
  // An enemy that this hit has killed is gone already, with an effect of its own.
  if (effect && scene && scene->GetDragonMap(target))
    layer->GetFreeHitEffect(effect).SetWorldPosition({*point, 0});
  if (ShowsNumber(source)) layer->ShowDamage(attack, *point);
}

FIELDS(BulletController, bulletUIRoot, bulletHitEffectRoot, damageParentNode, bulletDamagePb)
FIELDS(BulletDamageController, text, outline, criticalOutline)

}  // namespace VelGame
