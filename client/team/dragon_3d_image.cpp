#include "client/team/dragon_3d_image.h"

#include "client/board/scene/dragon_map_controller.h"
#include "client/board/scene/game_play_scene.h"
#include "client/ui/drag_controller.h"
#include "client/ui/touch_controller.h"
#include "client/ui/ui_system.h"

namespace VelGame {

void Dragon3DImageController::InitData(int32_t dragonID) {
  ClearData();
  DragonController = DragonMapController::Create(dragonID, *fbx);
  myDragon = DragonController->object();
  engine::Layers::SetRecursively(*myDragon, fbx->layer);
  // On the board it is turned and shifted for a camera above it.
  DragonController->body->SetPosition(engine::Vec3(0));
  DragonController->dragonFBX->SetRotation(engine::Vec3(0));
  DragonController->skinRanderer->shadow = 0;
  DragonController->PlayIdie();
  fbx->SetScale(UISystem::Instance().Get3DImageScale(dragonID));
}
void Dragon3DImageController::ClearData() {
  if (myDragon) myDragon->Hide();
  engine::Destroy(std::exchange(myDragon, nullptr));
  DragonController = nullptr;
  FaceViewer();
}
void Dragon3DImageController::RotateFBX(float angle) {
  fbx->SetRotation(fbx->Rotation() - engine::Vec3(0, angle, 0));
}

void Dragon3DImageRotate::OnStarted() {
  if (!dragon3DImage && GamePlayScene::Instance) dragon3DImage = GamePlayScene::Instance->dragon3DController;
  if (!dragon3DImage) return;
  object().Need<DragController>().dragEvent.Add(this, &Dragon3DImageRotate::OnImageDrag);
  auto& touch = object().Need<TouchController>();
  touch.isScale = false;
  touch.onClick.Add(this, &Dragon3DImageRotate::OnClick);
}
void Dragon3DImageRotate::OnImageDrag(engine::PointerEvent& event) {
  dragon3DImage->RotateFBX(event.delta.x / 5);
}
void Dragon3DImageRotate::OnClick() {
  if (dragon3DImage->DragonController) dragon3DImage->DragonController->PlayIdie();
}

FIELDS(Dragon3DImageController, fbx, initRotateY)
FIELDS(Dragon3DImageRotate, dragon3DImage)

}  // namespace VelGame
