// The play scene's tutorial.
#pragma once
#include "client/core/mem_table.h"

namespace VelGame {

class MemGuide;

// Shows the tutorial's steps on the root of the play scene, when the board has room for one. It has no steps
// to show yet: the server names one beyond the last, and the tutorial sleeps.
class GuideController : public engine::Component {
  COMPONENT(GuideController)
 public:
  std::vector<engine::Ref<engine::Object>> guideMaskList;  // the lessons, by number
  engine::Ref<engine::Object> mergeArea;
  int32_t sevenDayGuideStageNum = 0;  // the stage at which the seven days' award is explained

  void Init();                                          // once the scene's data stand
  void InitGuide(engine::Ref<MemGuide> /*memData*/) {}  // begins the step at hand
  // A step is being shown: dialogs wait, the back key rests.
  bool HasGuideActive() const;
  // Any dialog but those of a won stage. That of a lost one gives way.
  bool HasDialog() const;

  void OnGameStageEvent(EEventType /*type*/, const GEventArg& /*arg*/) {}
};

}  // namespace VelGame
