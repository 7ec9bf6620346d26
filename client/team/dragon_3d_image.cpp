/*
 * Puts a dragon's model on a stage of its own and shows it in a dialog through that stage's
 * camera. The controller owns the stage and swaps the model, while the rotating component connects
 * the camera to its picture and passes drags and taps on. That component looks for its controller
 * when enabled, and binds its input on start only if it has one.
 */
#include "client/team/dragon_3d_image.h"

#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/ui/drag_controller.h"
#include "client/ui/touch_controller.h"
#include "client/ui/ui_system.h"
#include "engine/objects/scene.h"
#include "engine/ui/canvas.h"

namespace VelGame {

engine::Object& Dragon3DImageController::Fbx() {
  if (!stage_) {
    // Side by side, too far apart for one camera to see the next one's model.
    static int made = 0;
    stage_ = engine::Create("team/model_stage", object().SceneRoot());
    // Offsets run from 0 to 750 in steps of 50 and then begin again, so sixteen stages made in a
    // row stand apart.
    stage_->SetPosition(stage_->Position() + engine::Vec3(float(made++ % 16) * 50, 0, 0));
  }
  return *stage_->Child("Holder");
}
void Dragon3DImageController::ShowOn(engine::RawImage& picture) {
  const auto camera = Fbx().Parent()->FindBelow<engine::Camera>();
  const float scale = picture.object().FindAbove<engine::Canvas>()->ScaleFactor();
  // The size is turned from canvas units into pixels: 300.4 at a scale of 1.5 gives 451. At least
  // 1 is kept for a picture that has no size yet.
  camera->pictureSize = glm::max(glm::round(picture.rect().Size() * scale), engine::Vec2(1));
  picture.camera = camera;
}

void Dragon3DImageController::InitData(int32_t dragonID) {
  ClearData();
  DragonController = DragonMapController::Create(dragonID, Fbx());
  myDragon = DragonController->object();
  engine::Layers::SetRecursively(*myDragon, Fbx().layer);
  // On the board it is turned and shifted for a camera above it.
  DragonController->body->SetPosition(engine::Vec3(0));
  DragonController->dragonFBX->SetRotation(engine::Vec3(0));
  DragonController->skinRanderer->shadow = 0;
  DragonController->PlayIdie();
  // The scale sits on the holder, which outlives the model, so it has to be set for each dragon.
  Fbx().SetScale(UISystem::Instance().Get3DImageScale(dragonID));
}
void Dragon3DImageController::ClearData() {
  engine::DestroyChildren(Fbx());
  myDragon = nullptr;
  DragonController = nullptr;
  // Turning is also kept on the holder. Without this the next model would start at the angle where
  // the last was left.
  Fbx().SetRotation({0, initRotateY, 0});
}
void Dragon3DImageController::RotateFBX(float angle) {
  Fbx().SetRotation(Fbx().Rotation() - engine::Vec3(0, angle, 0));
}

void Dragon3DImageRotate::OnEnabled() {
  if (!dragon3DImage && GamePlayScene::Instance) dragon3DImage = GamePlayScene::Instance->dragon3DController;
  if (dragon3DImage) dragon3DImage->ShowOn(object().Need<engine::RawImage>());
}
void Dragon3DImageRotate::OnStarted() {
  // The handlers below use dragon3DImage unchecked, which holds because they are bound only after
  // this test.
  if (!dragon3DImage) return;
  object().Need<DragController>().dragEvent.Add(this, &Dragon3DImageRotate::OnImageDrag);
  auto& touch = object().Need<TouchController>();
  touch.isScale = false;
  touch.onClick.Add(this, &Dragon3DImageRotate::OnClick);
}
void Dragon3DImageRotate::OnImageDrag(engine::PointerEvent& event) {
  // A drag of 50 to the right turns the model by -10 about the upright axis.
  dragon3DImage->RotateFBX(event.delta.x / 5);
}
void Dragon3DImageRotate::OnClick() {
  // The controller may hold no model, as after ClearData.
  if (dragon3DImage->DragonController) dragon3DImage->DragonController->PlayIdie();
}

FIELDS(Dragon3DImageController, initRotateY)
FIELDS(Dragon3DImageRotate, dragon3DImage)

}  // namespace VelGame
