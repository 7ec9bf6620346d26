// How fast the pictures come.
#pragma once
#include "engine/objects/routine.h"
#include "engine/ui/graphic.h"

namespace VelGame {

// Measures the frame rate, and chooses the lower quality on devices with little memory, unless the player has
// chosen one himself.
class FPSController : public engine::Component {
  COMPONENT(FPSController)
 public:
  static constexpr int32_t littleMemory = 3072;  // in megabytes

  engine::Ref<engine::Text> textfps;  // developers show it
  float updateInterval = 1;
  float fps = 15;  // the mean of the last interval

 protected:
  void OnStarted() override;
  void OnFrame() override;

 private:
  engine::Routine IE_InitByRAM();
  void ShowRate();

  double lastSample_ = 0;
  float accumulated_ = 0, timeRemaining_ = 0;
  int32_t frames_ = 0;
};

}  // namespace VelGame
