/*
 * Keeps a dragon's overlay on the canvas and its model in the scene together, and turns a finger's
 * drag into a new place, a swap or a merge. Init has to come first, since almost everything else
 * reads MemData. After that OnStep brings the two together in each physics step, one leading and
 * the other following. SetTouch connects the handle's events to the drag methods: a start lifts
 * the dragon, moves carry it and light the cell it would take, and an end clears the display
 * through LetGo before the drop is decided.
 */
#include "client/board/scene/panel_dragon_map_controller.h"

#include "client/battle/scenes/fight_grids.h"
#include "client/battle/scenes/fight_scene.h"
#include "client/battle/ui/dragon_blood_bar.h"
#include "client/battle/weapons/fire_point_controller.h"
#include "client/battle/weapons/skill_controller.h"
#include "client/board/boosters/dark_filter_controller.h"
#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/board/scene/grid_controller.h"
#include "client/board/scene/panel_sup_dragon_grid_controller.h"
#include "client/core/common_utils.h"
#include "client/core/game_cfg.h"
#include "client/data/data_system.h"
#include "client/data/dragon_system.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"

namespace VelGame {

using engine::Vec2;
using engine::Vec3;

// Turns canvas lengths into world lengths: at a canvas scale of 0.5 a length of 150 becomes 75.
// Without a canvas lengths stay as they are.
static float CanvasFactor() {
  const auto canvas = UISystem::Instance().UICanvas;
  return canvas ? canvas->Scale().x : 1;
}

// --- making it ---

engine::Ref<DragController> PanelDragonMapController::Handle() const {
  // Looked up anew at each call and used by the callers without a check, so dragonArea has to
  // carry a DragController.
  return dragonArea->Find<DragController>();
}

void PanelDragonMapController::Init(engine::Ref<MemDragonMap> memData,
                                    engine::Ref<DragonMapController> dragonMap,
                                    engine::Ref<VelGame::DragonController> dragonController) {
  MemData = memData;
  DragonMap = dragonMap;
  DragonController = dragonController;
  // The skills are clones below this overlay, so the model's own stay untouched; one the model
  // lacks stays null. This has to precede InitFirePoint, which initialises both.
  if (debugOpenSkill) {
    const auto copy = [this](auto skill) { return skill ? engine::Clone(skill, object()) : nullptr; };
    characterSkillController = copy(DragonMap->characterSkillController);
    beliefSkillController = copy(DragonMap->beliefSkillController);
  }
  const bool isEnemy = MemData->charater == EBattleUnitCharacter::NPC, isLittle = MemData->IsLitDragon();
  // An enemy's model leads and its overlay follows; for the others the overlay leads, because that
  // is what a finger moves.
  posSynchType = isEnemy ? DragonMovePosSynch::Scene : DragonMovePosSynch::UI;
  LayerUtils::SetLayerRecusively(object(), isEnemy ? "NPCDragonRigidBody" : "PlayerDragonRigidBody");
  TagUtils::SetTagRecusively(object(), isEnemy ? GameTag::DragonNPC : GameTag::DragonPlayer);
  InitFirePoint();
  // Without an area the handle keeps the limit it already has.
  if (const auto area = MoveArea()) Handle()->limitArea = area;
  // Known from now on: a finger can take it before it has started.
  if (GamePlayScene::Instance) gridController_ = GamePlayScene::Instance->gridController;
  if (!isLittle) dragonArea->SetScale(2);
  InitBloodBar();
}

engine::Ref<engine::Object> PanelDragonMapController::MoveArea() const {
  // Generic, because the two scenes are of different types and share just the names of these two
  // members.
  const auto areaOf = [this](const auto& scene) {
    return MemData->IsLitDragon() ? scene.litDragonMoveArea : scene.supDragonMoveArea;
  };
  const bool isTower = DragonSystem::Instance().sceneType == DragonSystem::DragonSceneType::BattleScene;
  // In the tower only the player's own dragons get a limit.
  if (isTower && MemData->charater != EBattleUnitCharacter::Player) return nullptr;
  if (GamePlayScene::Instance) return areaOf(*GamePlayScene::Instance);
  if (FightScene::live) return areaOf(*FightScene::live);
  return nullptr;
}

void PanelDragonMapController::InitFirePoint() {
  constexpr int32_t bestWeapon = 9;  // above what any weapon has
  // The points are gathered after this call, so that those a weapon brings in below the overlay
  // are found, too.
  FirePointController::AddWeapon(*MemData, DragonController->GetPlayerDragonUIIdx(MemData, bestWeapon),
                                 object());
  bulletFirePointList = object().FindAllBelow<BulletFirePointController>(true);
  firePointList = object().FindAllBelow<FirePointController>(true);
  // The search for FirePointController also finds the bullet points derived from it. Taken out
  // here, they get no Init below and are not reached by SetFirePoint or TurnWithModel.
  std::erase_if(firePointList,
                [](auto& point) { return dynamic_cast<BulletFirePointController*>(point.Get()); });
  for (auto& point : firePointList) point->Init(MemData, this);
  for (const auto skill : {characterSkillController, beliefSkillController})
    if (skill) skill->Init(MemData, this);
}

// Over an enemy, below one's own dragon, and higher over a boss.
void PanelDragonMapController::InitBloodBar() {
  constexpr int32_t bossBody = 3;
  const bool isBoss = MemData->stData->npcbodytype() == bossBody;
  const auto bar = isBoss ? DragonController->bossBloodBar : DragonController->dragonBloodBar;
  if (!bar) return;
  // Hung below the upright child, so the bar doesn't tilt when the overlay turns.
  auto& made = engine::Clone(*bar, GetNonRotateObj());
  // A multiple of half the overlay's height. At a height of 200 the bar sits at 180 for a boss, at
  // 120 for another enemy and at -120 for the rest.
  const float side = isBoss ? 1.8f : MemData->charater == EBattleUnitCharacter::NPC ? 1.2f : -1.2f;
  made.SetPosition({0, rect().Height() / 2 * side, 0});
  made.Find<DragonBloodBar>()->init(this);
}

// Made at the first request and then shared by the blood bar and the indicator.
engine::Object& PanelDragonMapController::GetNonRotateObj() {
  if (!nonRotateObj_) {
    nonRotateObj_ = object().AddChild("NonRotateObj");
    nonRotateObj_->Need<engine::Rect>();
  }
  return *nonRotateObj_;
}

void PanelDragonMapController::OnStarted() {
  Handle()->onUpdateFixPos.Add(this, &PanelDragonMapController::OnFixPos);
  if (!isInit) ResetPosByDragonMap();
  const bool hasFallen = MemData->GetIsDead();  // and has a new overlay: it stays down
  SetFirePoint(isInitFire && !hasFallen, false);
  // Only ever switches off: the collider of a living dragon is left as it is.
  if (hasFallen) SetCollider(false);
  // Lifts the dragon above the finger that would cover it. A zero offset counts as not set; with a
  // world scale and a canvas factor of 0.5 each, the 80 of a little dragon becomes 20.
  if (dragOffset == Vec2(0) && MemData->charater == EBattleUnitCharacter::Player)
    dragOffset = Vec2(0, MemData->IsLitDragon() ? 80 : 120) * object().WorldScale().x * CanvasFactor();
}

// --- switches ---

void PanelDragonMapController::SetFirePoint(bool isOpen, bool resetFirePoint) {
  // isOpenFire holds back the fire points alone; the skills follow isOpen.
  for (auto& point : firePointList) point->SetFireState(isOpen && isOpenFire, resetFirePoint);
  for (const auto skill : {characterSkillController, beliefSkillController})
    if (skill) skill->SetUpdateState(isOpen);
}

void PanelDragonMapController::SetTouch(bool isTouch) {
  // Makes repeated calls harmless: PushGrid asks for touch again and again, and the listeners
  // below must not be renewed in the middle of a drag.
  if (isTouch_ == isTouch) return;
  isTouch_ = isTouch;
  // Reached when touch is taken away during a drag. GridId changes at a drop, not while dragging,
  // so it still names the slot the dragon came from.
  if (isHeld_) {
    LetGo();
    if (IsOnSceneGrid()) SetUIPos(gridController_->GetPosByGridId(MemData->GridId));
  }
  dragonArea->SetActive(isTouch);
  auto& handle = *Handle();
  // Clears these three events of all listeners, including any that others have added.
  handle.onBeginDrag.RemoveAll();
  handle.dragEvent.RemoveAll();
  handle.endDragEvent.RemoveAll();
  if (!isTouch) return;
  handle.onBeginDrag.Add(this, &PanelDragonMapController::DragStartSceneDragon);
  handle.dragEvent.Add(this, &PanelDragonMapController::DragSceneDragon);
  handle.endDragEvent.Add(this, &PanelDragonMapController::DragEndSceneDragon);
  handle.IsUpdateLimitArea = true;
}

void PanelDragonMapController::SetCollider(bool isCollider) {
  if (const auto shape = object().Find<engine::Body>()) shape->SetEnabled(isCollider && isOpenCollider);
}
void PanelDragonMapController::VirualMark(bool isShow) {
  if (virMark) virMark->SetActive(isShow);
}

// --- overlay and model ---

void PanelDragonMapController::SetUIPos(Vec3 screenPos) {
  object().SetWorldPosition({screenPos.x, screenPos.y, 0});
  // While this part is disabled the overlay moves alone and the model stays where it is.
  if (DragonMap && IsEnabled()) DragonMap->PlaceUnder(Vec2(screenPos));
}
void PanelDragonMapController::ResetPosByDragonMap() {
  const auto parent = object().Parent();
  // The place is relative to the parent, hence SetPosition and not SetWorldPosition.
  const Vec2 place = UISystem::Instance().Scene2UIAnchoredPos(DragonMap->object(), parent);
  object().SetPosition(Vec3(place, 0));
  FixedUpdateDragonObjectPos();
}

void PanelDragonMapController::FixedUpdateDragonObjectPos() {
  if (!DragonMap) return;
  if (posSynchType == DragonMovePosSynch::UI)
    DragonMap->PlaceUnder(Vec2(object().WorldPosition()));
  else
    object().SetPosition(
        Vec3(UISystem::Instance().Scene2UIAnchoredPos(DragonMap->object(), object().Parent()), 0));
}

void PanelDragonMapController::TurnWithModel() {
  if (!DragonMap) return;
  const Vec3 turn = DragonMap->object().WorldRotation();
  // The model turns about y, the canvas about z, and in the opposite sense: a model at y = 30
  // gives the overlay z = -30 and its fire points an angle of -30.
  object().SetWorldRotation({turn.x, turn.z, -turn.y});
  // Has to follow the turn of the overlay, which carries this child along.
  if (nonRotateObj_) nonRotateObj_->SetWorldRotation(Vec3(0));
  for (auto& point : firePointList) point->SetFireAngle(-turn.y);
}

void PanelDragonMapController::OnStep() {
  FixedUpdateDragonObjectPos();
  TurnWithModel();
  // Counts how long the dragon has been held, so that a short touch shows no indicator. With steps
  // of 0.02 seconds the 18th one, at 0.36, passes the limit.
  if (touchTimeForIndicator_ >= 0) {
    constexpr float maxTouchTimeForDrak = 0.35f;
    touchTimeForIndicator_ += engine::World::stepLength;
    if (touchTimeForIndicator_ > maxTouchTimeForDrak && !dragonIndicator_) ShowIndicator();
  }
}

// An enemy that has arrived sways from side to side.
void PanelDragonMapController::SetDragonLRMove() {
  if (MemData->charater != EBattleUnitCharacter::NPC || !DragonMap) return;
  // An earlier sway has to end first, or two sequences would pull at the same model.
  sway_.Kill();
  const engine::Ref<engine::Object> model = DragonMap->object();
  const float x = model->Position().x;
  sway_ = engine::Sequence(this);
  sway_.Interval(1);
  // From x = 2 it goes to 2.1, 2, 1.9 and back to 2, a second for each leg. Ending where it began
  // lets the next round start without a jump.
  for (const float to : {x + 0.1f, x, x - 0.1f, x}) sway_.Append(MoveWorldTo(model, engine::Axis::x, to, 1));
  sway_.Loops(-1);
}

// --- a drag ---

// Copies of board cards stand in a cell of the formation, whatever their step.
bool PanelDragonMapController::IsOnSceneGrid() const {
  // gridController_ is taken from the play scene, so this is false wherever there is none.
  return gridController_ && MemData->IsLitDragon() && !MemData->isVStageLitDragon && MemData->GridId >= 0;
}

void PanelDragonMapController::ShowIndicator() {
  // Stops the count even when there is no template to clone; otherwise OnStep would come back here
  // in every further step of the drag.
  touchTimeForIndicator_ = -1;
  if (!DragonController->dragonIndicator) return;
  dragonIndicator_ = engine::Clone(*DragonController->dragonIndicator, GetNonRotateObj());
  dragonIndicator_->Find<DragonIndicator>()->InitData(MemData);
  dragonIndicator_->Need<engine::CanvasGroup>().alpha = 0;
  engine::Fade(dragonIndicator_, 1, 0.5f);
}

void PanelDragonMapController::DragStartSceneDragon() {
  touchTimeForIndicator_ = 0;
  isHeld_ = true;
  if (IsOnSceneGrid()) {
    gridController_->StartShowGird();
    gridController_->ShowOneGrid(MemData->GridId);
    DragonController->ShowDragonCircle(MemData);
  }
  // SupDragonGridBase::LastSupDragonPos skips the dragon named here. Without this the formation
  // would pull it back to its cell in every frame of the drag.
  DragonController->CurrTouchDragonData = MemData;
  DragonController->SetDragonAboveFilter(MemData);
  if (DragonMap) DragonMap->Lift(true);
  if (FightScene::live) FightScene::live->playerDragonGrid->SetAllGridState(true);
}

void PanelDragonMapController::DragSceneDragon(engine::PointerEvent& event) {
  // The handle corrects the place before it is used, so the overlay may end up elsewhere than
  // finger plus offset.
  SetUIPos(Vec3(Handle()->FixPos(event.position + dragOffset), 0));
  if (IsOnSceneGrid()) {
    const Vec3 here = object().WorldPosition();
    gridController_->ShowOneGrid(gridController_->GetNearestPos(here.x, here.y, MemData->GridId));
  }
  if (guideMoveDragon)
    guideMoveDragon->SendEvent(EEventType::GuideMoveDragon, engine::Ref<PanelDragonMapController>(this));
  if (DragonSystem::Instance().sceneType == DragonSystem::DragonSceneType::PlayScene)
    GamePlayScene::Instance->supDragonGrid->CheckGrid(object(), -Vec3(dragOffset, 0));
}

// Shared by the end of a drag and by SetTouch(false). It clears what the drag has shown and leaves
// GridId alone; where the dragon goes is up to the caller.
void PanelDragonMapController::LetGo() {
  isHeld_ = false;
  touchTimeForIndicator_ = -1;
  DragonController->ResetDragonAboveFilter(MemData);
  if (const auto dark = DragonController->darkFilterController; dark && dark->showDrakFilterState())
    dark->StopDraken();
  if (dragonIndicator_) {
    engine::Fade(dragonIndicator_, 0, 0.25f);
    engine::Destroy(dragonIndicator_, 0.25f);
    // Forgotten at once, though it is still fading, so that a new drag within the quarter second
    // can show its own indicator.
    dragonIndicator_ = nullptr;
  }
  if (gridController_) gridController_->StopShowGrid();
  if (GamePlayScene::Instance) GamePlayScene::Instance->supDragonGrid->ShowGrid(false);
  DragonController->HideDragonCircle(MemData);
  DragonController->CurrTouchDragonData = nullptr;
  if (DragonMap) DragonMap->Lift(false);
}

void PanelDragonMapController::DragEndSceneDragon(engine::PointerEvent& event) {
  // Comes before the drop, which may merge the dragon away.
  LetGo();
  if (FightScene::live)
    DropInBattle();
  else if (GamePlayScene::Instance && DropInPlayScene(event))
    return;
  object().SetAsFirstSibling();  // beneath the others
}

// --- a drop ---

bool PanelDragonMapController::DropInPlayScene(engine::PointerEvent& event) {
  const auto table = GamePlayScene::Instance->memData;
  const auto formation = GamePlayScene::Instance->supDragonGrid;
  const bool isCopy = table->IsVLitDragon(MemData);
  // Super dragons and copies try the formation first; other little dragons go straight to merging.
  if (!MemData->IsLitDragon() || isCopy) {
    // The nearest open cell however far away, and -1 only when there is none to take.
    const int32_t cell = formation->InRect(object().WorldPosition() - Vec3(dragOffset, 0));
    // False also when the dragon is dropped on its own cell; UpdateGrid then puts it back there.
    if (!formation->ChangeGrid(event, MemData, cell)) {
      if (cell >= 0) formation->UpdateGrid(MemData, cell);
      return true;
    }
    // A copy ends here even after a swap, while a super dragon that has swapped goes on and may
    // still merge.
    if (isCopy) return true;
  }
  // A refused merge is no end: the dragon then goes on to a slot like one that met no partner.
  if (const auto other = NearestEqual();
      other && table->MergeDragonEvent(MemData, other->MemData, Msg::EMDTNormal))
    return true;
  if (IsOnSceneGrid())
    DropOnSlot();
  else
    table->MoveDragonMap(DragonMap->object().WorldPosition(), MemData, -1);
  return false;
}

// The nearest dragon that this one may be merged with; none when all are too far away.
engine::Ref<PanelDragonMapController> PanelDragonMapController::NearestEqual() const {
  engine::Ref<PanelDragonMapController> nearest;
  if (!isCanMerge) return nearest;
  // Serves as limit and as best distance so far. With a canvas factor of 0.5 it starts at 75: of
  // dragons at 80, 60 and 40 the first is passed over, 60 is taken and then replaced by 40.
  float best = 150 * CanvasFactor();
  const Vec2 here(mergeArea->WorldPosition());
  for (auto& child : object().Parent()->Children()) {
    const auto other = child->Find<PanelDragonMapController>();
    if (!other || other.Get() == this || !other->isCanMerge || !other->MemData) continue;
    const auto& dragon = *other->MemData;
    // Leaves out dragons that are going or dead and those of another step, since only equal steps
    // are offered for a merge.
    if (dragon.toDel || dragon.foreverDead || dragon.stData->step() != MemData->stData->step()) continue;
    const float distance = glm::distance(here, Vec2(other->mergeArea->WorldPosition()));
    if (distance >= best) continue;
    best = distance;
    nearest = other;
  }
  return nearest;
}

void PanelDragonMapController::DropOnSlot() {
  const Vec3 here = object().WorldPosition();
  const int32_t old = MemData->GridId, slot = gridController_->GetNearestPos(here.x, here.y, old);
  if (slot != old) {
    // The old slot is released and the new one locked before GridId changes, so the board's slots
    // and the dragon's number agree afterwards.
    gridController_->ResetOnePosInGridState(old);
    gridController_->SetOnePosLock(slot);
    MemData->GridId = slot;
  }
  // Done for an unchanged slot as well, which brings the dragon back to its middle.
  SetUIPos(gridController_->GetPosByGridId(slot));
  // The last argument names the slot that was left: 3 after a move from 3 to 5, but -1 when it
  // stays on 3.
  GamePlayScene::Instance->memData->MoveDragonMap(gridController_->GetPosInDragonRoot(slot), MemData,
                                                  slot == old ? -1 : old);
}

// In the tower and the arena two dragons swap their slots. The scene puts them there.
void PanelDragonMapController::DropInBattle() {
  const auto slots = FightScene::live->playerDragonGrid;
  if (const int32_t slot = slots->CheckGrid(object(), -Vec3(dragOffset, 0)); slot >= 0) {
    // Whoever stands there gets this dragon's number before that is overwritten: dropped from 2 on
    // 4, the other goes to 2 and this one to 4. With a slot of -1 nothing changes.
    if (const auto other = slots->GetOnePosDragonMap(slot)) other->GridId = MemData->GridId;
    MemData->GridId = slot;
  }
  // Puts out the slots lit at the start of the drag, which LetGo does not do.
  slots->SetAllGridState(false);
}

FIELDS(PanelDragonMapController, dragonArea, mergeArea, virMark, dragOffset, isInit, debugOpenSkill)

}  // namespace VelGame
