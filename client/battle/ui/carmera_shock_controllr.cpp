#include "client/battle/ui/carmera_shock_controllr.h"

#include "engine/scene/camera.h"

namespace VelGame {

void CarmeraShockControllr::ShockMain() {
  const auto camera = engine::Camera::Main();
  if (const auto shock = camera ? camera->object().Find<CarmeraShockControllr>() : nullptr) shock->Shock();
}

engine::Tween CarmeraShockControllr::Shake(engine::Vec3 strength) {
  if (!cameraRoot) return {};
  seq_.Kill();
  cameraRoot->SetWorldPosition({0, 0, 0});
  return seq_ = ShakePosition(cameraRoot, time, strength, vibrato);
}

void CarmeraShockControllr::Shock() {
  Shake(vStrength).Then(cameraRoot, [root = cameraRoot] { root->SetWorldPosition({0, 0, 0}); });
}
void CarmeraShockControllr::ReturnBackShockLoop() { Shake(vStrength / 10.f).Loops(-1); }
void CarmeraShockControllr::StopShock() { seq_.Kill(); }

FIELDS(CarmeraShockControllr, cameraRoot, time, vStrength, vibrato)

}  // namespace VelGame
