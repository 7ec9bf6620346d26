// The finger that shows an idle player what to do next.
#pragma once
#include "client/core/mem_table.h"
#include "engine/objects/tween.h"

namespace VelGame {

// When there has been neither a hatch nor a merge for a while, the finger moves from one little dragon to
// another like it or, without such a pair, taps the egg. It rests during lessons and bosses, and hides for
// good with the tutorial's step "CloseGuideMergeDragonID".
class GuideMergeDragon2 : public engine::Component {
  COMPONENT(GuideMergeDragon2)
 public:
  float guideTime = 10;  // seconds
  engine::Ref<engine::Object> imageFinger;
  int32_t closeGuideID = 14;

  void ClearGuide();  // hides the finger until the wait begins anew
  void BeginGuide();  // shows it now

  void OnGamePlayEvent(EEventType type, const GEventArg& arg);
  void OnStageEvent(EEventType type, const GEventArg& arg);
  void OnGuideEvent(EEventType type, const GEventArg& arg);

 protected:
  void OnStarted() override;

 private:
  void BeginTime();
  void StopTime();
  void BeginOrClose();
  engine::Routine IE_GuideTime();
  bool PointAtPair();
  void PointAtEgg();

  engine::Tween move_;
  engine::Running co_guideTime_;
};

}  // namespace VelGame
