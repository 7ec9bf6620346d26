/*
 * Fades a black image in and out around scene changes and fits a camera to the canvas. One curtain
 * is the shared instance; it listens for scene changes and fades out after each, except for the
 * scenes on its list. The fade routines start a tween and then wait for its length, so that a
 * caller can wait with them.
 */
#include "client/ui/curtain_controller.h"

#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/scene/camera.h"
#include "engine/ui/ui_tweens.h"

namespace VelGame {

void CurtainController::OnCreated() {
  // A second curtain stays without an image, which makes its fades return at once, and it never
  // subscribes.
  if (instance) return;
  instance = this;
  imageBlack_ = object().Find<engine::Image>();
}
void CurtainController::OnStarted() {
  if (instance == engine::Ref<CurtainController>(this))
    engine::Scenes::Get().activeChanged.Add(this, &CurtainController::OnSceneChanged);
}
void CurtainController::OnSceneChanged(std::string from, std::string to) {
  engine::Log::Info("Change:" + from + " to " + to);
  // A change that comes during a running fade doesn't start another.
  if (changeScene_ || std::find(disSceneName.begin(), disSceneName.end(), to) != disSceneName.end()) return;
  changeScene_ = Start(PlayFadeOut());
}

engine::Routine CurtainController::IE_PlayFadeIn() {
  FadeIn();
  co_await engine::Seconds(fadeInTime);
}
engine::Routine CurtainController::PlayFadeOut() {
  FadeOut();
  co_await engine::Seconds(fadeOutTime);
}
void CurtainController::FadeIn() {
  // A fade in the same direction runs on undisturbed. One in the other direction is killed, and
  // the image starts from full transparency, not from where it was.
  if (tweenFadeIn_ || !imageBlack_) return;
  tweenFadeOut_.Kill();
  imageBlack_->SetAlpha(0);
  tweenFadeIn_ = engine::Fade(imageBlack_, 1, fadeInTime);
}
void CurtainController::FadeOut() {
  if (tweenFadeOut_ || !imageBlack_) return;
  tweenFadeIn_.Kill();
  imageBlack_->SetAlpha(1);
  tweenFadeOut_ = engine::Fade(imageBlack_, 0, fadeOutTime);
}

void CameraAdaptUI::OnStarted() {
  const auto camera = object().Find<engine::Camera>();
  if (!camera || !UISystem::Instance().UICanvas) return;
  const float scaleFactor = UISystem::Instance().UICanvas->Scale().x;
  engine::Log::Info("Canvas scale factor:" + std::to_string(scaleFactor));
  // Multiplies the size already set, so it may run only once: 5 at scale 1.2 becomes 6, and a
  // second time would make 7.2.
  camera->orthographicSize *= scaleFactor;
}

FIELDS(CurtainController, fadeInTime, fadeOutTime, disSceneName)
FIELDS(CameraAdaptUI)

}  // namespace VelGame
