// The rush through several stages.
#pragma once
#include "engine/objects/routine.h"
#include "engine/scene/camera.h"

namespace VelGame {

// On the play scene's root. Plays a quick battle from the stop of the running stage to its result dialog; how
// far it leads is the server's word. However it ends, the player gets the fingers back.
class QuickBattleEffectController : public engine::Component {
  COMPONENT(QuickBattleEffectController)
 public:
  float mapSpeedBase = 1;  // how many times faster the map goes by
  engine::Ref<engine::Camera> dragonCamera, TopCamera;
  engine::Ref<engine::Object> effectObject;
  std::string rushClip;

  void StartEffect();

  // The look alone; nothing without a map that moves.
  void PlayEffect();
  void StopEffect();
  // For whoever leaves the map: it goes by twice as fast, and the picture trembles.
  static void RushMap();

  static void SetInput(bool isTouch);
  engine::Routine IE_Test();  // for developers: five seconds of the look

 private:
  engine::Routine IE_QuickBattle();
  void MoveCameras(float z);
};

}  // namespace VelGame
