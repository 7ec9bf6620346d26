// A dragon's model inside a dialog.
#pragma once
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace VelGame {

class DragonMapController;

// Holds one model on a stage of its own (team/model_stage), far from the rest of the scene. A dialog shows
// the picture of that stage's camera like any other; while none does, it costs nothing.
class Dragon3DImageController : public engine::Component {
  COMPONENT(Dragon3DImageController)
 public:
  float initRotateY = 180;

  engine::Ref<engine::Object> myDragon;
  engine::Ref<DragonMapController> DragonController;  // on it

  void InitData(int32_t dragonID);
  void ClearData();
  void RotateFBX(float angle);
  void ShowOn(engine::RawImage& picture);  // the camera takes on its size

 private:
  engine::Object& Fbx();  // what turns and scales; the model stands below it. The stage is made on first use

  engine::Ref<engine::Object> stage_;
};

// Template team/model_surface: shows a view and lets a finger turn its model; a tap plays its movement anew.
class Dragon3DImageRotate : public engine::Component {
  COMPONENT(Dragon3DImageRotate)
 public:
  engine::Ref<Dragon3DImageController> dragon3DImage;  // when none is named: the play scene's

 protected:
  void OnEnabled() override;
  void OnStarted() override;

 private:
  void OnImageDrag(engine::PointerEvent& event);
  void OnClick();  // a drag never ends in one
};

}  // namespace VelGame
