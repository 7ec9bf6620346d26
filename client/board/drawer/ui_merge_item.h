// A little dragon as a card.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace VelGame {

class MemDragonMap;

// Shows a step by its colours, head and number. In the drawer it stands for a record and can be dragged: onto
// its like to merge, onto a free slot, or out of the drawer onto a cell of the formation.
class UIMergeItem : public engine::InterfacePart {
  COMPONENT(UIMergeItem)
 public:
  engine::Ref<engine::Image> imgBg, imgHead, imgCircleMark;
  engine::Ref<engine::Text> txtLevel;
  engine::Ref<engine::Object> dragonArea;                 // carries the DragController
  engine::Ref<engine::Object> mergeArea;                  // a drop measures from here
  std::vector<engine::Ref<engine::Object>> uiBattleMark;  // shown while it serves in the formation

  engine::Ref<MemDragonMap> memDragonMap;

  void SetView(engine::Ref<MemDragonMap> record, bool isTouch);
  int32_t Step() const { return step_; }
  void SetStep(int32_t step);
  void SetTouch(bool isTouch);
  void ShowBattleMark(bool isShow);
  void SetDark(bool b) { SetOpacity(b ? 0.3f : 1); }

  void DragCardStart();
  void DragCard(engine::PointerEvent& event);
  void DragToScene(float x, float y);
  void DragCardEnd(engine::PointerEvent& event);

 protected:
  void OnDisabled() override;

 private:
  bool IsFree() const;  // it has a record that nobody has taken
  void SetOpacity(float alpha);
  void LetGo();
  void BackToSlot();
  void DropOnCell(int32_t cell);
  bool DropOnCard();  // false: they don't merge
  void DropOnSlot();

  int32_t step_ = 0;
  int32_t newSupGridIndex_ = -1;  // the formation's cell below it; -1 inside the drawer
  bool isHeld_ = false;
};

}  // namespace VelGame
