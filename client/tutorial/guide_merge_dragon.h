// The finger that shows an idle player what to do next.
#pragma once
#include "client/core/mem_table.h"

namespace VelGame {

// For beginners. When there has been neither a hatch nor a merge for a while, the finger moves from one
// little dragon to another like it; without such a pair, the egg button shows its own. An empty board doesn't
// wait. It hides for good once the tutorial has passed the step "CloseGuideMergeDragonID", or, while that
// sleeps, with the first boss.
class GuideMergeDragon2 : public engine::Component {
  COMPONENT(GuideMergeDragon2)
 public:
  float guideTime = 10;  // seconds
  engine::Ref<engine::Object> imageFinger;

  void ClearGuide();  // hides the finger until it is due again
  void BeginGuide() { idle_ = guideTime; }

  void OnGamePlayEvent(EEventType type, const GEventArg& arg);
  void OnStageEvent(EEventType type, const GEventArg& arg);
  void OnGuideEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  void Restart();
  void Rest();
  void Point();

  float idle_ = 0;  // seconds; below 0: rests
};

}  // namespace VelGame
