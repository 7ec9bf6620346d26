/*
 * Looks after cameras, light and water of the scenery. One part gathers loose cameras below
 * itself, others fit a camera to the canvas or lay a colour filter over it, and the last two write
 * fog, ambient light and water quality in every frame, so a change made elsewhere lasts until
 * their next frame at most.
 */
#include "client/board/scenery/camera_controller.h"

#include "client/board/scenery/map_block_move_controller.h"
#include "client/ui/ui_system.h"
#include "engine/scene/display.h"

namespace VelGame {

void CameraController::OnStarted() {
  // Cameras that keep their place: the main one, two known by name, those with a picture size of
  // their own and those already below this object.
  const auto stays = [this](const engine::Camera& camera) {
    return camera.main || camera.Name() == "Main Camera" || camera.Name() == "EggCamera" ||
           camera.pictureSize != engine::Vec2(0) || camera.object().IsBelow(object());
  };
  const auto cameras = engine::Camera::All();  // a copy: hanging one elsewhere may change the list
  for (auto& camera : cameras)
    if (!stays(*camera)) camera->object().SetParent(object());
}
void CameraController::AddObject(engine::Object& object) {
  if (!instance) return;
  object.SetParent(instance->object());
  mapSceneController = object.Find<MapBlockMoveController>();
}

void Camera3DUIController::OnStarted() {
  const auto canvas = UISystem::Instance().UICanvas;
  // A hundred canvas units count as one: a height of 1920 gives a size of 19.2.
  if (canvas && canvas->rect())
    object().Find<engine::Camera>()->orthographicSize = canvas->rect()->Height() / 100;
}

void CameraEffect::OnEnabled() {
  // Made once and kept while disabled. Without a shader it stays null, and so does the filter.
  if (!material_ && !shader.empty()) material_ = std::make_shared<engine::Material>(shader);
  object().Find<engine::Camera>()->filter = material_;
}
void CameraEffect::OnLateFrame() {
  if (!material_) return;
  // Takes the camera back once its filter is empty, but doesn't push out a filter that another has
  // set.
  if (auto& filter = object().Find<engine::Camera>()->filter; !filter) filter = material_;  // another had it
  material_->Set("_Brightness", brightness);
  material_->Set("_Saturation", saturation);
  material_->Set("_Contrast", contrast);
}
void CameraEffect::OnDisabled() { object().Find<engine::Camera>()->filter = nullptr; }

void SceneLightingController::OnFrame() {
  engine::Lighting::ambient = previousAmbientLight;
  engine::Lighting::fog = previousFog;
  engine::Lighting::fogColour = previousFogColor;
  engine::Lighting::fogStart = previousLinearFogStart;
  engine::Lighting::fogEnd = previousLinearFogEnd;
}
void SceneLightingController::OnDisabled() {
  // Sets plain white light without fog, not the values from before this part was enabled.
  engine::Lighting::ambient = {1, 1, 1, 1};
  engine::Lighting::fog = false;
}

void WaterQualityController::OnStarted() {
  renderer_ = object().Find<engine::ScenePicture>();
  // From here on it no longer moves or hides with this object.
  if (lowWater) lowWater->SetParent(object().SceneRoot());
}
void WaterQualityController::OnFrame() {
  // Quality 0 shows the full water with its reflection, any other value the simple one. Asked in
  // each frame, so a changed setting works at once.
  const bool full = engine::Display::quality == 0;
  if (renderer_) renderer_->SetEnabled(full);
  if (reflection) reflection->SetActive(full);
  if (lowWater) lowWater->SetActive(!full);
}

FIELDS(CameraController)
FIELDS(Camera3DUIController)
FIELDS(CameraEffect, shader, brightness, contrast, saturation)
FIELDS(SceneLightingController, previousFog, previousFogColor, previousAmbientLight, previousLinearFogStart,
       previousLinearFogEnd)
FIELDS(WaterQualityController, lowWater, reflection)

}  // namespace VelGame
