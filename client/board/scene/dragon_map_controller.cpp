/*
 * Gives a dragon its visible body: clones it, dresses it by its data, and then tints, scales,
 * animates and places it. Create sets only the mesh, so InitData or initSkin has to follow; both
 * go through JoinFight for stance, aura and effect size. Growth by step is kept on dragonFBX,
 * while lifting and popping scale body, so neither overwrites the other. The panel at the end
 * shows a dragon's name, power and health, and follows the health by listening to its data.
 */
#include "client/board/scene/dragon_map_controller.h"

#include "client/battle/weapons/skill_controller.h"
#include "client/board/scene/dragon_marks.h"
#include "client/board/scenery/scene_effects.h"
#include "client/config/cfg_mgr.h"
#include "client/core/common_utils.h"
#include "client/core/game_cfg.h"
#include "client/data/dragon_formula.h"
#include "client/data/mem_dragon_map.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

engine::Ref<DragonMapController> DragonMapController::Create(int32_t dragonID, engine::Object& parent,
                                                             engine::Ref<engine::Object> original) {
  constexpr int32_t bossBody = 3;
  // The id must have a record, since it is read without a check. The body type is asked before the
  // id, so a boss gets the boss template whatever its id says. A given original replaces the
  // template, but not the mesh.
  const auto record = CfgMgr::GetRecordById<Config::dragon_map>(dragonID);
  const char* kind = record->npcbodytype() == bossBody     ? "board/dragon/boss"
                     : MemDragonMap::IsLitDragon(dragonID) ? "board/dragon/little"
                     : MemDragonMap::IsSupDragon(dragonID) ? "board/dragon/super"
                                                           : "board/dragon/enemy";
  const auto made =
      engine::Clone(original ? *original : *engine::Template(kind), parent).Find<DragonMapController>();
  made->skinRanderer->SetMesh(record->file_name());
  return made;
}

void DragonMapController::InitData(engine::Ref<MemDragonMap> memData) {
  JoinFight(*memData, "aim");
  if (!memData->IsLitDragon() || !memData->stData) return;
  const int32_t step = memData->stData->step();
  if (step + 1 == GameCfg::MaxDragonStep) return;  // the last step's model is large enough
  // Step 1 adds nothing, step 5 adds 0.06. The sum starts from the present scale, so a second call
  // on the same body would enlarge it again.
  dragonFBX->SetScale(dragonFBX->Scale().x + float(step - 1) * 0.015f);
}
// The root looks where the dragon fires: an enemy's turns round.
void DragonMapController::initSkin(engine::Ref<MemDragonMap> memData) {
  object().SetRotation({0, 180, 0});
  dragonFBX->SetRotation(engine::Vec3(0));
  skinRanderer->skin = memData->dragonSkin;
  JoinFight(*memData, "face");
}
void DragonMapController::JoinFight(const MemDragonMap& dragon, const std::string& stance) {
  skinRanderer->RestIn(stance);
  if (!dragon.stData) return;
  constexpr float first = 0.7f, eachStep = 0.11f, super = 1.9f;
  // Step 1 gives 0.81 and step 10 gives 1.8, against 1.9 for a super dragon.
  mergeEffectSize = dragon.IsLitDragon() ? first + eachStep * float(dragon.stData->step()) : super;
  // Quality counts from 1, so quality 1 takes the first aura. Quality 0 becomes a huge index
  // through the cast and fails the range test, which means no aura.
  if (const auto quality = size_t(dragon.stData->quality() - 1); quality < auras.size())
    engine::Clone(*auras[quality], object()).Find<DragonAura>()->model = skinRanderer;
}

// Sets the tint back to white as well, not just the alpha.
void DragonMapController::SetColorA(float alpha) { skinRanderer->colour = engine::Colour{1, 1, 1, alpha}; }

void DragonMapController::DamageEffect(engine::Ref<MemDragonMap> memData) {
  if (memData->GetIsDead()) return;
  SetColorA(1);
  // A new hit during the flash starts the same sequence over; a second one would compete with it
  // for the colour.
  if (seqDamageEffect_) return seqDamageEffect_->Restart();
  const auto fadeTo = [this](float light) {
    return engine::Change<engine::Colour>(
        object(), [skin = skinRanderer] { return skin->colour; },
        [skin = skinRanderer](engine::Colour colour) { skin->colour = colour; }, {light, light, light, 1},
        0.25f);
  };
  seqDamageEffect_.emplace(this);
  // The flash takes half a second and ends at full alpha. A dragon that died meanwhile would look
  // alive again, so its state is read once more at the end.
  seqDamageEffect_->Append(fadeTo(2.5f)).Append(fadeTo(1)).Call([this, memData] {
    SetColorA(memData && memData->GetIsDead() ? deathEffectA : 1);
  });
}

