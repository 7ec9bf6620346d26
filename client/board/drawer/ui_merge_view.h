// The drawer of board cards.
#pragma once
#include "client/core/mem_table.h"
#include "engine/ui/graphic.h"

namespace VelGame {

class MemDragonMap;

// A little dragon as a card: its step's colours, its head and its number.
class UIMergeItem : public engine::InterfacePart {
  COMPONENT(UIMergeItem)
 public:
  engine::Ref<engine::Image> imgBg, imgHead, imgCircleMark;
  engine::Ref<engine::Text> txtLevel;

  int32_t Step() const { return step_; }
  void SetStep(int32_t step);

 private:
  int32_t step_ = 0;
};

// Rises from the lower edge and holds the cards. No card is ever made, so the drawer stays closed; what
// others ask of it is answered here.
class UIMergeView : public engine::InterfacePart {
  COMPONENT(UIMergeView)
 public:
  using Dragon = engine::Ref<MemDragonMap>;
  static inline bool autoMergeState = true;  // the board's own automatic mode

  bool IsBoardShowState() const { return false; }
  void FakeShow(bool /*isShow*/) {}

  // Counts who wants the board's automatic hatching and merging to rest: each true needs one false.
  bool IsStopAutoMergeIE() const { return isStopAutoMergeIECount_ > 0; }
  void SetStopAutoMergeIE(bool stop) { isStopAutoMergeIECount_ += stop ? 1 : -1; }

  bool IsCustomEgg() const { return false; }
  int32_t nextCustomEggId() const { return 1; }
  void UpdateEggView() {}
  void UpdateAutoHatchEggCD() {}
  bool GetOneEmptyId(int32_t& id) const {
    id = -1;
    return false;
  }
  void DelMergeDragonObj(Dragon /*dragon*/) {}
  void UpdateBattleMark() {}
  void AddMergeJumpEffect(Dragon /*dragon*/) {}

 private:
  int32_t isStopAutoMergeIECount_ = 1;
};

}  // namespace VelGame
