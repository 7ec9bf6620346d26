// The early guide that asks for certain dragons in the drawer.
#pragma once
#include "client/core/mem_table.h"
#include "engine/objects/routine.h"

namespace VelGame {

// During the first ten steps, while the player has no super dragon: looks at the start and after each stage
// whether the player has fallen behind, and then shows its mask with what to merge towards.
class GuideMergeDragonController : public engine::Component {
  COMPONENT(GuideMergeDragonController)
 public:
  engine::Ref<engine::Object> guideObject;  // a mask with a GuideMergeDragonFingerController

  static bool IsCanRun();
  static bool PlayerData();  // there is something to merge or to hatch
  engine::Routine Test();    // shows the mask every ten seconds

 protected:
  void OnStarted() override;

 private:
  void OnStageOver();
  static bool IsCanWait();
  engine::Routine CheckGuide();
  engine::Routine IE_WaitGuide();
  void ShowGuide();
  void ShowMask(const std::string& text);

  engine::Running co_checkGuide_, co_waitGuide_;
};

// On that mask: points at a pair or at the egg after every change, and moves the mask on at the goal.
class GuideMergeDragonFingerController : public engine::Component {
  COMPONENT(GuideMergeDragonFingerController)
 public:
  std::vector<int32_t> targetDragonID;  // an id twice: two of that dragon
  int32_t msID = -1;                    // or this merge scroll, complete

  void InitTargetDragonsID(std::vector<int32_t> ids);
  void InitMSID(int32_t id);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnBoardChanged();
  void OnScrollFed();
  bool HasTargetDragons() const;
  bool FinishScroll() const;
  static void ActiveGuide();
};

// Only marks an object.
class GuideMergeDragonMergeFingerController : public engine::Component {
  COMPONENT(GuideMergeDragonMergeFingerController)
};

}  // namespace VelGame