void DragonMapController::Lift(bool isUp) {
  skinRanderer->PlayFromAnywhere(isUp ? "face" : "aim");
  // The former tween must stop first, or both would set the scale of body. Pop shares the handle
  // for the same reason.
  lift_.Kill();
  lift_ = engine::ScaleTo(body, isUp ? 1.25f : 1, 0.15f).With(engine::Ease::outBack);
}
void DragonMapController::Pop() {
  body->SetScale(0.4f);
  lift_.Kill();
  lift_ = engine::ScaleTo(body, 1, 0.35f).With(engine::Ease::outBack);
}

// --- movements ---

void DragonMapController::PlayAnimation(const std::string& aniName) { skinRanderer->Play(aniName); }
void DragonMapController::PlayFromStart(const std::string& aniName) {
  // This component would begin the clip at a random frame. It stays off afterwards.
  if (const auto random = dragonFBX->Find<AnimatorRandomBeginFrame>()) random->SetEnabled(false);
  PlayAnimation(aniName);
}
void DragonMapController::PlayIdie() { idle_ = Start(IE_PlayIdie()); }
engine::Routine DragonMapController::IE_PlayIdie() {
  while (true) {
    PlayAnimation("idle_wait");
    co_await engine::Seconds(60);
  }
}
void DragonMapController::PlayFly() {
  // Otherwise the idle routine, which sets its clip anew every 60 seconds, would break into the
  // flight.
  idle_.Stop();
  PlayAnimation("fly");
}
void DragonMapController::PlayFlyBack(float waitTime) { Start(IE_PlayFlyBack(waitTime)); }
engine::Routine DragonMapController::IE_PlayFlyBack(float waitTime) {
  co_await engine::Seconds(waitTime);
  PlayAnimation("flyback");
}

// --- its place ---

static void ToLayer(engine::Object& object, std::string_view layer) {
  LayerUtils::SetLayerRecusively(object, layer);
}
void DragonMapController::SetTopLayer() { ToLayer(object(), "TopDragonMap"); }
void DragonMapController::SetPlayerLayer() { ToLayer(object(), "DragonPlayer"); }
void DragonMapController::SetNPCLayer() { ToLayer(object(), "DragonNPC"); }

engine::Vec3 DragonMapController::MeshCenter() const {
  const auto centre = object().Child("CenterPos");
  return centre ? centre->Position() : engine::Vec3(0);
}
void DragonMapController::PlaceUnder(engine::Vec2 screenPoint) {
  const auto& ui = UISystem::Instance();
  // Puts the middle of the model under the point, not its root: with the centre at height 1 the
  // root goes 1 lower. Without a CenterPos child the offset is zero and the root itself is placed.
  object().SetWorldPosition(ui.UIAnchoredPos2Scene(engine::Vec3(screenPoint, 0), ui.dragonCameraHeight) -
                            MeshCenter());
}

// --- the panel of a held dragon ---

void DragonIndicator::InitData(engine::Ref<MemDragonMap> dragonData) {
  memData_ = dragonData;
  maxHp_ = dragonData->nowMaxHp;
  dragonName->text = dragonData->dragonName;
  dragonPower->text = CommonUtils::SplitStringWithComma(double(DragonFormula::GetDragonPower(*dragonData)));
  // 50 of 200 fills a quarter of the bar; a maximum of 0 leaves it empty, with no division. The
  // maximum is kept from this moment and later updates are measured against it.
  SetPercent(maxHp_ > 0 ? float(dragonData->nowHp) / float(maxHp_) : 0);
  dragonData->AddListener(this, &DragonIndicator::OnGameEvent);
}
void DragonIndicator::OnGameEvent(EEventType type, const GEventArg& arg) {
  if (type == EEventType::ReliveDragon) SetPercent(1);
  if (const auto* hp = arg.Get<int64_t>(0); hp && type == EEventType::UpdateHp)
    SetPercent(maxHp_ > 0 ? float(*hp) / float(maxHp_) : 0);
}

FIELDS(DragonMapController, body, dragonFBX, skinRanderer, dragonUI, dragonDieEffect, auras, superDragonUI,
       characterSkillController, beliefSkillController)
FIELDS(DragonIndicator, dragonName, dragonPower, bloodBar)

}  // namespace VelGame
