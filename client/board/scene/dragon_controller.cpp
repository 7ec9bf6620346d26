// Which dragons stand in the scene, and what can be done with them.
#include "client/board/scene/dragon_controller.h"

#include "client/battle/scenes/fight_grids.h"
#include "client/battle/scenes/fight_scene.h"
#include "client/battle/scenes/track_system.h"
#include "client/battle/weapons/bullet_system.h"
#include "client/board/boosters/dark_filter_controller.h"
#include "client/board/drawer/btn_egg_controller.h"
#include "client/board/drawer/ui_merge_view.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/panel_dragon_map_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/core/sound_effect_controller.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/stages/panel_stroy_set_dragon_grid_controller.h"
#include "client/stages/story_set_scene.h"
#include "client/ui/ui_system.h"
#include "engine/system/random.h"

namespace VelGame {

using Side = EBattleUnitCharacter;
using Overlay = DragonController::Overlay;
using engine::Vec2;
using engine::Vec3;

void DragonController::OnStarted() {
  // The table that is live at this moment is the one listened to; without one no events are heard.
  table_ = MemGamePlay::live;
  if (table_) table_->AddListener(this, &DragonController::OnGamePlayEvent);
}

// --- finding ---

const DragonController::Standing* DragonController::Find(Dragon memData) const {
  // The result points into standing_ and holds only until an entry is added or erased, so don't
  // keep it across CreateDragonMap or DelDragonMap.
  for (auto& one : standing_)
    if (one.dragon.Identity() == memData.Identity()) return &one;
  return nullptr;
}
DragonController::Map DragonController::GetDragonMap(Dragon memData) const {
  const auto* found = Find(memData);
  return found ? found->map : nullptr;
}
Overlay DragonController::GetDragonUI(Dragon memData) const {
  const auto* found = Find(memData);
  return found ? found->ui : nullptr;
}

// --- making and removing ---

DragonController::Map DragonController::CreateDragonMap(Dragon memData) {
  const int32_t id = memData->stData->id();
  engine::Ref<engine::Object> original;
  // The id picks the template by remainder: with three templates, id 8 takes index 2. If original
  // stays empty, Create gets no replacement.
  if (!superDragonModels.empty() && !memData->IsLitDragon() && MemDragonMap::IsSupDragon(id))
    original = superDragonModels[size_t(id) % superDragonModels.size()];
  const Map map = DragonMapController::Create(id, *dragonMapRoot, original);
  if (memData->charater == Side::NPC) {
    map->initSkin(memData);
    map->SetNPCLayer();
  } else {
    map->InitData(memData);
    map->SetPlayerLayer();
  }
  // From here on Find knows the dragon. The overlay is still empty, and IsTarget refuses such an
  // entry until CreateDragonUI fills it in.
  standing_.push_back({memData, map, nullptr});
  return map;
}

DragonController::Map DragonController::CreateDragonMap(int32_t dragonID) {
  // Not entered in standing_, so the lookups, the targets and DelDragonMap don't know this model.
  const Map map = DragonMapController::Create(dragonID, object().SceneRoot());
  map->SetPlayerLayer();
  return map;
}

static void Remove(PanelDragonMapController& overlay) {
  overlay.SetTouch(false);  // out of the player's hand, if it is held
  engine::Destroy(overlay.object());
}

Overlay DragonController::CreateDragonUI(Dragon memData, Map dragonMap) {
  auto original = dragonMap->dragonUI;
  const bool isWaveEnemy =
      memData->charater != Side::Player && !memData->isBattleDragon && !memData->isArenaDragon;
  // The weapon's level counts from 1 and is clamped to the templates there are: with three, level
  // 5 takes index 2 and level 0 takes index 0. Wave enemies keep the plain overlay.
  if (const int32_t levels = int32_t(dragonMap->superDragonUI.size());
      levels > 0 && !isWaveEnemy && MemDragonMap::IsSupDragon(memData->stData->id()))
    original =
        dragonMap->superDragonUI[size_t(std::clamp(GetPlayerDragonUIIdx(memData, levels), 1, levels) - 1)];
  const Overlay overlay = engine::Clone(*original, *dragonUIRoot).Find<PanelDragonMapController>();
  // The new overlay replaces the former one in the entry before that is removed, so a dragon
  // doesn't keep two. For a dragon that isn't in standing_ the overlay is made but not recorded.
  for (auto& one : standing_)
    if (one.dragon == memData)
      if (const auto former = std::exchange(one.ui, overlay)) Remove(*former);
  // Init comes first, as it gives the overlay its record and model; ResetPosByDragonMap then
  // places it by that model.
  overlay->Init(memData, dragonMap, this);
  overlay->SetTouch(true);
  overlay->isCanMerge = memData->IsLitDragon();
  overlay->ResetPosByDragonMap();
  return overlay;
}

DragonController::Standing DragonController::CreateDragon(Dragon memData) {
  const Map map = CreateDragonMap(memData);
  // The record's y is the scene's z, and the height stays that of the model. This must come before
  // the overlay is made, since the overlay takes its position from the model.
  map->object().SetPosition({memData->x, map->object().Position().y, memData->y});
  const Overlay overlay = CreateDragonUI(memData, map);
  UpdateListDragonBulletA();
  return {memData, map, overlay};
}

void DragonController::DelDragonMap(Dragon memData) {
  // A record without objects in the scene, such as a board card, still goes through the rest: the
  // drawer drops its view and the record is deleted.
  if (!memData) return;
  if (const auto* found = Find(memData)) {
    if (found->map) engine::Destroy(found->map->object());
    if (found->ui) Remove(*found->ui);
    // The index is worked out from the pointer that Find returned, so nothing may change standing_
    // between the two.
    standing_.erase(standing_.begin() + (found - standing_.data()));
  }
  if (const auto scene = GamePlayScene::Instance; memData->isMergeDragon && scene && scene->uiMergeView)
    scene->uiMergeView->DelMergeDragonObj(memData);
  // Comes after the steps above, which still need the record to find its objects and its view.
  memData->Delete();
  UpdateListDragonBulletA();
}

void DragonController::ReloadDragon(Dragon memData) {
  const auto* found = Find(memData);
  if (!found || !found->map) return;
  // Read before CreateDragonUI, which removes the old overlay and switches touch on for the new
  // one. An overlay that couldn't be touched would otherwise become touchable by a change of
  // weapon.
  const bool isTouch = found->ui && found->ui->IsTouch();
  const Overlay overlay = CreateDragonUI(memData, found->map);
  overlay->SetTouch(isTouch);
  overlay->isInitFire = isAllDragonFire;
}

DragonController::Map DragonController::CreateShowMSDragon(Dragon memData) {
  // Kept out of standing_: it can't be shot at, and DelDragonMap won't take it away.
  const Map map = DragonMapController::Create(memData->stData->id(), *dragonMapRoot);
  map->SetPlayerLayer();
  map->object().SetPosition({memData->x, map->object().Position().y, memData->y});
  return map;
}

void DragonController::MergeEffect(Map dragonMap) {
  dragonMap->Pop();
  if (!mergeEffect) return;
  // The effect is a child of the model and so moves with it; it is destroyed after one second.
  auto& effect = engine::Clone(*mergeEffect, dragonMap->object());
  effect.SetScale(dragonMap->mergeEffectSize);
  engine::Destroy(effect, 1);
}

// --- targets ---

// In the play scene and the story a shot may still be aimed at an enemy that has just died.
bool DragonController::IsTarget(const Standing& standing, Side bulletCharacter) const {
  using enum DragonSystem::DragonSceneType;
  // The searches hand out the overlay, so an entry without one can't be a target.
  if (!standing.dragon || !standing.ui) return false;
  const auto& dragon = *standing.dragon;
  if (dragon.charater != (bulletCharacter == Side::Player ? Side::NPC : Side::Player)) return false;
  const auto scene = DragonSystem::Instance().sceneType;
  // The dead are passed over for enemy shots in every scene, and for the player's shots in the
  // battle and the arena.
  const bool spares = bulletCharacter == Side::NPC || scene == BattleScene || scene == ArenaScene;
  return !spares || !dragon.GetIsDead();
}

Overlay DragonController::GetNearestDragon(float x, float y, Side bulletCharacter) const {
  Overlay nearest;
  // A negative value means that nothing has been found yet. At equal distance the dragon that came
  // first is kept.
  float best = -1;
  for (auto& one : standing_) {
    if (!IsTarget(one, bulletCharacter)) continue;
    const float distance = glm::distance(Vec2(x, y), Vec2(one.ui->object().WorldPosition()));
    if (best >= 0 && distance >= best) continue;
    best = distance;
    nearest = one.ui;
  }
  return nearest;
}
Overlay DragonController::GetRandomDragon(Side bulletCharacter) const {
  // Draws with repetition, as many times as there are dragons, so it can miss a target that
  // exists: with one target among four dragons all draws fail in about 32 of 100 calls. An empty
  // list gives null at once.
  for (size_t i = 0; i < standing_.size(); ++i) {
    const auto& drawn = standing_[size_t(engine::Random::Shared().Int(0, int(standing_.size())))];
    if (IsTarget(drawn, bulletCharacter)) return drawn.ui;
  }
  return nullptr;
}
std::vector<Overlay> DragonController::GetAllEnemyDragon(Side bulletCharacter) const {
  std::vector<Overlay> all;
  for (auto& one : standing_)
    if (IsTarget(one, bulletCharacter)) all.push_back(one.ui);
  return all;
}
// The list belongs to the table, so the pointer must not outlive it. For the player it holds the
// super dragons alone; null means that there is no list to look at, which callers must expect.
const MemGamePlay::DragonList* DragonController::GetAllCampDragonMap(Side character) const {
  const auto table = MemGamePlay::live;  // a scene's first dragons ask before this has started
  if (!table || table->memType == MemGamePlay::MemGamePlayType::StorySetScene) return nullptr;
  if (character == Side::NPC) return &table->npcDragonList;
  return character == Side::Player ? &table->playerSupDragonList : nullptr;
}

// --- for all ---

void DragonController::SetDragonFire(bool isOpen) {
  // Remembered because overlays made later by ReloadDragon, ResetStageSupDragon or
  // InitVirtualDragonUI take their firing state from it.
  isAllDragonFire = isOpen;
  for (auto& one : standing_)
    if (one.ui) {
      one.ui->isInitFire = isOpen;  // one that was made in this frame has yet to start
      one.ui->SetFirePoint(isOpen, isOpen);
    }
}
void DragonController::SetDragonLRMove() {
  for (auto& one : standing_)
    if (one.ui) one.ui->SetDragonLRMove();
}
// The more super dragons fight, the fainter are the little ones' bullets.
void DragonController::UpdateListDragonBulletA() {
  static constexpr float bulletAList[] = {1, 0.8f, 0.4f, 0.25f, 0.2f, 0.1f};
  const auto table = MemGamePlay::live;
  if (!table || table->memType == MemGamePlay::MemGamePlayType::StorySetScene) return;
  // None counts as one, and more than six count as six: one dragon gives 1, three give 0.4, six or
  // more give 0.1.
  const size_t dragons = std::max<size_t>(table->playerSupDragonList.size(), 1);
  SetLitDragonBulletA(bulletAList[std::min(dragons, std::size(bulletAList)) - 1]);
}
void DragonController::SetLitDragonBulletA(float a) {
  if (const auto layer = BulletSystem::Instance().bullet) layer->SetLitDragonBulletAlpha(a);
}
std::shared_ptr<TrackEngine> DragonController::StartTrack(const std::string& track, int32_t endPoint,
                                                          Vec2& start) {
  return TrackSystem::Instance().StartTrack(track, endPoint, start);
}
int32_t DragonController::GetPlayerDragonUIIdx(Dragon memData, int32_t maxUiIdx) const {
  const auto drawer = GamePlayScene::Instance ? GamePlayScene::Instance->uiMergeView : nullptr;
  // The debug level wins while the egg's debug mode is on; -1 stands for not set. The story uses
  // the highest level, and elsewhere the player's data decides. The result may lie outside the
  // templates, which is why CreateDragonUI clamps it.
  if (memData->debugUIIdx != -1 && drawer && drawer->btnEgg && drawer->btnEgg->isEggDebug)
    return memData->debugUIIdx;
  if (DragonSystem::Instance().sceneType == DragonSystem::DragonSceneType::StorySetScene) return maxUiIdx;
  return DataSystem::Instance().GetDragonWeaponSkillLv(memData->stData->id(), memData->nowBreakLv);
}

// --- for one ---

void DragonController::SetDragonColorA(Dragon memData, float a) {
  // A dragon that has no model here is passed over, so callers needn't ask first.
  if (const auto map = GetDragonMap(memData)) map->SetColorA(a);
}
void DragonController::SetCollider(Dragon memData, bool isCollider) {
  if (const auto overlay = GetDragonUI(memData)) overlay->SetCollider(isCollider);
}
void DragonController::SetFirePoint(Dragon memData, bool isFire) {
  if (const auto overlay = GetDragonUI(memData)) overlay->SetFirePoint(isFire, false);
}
void DragonController::DamageEffect(Dragon memData) {
  if (const auto map = GetDragonMap(memData)) map->DamageEffect(memData);
}
void DragonController::NPCDragonDieEffect(Dragon memData) {
  const auto map = GetDragonMap(memData);
  if (!map) return;
  if (map->dragonDieEffect) {
    // Hung on the root and not on the model, so the effect plays out its two seconds even if the
    // dead dragon is removed meanwhile.
    auto& effect = engine::Clone(*map->dragonDieEffect, *dragonMapRoot);
    effect.SetWorldPosition(map->object().WorldPosition());
    engine::Destroy(effect, 2);
  }
  if (!deathClip.empty()) SoundEffectController::PlaySound(deathClip);
}

// A copy of a board card fights in the formation and is a little larger there.
void DragonController::InitVirtualDragonUI(Overlay overlay) {
  // Needs the play scene, whose formation area bounds the dragging of the copy.
  overlay->dragonArea->Find<DragController>()->limitArea = GamePlayScene::Instance->supDragonMoveArea;
  overlay->isInitFire = isAllDragonFire;
  overlay->isCanMerge = false;
  const float factor = overlay->MemData->stData->step() > 6 ? 1.05f : 1.1f;
  // The model and its touch area grow by the same factor and so still fit each other. The factor
  // multiplies the present scale, so a second call would enlarge them again: 1.1 * 1.1 = 1.21.
  for (const engine::Ref<engine::Object> part :
       {engine::Ref<engine::Object>(overlay->DragonMap->object()), overlay->dragonArea})
    part->SetScale(part->Scale() * factor);
}

// A ring around every dragon that this one can be merged with.
void DragonController::ShowDragonCircle(Dragon memData) {
  for (auto& one : standing_) {
    // The dragon itself gets no ring, nor do the copies in the formation, whose isCanMerge is off.
    if (!one.ui || !one.dragon || one.dragon == memData || !one.ui->isCanMerge) continue;
    if (one.dragon->stData->id() != memData->stData->id()) continue;
    // HideDragonCircle finds the rings by this name, so the two must agree.
    auto& circle = one.ui->GetNonRotateObj().AddChild("MarginCircle");
    auto& image = circle.Add<engine::Image>();
    image.sprite = dragonMarginCircle;
    // Otherwise the ring could catch touches that are meant for the dragon.
    image.takesHits = false;
    image.SetNativeSize();
    engine::Sequence breath(image);
    breath.Append(engine::ScaleTo(circle, 1.08f, 0.4f)).Append(engine::ScaleTo(circle, 1, 0.4f)).Loops(-1);
  }
}
void DragonController::HideDragonCircle(Dragon memData) {
  for (auto& one : standing_) {
    // Compares the id alone and not isCanMerge, so a ring also goes when its dragon has stopped
    // being mergeable since it was shown.
    if (!one.ui || !one.dragon || one.dragon->stData->id() != memData->stData->id()) continue;
    for (auto& child : one.ui->GetNonRotateObj().Children())
      if (child->name == "MarginCircle") engine::Destroy(*child);
  }
}

void DragonController::SetDragonAboveFilter(Dragon memData) {
  if (const auto map = GetDragonMap(memData)) map->SetTopLayer();
}
void DragonController::ResetDragonAboveFilter(Dragon memData) {
  if (const auto map = GetDragonMap(memData)) map->SetPlayerLayer();
}

void DragonController::UpdateTouchDragon(float x, float y, int32_t dragonID) {
  const bool isLittle = MemDragonMap::IsLitDragon(dragonID);
  // The model is made at the first call and later calls move it. Another dragonID doesn't change
  // the model, so DelTouchDragon must come before a different card is shown.
  if (!touchDragon_) {
    touchDragon_ = CreateDragonMap(dragonID);
    touchDragon_->SetTopLayer();
    touchDragon_->object().SetScale(dragonID > 6 ? 1.5f : 1.2f);
  }
  const auto canvas = UISystem::Instance().UICanvas;
  // The lift is in design pixels and follows the canvas: 80 at a scale of 0.5 raises a little
  // dragon by 40.
  touchDragon_->PlaceUnder({x, y + (isLittle ? 80 : 120) * (canvas ? canvas->Scale().x : 1)});
}
void DragonController::DelTouchDragon() {
  if (touchDragon_) engine::Destroy(touchDragon_->object());
  // Cleared so that the next UpdateTouchDragon makes a new model.
  touchDragon_ = nullptr;
}

// --- filling a scene ---

void DragonController::InitDragon() {
  const auto& scene = *GamePlayScene::Instance;
  for (auto& dragon : scene.memData->playerLitDragonList) CreateDragon(dragon);
  for (auto& dragon : scene.memData->playerSupDragonList) CreateDragon(dragon);
  for (auto& copy : scene.memData->playerVLitDragonList) InitVirtualDragonUI(CreateDragon(copy).ui);
  // Comes after the loops, when the super dragons have their models and overlays.
  scene.supDragonGrid->InitSupDragonPos();
}
void DragonController::InitBattleDragon() {
  const auto& scene = *FightScene::live;
  // Dragons that already stand are skipped, so a repeated call adds just the new ones and doesn't
  // double the others.
  for (auto* side : {&scene.memData->playerDragonList, &scene.memData->npcDragonList})
    for (auto& dragon : *side)
      if (!Find(dragon)) CreateDragon(dragon);
  scene.playerDragonGrid->InitSupDragonPos();
  scene.npcDragonGrid->InitSupDragonPos();
}
void DragonController::InitStroySetDragon() { StorySetScene::Instance->supDragonGrid->InitSupDragonPos(); }
void DragonController::ResetStageSupDragon() {
  const auto& scene = *GamePlayScene::Instance;
  // CreateDragon doesn't look for an existing entry, so these dragons must not be standing any
  // more, or they would be entered twice. It also leaves isInitFire alone, which is therefore set
  // here.
  for (auto& dragon : scene.memData->playerSupDragonList)
    CreateDragon(dragon).ui->isInitFire = isAllDragonFire;
  scene.supDragonGrid->InitSupDragonPos();
}

FIELDS(DragonController, superDragonModels, dragonMapRoot, dragonUIRoot, mergeEffect, randomEffect,
       dragonIndicator, dragonBloodBar, bossBloodBar, dragonMarginCircle, darkFilterController,
       playEnterDragonTransform, deathClip, mergeClip, mergeClip2, eggClip, supDragonEffectClip)

}  // namespace VelGame
