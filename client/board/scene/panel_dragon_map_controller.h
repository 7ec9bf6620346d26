// A dragon's overlay on the canvas.
#pragma once
#include "client/core/mem_table.h"
#include "client/ui/drag_controller.h"
#include "engine/contacts/body.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

class BulletFirePointController;
class DragonController;
class DragonMapController;
class FirePointController;
class GridController;
class MemDragonMap;
class SkillController;

enum class DragonMovePosSynch {
  UI,    // the model goes where the overlay is: a player's dragon
  Scene  // the overlay goes where the model is: an enemy on its track
};

// What the player and the bullets touch of a dragon: its body, its fire points, its handle, its bar of life.
// DragonController makes one for every dragon that stands in a scene and destroys it with the model. Each
// physics step it brings overlay and model together. In the play scene it also decides what a drop means:
// a place in the formation, a merge, another slot.
class PanelDragonMapController : public engine::InterfacePart {
  COMPONENT(PanelDragonMapController)
 public:
  // --- given by Init ---
  engine::Ref<DragonMapController> DragonMap;
  engine::Ref<VelGame::DragonController> DragonController;
  engine::Ref<MemDragonMap> MemData;

  // --- its parts, set in its template ---
  engine::Ref<engine::Object> dragonArea;  // carries the DragController; there only while it may be dragged
  engine::Ref<engine::Object> mergeArea;   // distances for merging count from here
  engine::Ref<engine::Object> virMark;     // marks a copy of a board card
  engine::Vec2 dragOffset{0};              // from the finger to the held dragon; zero: one that suits it

  // Those below it, gathered by Init.
  std::vector<engine::Ref<FirePointController>> firePointList;
  std::vector<engine::Ref<BulletFirePointController>> bulletFirePointList;

  bool debugOpenSkill = false;  // true: Init gives it the skills that its model names
  engine::Ref<SkillController> characterSkillController, beliefSkillController;

  DragonMovePosSynch posSynchType = DragonMovePosSynch::UI;
  bool isOpenFire = true, isOpenCollider = true;  // false: SetFirePoint and SetCollider can't switch it on
  bool isCanMerge = true;                         // by dropping
  bool isInitFire = true;                         // whether it fires when it starts
  bool isInit = true;                             // false: places itself over its model when it starts
  engine::Ref<MemTableBase> guideMoveDragon;      // hears of every move of a drag; none outside the tutorial

  void Init(engine::Ref<MemDragonMap> memData, engine::Ref<DragonMapController> dragonMap,
            engine::Ref<VelGame::DragonController> dragonController);

  void SetFirePoint(bool isOpen, bool resetFirePoint);
  bool IsTouch() const { return isTouch_; }
  void SetTouch(bool isTouch);  // false also ends a drag under way
  void SetCollider(bool isCollider);
  void VirualMark(bool isShow);
  void SetUIPos(engine::Vec3 screenPos);  // and the model with it
  void ResetPosByDragonMap();             // over its model
  void TurnWithModel();                   // and its fire points with it
  void SetDragonLRMove();                 // an enemy that has arrived sways
  engine::Object& GetNonRotateObj();      // a child that stays upright while the overlay turns

  void DragStartSceneDragon();
  void DragSceneDragon(engine::PointerEvent& event);
  void DragEndSceneDragon(engine::PointerEvent& event);

 protected:
  void OnStarted() override;
  void OnStep() override;

 private:
  void InitFirePoint();
  void InitBloodBar();
  engine::Ref<engine::Object> MoveArea() const;  // how far it may be dragged; none: no limit
  engine::Ref<DragController> Handle() const;
  void FixedUpdateDragonObjectPos();
  void OnFixPos(engine::Vec3 position) { object().SetWorldPosition(position); }
  void ShowIndicator();
  void LetGo();  // what a drag has shown goes away
  bool IsOnSceneGrid() const;

  // A drop, by scene. False: the dragon has not settled by itself.
  bool DropInPlayScene(engine::PointerEvent& event);
  void DropInBattle();
  engine::Ref<PanelDragonMapController> NearestEqual() const;
  void DropOnSlot();

  engine::Ref<engine::Object> nonRotateObj_, dragonIndicator_;
  engine::Ref<GridController> gridController_;  // of the play scene
  bool isTouch_ = false, isHeld_ = false;
  float touchTimeForIndicator_ = -1;  // seconds since a drag began; -1: not counting
  engine::Sequence sway_;
};

}  // namespace VelGame
