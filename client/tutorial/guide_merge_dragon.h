// The finger that shows an idle player what to do next.
#pragma once
#include "client/core/mem_table.h"

namespace VelGame {

// Belongs to the tutorial and sleeps with it.
class GuideMergeDragon2 : public engine::Component {
  COMPONENT(GuideMergeDragon2)
 public:
  void ClearGuide() {}
  void OnGamePlayEvent(EEventType /*type*/, const GEventArg& /*arg*/) {}
  void OnStageEvent(EEventType /*type*/, const GEventArg& /*arg*/) {}
  void OnGuideEvent(EEventType /*type*/, const GEventArg& /*arg*/) {}
};

}  // namespace VelGame
