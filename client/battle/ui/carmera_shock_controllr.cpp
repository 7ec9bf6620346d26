/*
 * Shakes the cameras by moving their common root through a chain of short swings about the origin.
 * Single and endless shakes both go through Shake, which keeps its sequence in seq_, so a new
 * shake replaces the one under way and StopShock can end either.
 */
#include "client/battle/ui/carmera_shock_controllr.h"

#include <random>

#include "engine/scene/camera.h"

namespace VelGame {

engine::Ref<CarmeraShockControllr> CarmeraShockControllr::OfMain() {
  const auto camera = engine::Camera::Main();
  return camera ? camera->object().Find<CarmeraShockControllr>() : nullptr;
}
void CarmeraShockControllr::ShockMain() {
  if (const auto shock = OfMain()) shock->Shock();
}

engine::Tween CarmeraShockControllr::Shake(engine::Vec3 strength) {
  if (!cameraRoot) return {};
  seq_.Kill();
  // The shake that was just killed may have left the root off centre; the new one must start from
  // rest.
  cameraRoot->SetWorldPosition({0, 0, 0});
  static std::minstd_rand source;  // its own: a shake must not change what the game draws by chance
  const auto upTo = [](float degrees) {
    return glm::radians(degrees) * std::uniform_real_distribution<float>(-1, 1)(source);
  };
  // At least 2, which also keeps the divisions below from meeting zero. The defaults give 10 * 0.3
  // = 3 swings, so four moves of 0.075 seconds with strengths 1, 2/3, 1/3 and 0.
  const int32_t swings = std::max(2, int32_t(float(vibrato) * time));
  engine::Sequence shake(cameraRoot);
  float heading = upTo(180);
  for (int32_t left = swings; left >= 0; --left) {  // each weaker than the one before; the last ends at rest
    heading += glm::radians(180.f) + upTo(randomness);
    const engine::Vec3 way(std::cos(heading), std::sin(upTo(randomness)), std::sin(heading));
    shake.Append(
        MoveWorldTo(cameraRoot, way * strength * (float(left) / float(swings)), time / float(swings + 1)));
  }
  return seq_ = shake;
}

void CarmeraShockControllr::Shock() { Shake(vStrength); }
void CarmeraShockControllr::ReturnBackShockLoop() { Shake(vStrength / 10.f).Loops(-1); }
void CarmeraShockControllr::StopShock() { seq_.Kill(); }

FIELDS(CarmeraShockControllr, cameraRoot, time, vStrength, vibrato, randomness)

}  // namespace VelGame
