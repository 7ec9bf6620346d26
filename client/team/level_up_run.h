// Levels that are bought by holding a button.
#pragma once
#include "engine/objects/routine.h"

namespace VelGame {

// One press of a button whose step is taken once for a tap, and ever faster while it is held. A member of the
// component that owns the button.
class HoldRepeat {
 public:
  using Step = std::function<bool()>;  // false: no more steps in this press

  bool IsPressed() const { return pressed_; }
  void Press(engine::Component& host, Step step);  // nothing during a press
  // Both end the press, and answer whether there was one. A step may call them.
  bool Release();
  bool Cancel();  // not even a tap's step is taken

 private:
  Step step_;
  engine::Running routine_;
  bool pressed_ = false, repeats_ = false;
};

// The levels of one dragon that are paid for, but neither booked nor told to the server yet.
class LevelUpRun {
 public:
  int32_t dragonID = -1;
  int32_t nowLevel = 0, nowExp = 0;  // ahead of the stored ones during a run

  void Begin(int32_t id);  // from its stored level. Report the last run first
  bool HasSteps() const { return allCostExp_ > 0; }
  float Progress() const;  // through the level

  // The price of the next level.
  int32_t NextGold() const;
  int32_t NextDragonLvExp() const;

  // Each of these alerts when it answers false.
  bool IsOwned() const;
  bool IsBelow(int32_t level) const;
  bool CanPayGold() const;
  bool CanPayDragonLvExp() const;

  // Pays for one level, with no more than that much dragon experience.
  bool Step(int64_t dragonLvExpStock);
  // A step as list items take it: for gold, without a look at breaks and stars.
  bool StepForGold();
  // Books the steps and tells the server, also when there were none. When that is refused they stay.
  bool Report();

 private:
  int32_t allCostExp_ = 0, allCostGold_ = 0, allCostDragonLvExp_ = 0;
};

}  // namespace VelGame
