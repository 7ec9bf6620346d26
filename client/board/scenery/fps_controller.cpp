/*
 * Averages the frame rate over each updateInterval, measured in real time, and shows it in colour
 * if textfps is active. Once, at the start, a routine waits for the scene's quality setting and
 * may lower it.
 */
#include "client/board/scenery/fps_controller.h"

#include "client/board/scene/game_play_scene.h"
#include "client/core/quality_controller.h"
#include "engine/system/device.h"
#include "engine/system/preferences.h"
#include "engine/system/text_format.h"

namespace VelGame {

void FPSController::OnStarted() {
  timeRemaining_ = updateInterval;
  lastSample_ = engine::Now().real;
  if (textfps) textfps->object().Hide();
  Start(IE_InitByRAM());
}
engine::Routine FPSController::IE_InitByRAM() {
  if (engine::Preferences::Has("QualityIndex")) co_return;
  co_await engine::Until([] { return bool(GamePlayScene::Quality); });
  auto& quality = *GamePlayScene::Quality;
  if (quality.GetQualityIndex() != 1 && engine::Device::Get().memoryMegabytes <= littleMemory)
    quality.SetAutoQualityIndex(1);
}
void FPSController::OnFrame() {
  const float taken = float(engine::Now().real - std::exchange(lastSample_, engine::Now().real));
  // Without time gone by there is no rate, and 1 / taken would divide by zero.
  if (taken <= 0) return;
  ++frames_;
  accumulated_ += 1 / taken;
  timeRemaining_ -= taken;
  if (timeRemaining_ <= 0) {
    // The mean of the single rates, not frames by time: frames of 0.25 and 0.75 s give (4 + 1.33)
    // / 2 = 2.67.
    fps = accumulated_ / float(frames_);
    accumulated_ = 0;
    frames_ = 0;
    timeRemaining_ = updateInterval;
  }
  if (textfps && textfps->IsActiveAndEnabled()) ShowRate();
}
void FPSController::ShowRate() {
  const engine::Colour green{0, 1, 0, 1}, yellow{1, 0.92f, 0.016f, 1}, red{1, 0, 0, 1};
  textfps->colour = fps >= 25 ? green : fps >= 20 ? yellow : red;
  textfps->text = engine::Format("FPS:{0:f0}", fps);
}

FIELDS(FPSController, textfps, updateInterval)

}  // namespace VelGame
