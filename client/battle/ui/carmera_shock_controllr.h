// Shakes the picture.
#pragma once
#include "engine/objects/tween.h"

namespace VelGame {

// On the main camera. Shakes the object that all cameras of the scene hang below; that one rests at the
// origin.
class CarmeraShockControllr : public engine::Component {
  COMPONENT(CarmeraShockControllr)
 public:
  engine::Ref<engine::Object> cameraRoot;
  float time = 0.3f;  // of one shake
  engine::Vec3 vStrength{0.1f};
  int32_t vibrato = 10;   // swings a second
  float randomness = 90;  // degrees by which a swing may miss the way straight back

  static engine::Ref<CarmeraShockControllr> OfMain();
  static void ShockMain();  // the main camera's, if it has one

  void Shock();                // once, fading
  void ReturnBackShockLoop();  // weakly, without end: the map rushes by
  void StopShock();            // the cameras stay where they are

 private:
  engine::Tween Shake(engine::Vec3 strength);
  engine::Tween seq_;
};

}  // namespace VelGame
