// A dragon's model inside a dialog.
#pragma once
#include "engine/ui/pointer.h"

namespace VelGame {

class DragonMapController;

// Holds one model in front of a camera of its own, far from the rest of the scene (team/model_views). A
// dialog shows that camera's picture like any other (team/model_surface); while none does, it costs nothing.
class Dragon3DImageController : public engine::Component {
  COMPONENT(Dragon3DImageController)
 public:
  engine::Ref<engine::Object> fbx;  // what turns and scales; the model stands below it
  float initRotateY = 180;

  engine::Ref<engine::Object> myDragon;
  engine::Ref<DragonMapController> DragonController;  // on it

  void InitData(int32_t dragonID);
  void ClearData();
  void RotateFBX(float angle);

 protected:
  void OnStarted() override { FaceViewer(); }

 private:
  void FaceViewer() { fbx->SetWorldRotation({0, initRotateY, 0}); }
};

// Lets a finger turn the model of a view; a tap plays its movement anew.
class Dragon3DImageRotate : public engine::Component {
  COMPONENT(Dragon3DImageRotate)
 public:
  engine::Ref<Dragon3DImageController> dragon3DImage;  // when none is named: the play scene's

 protected:
  void OnStarted() override;

 private:
  void OnImageDrag(engine::PointerEvent& event);
  void OnClick();  // a drag never ends in one
};

}  // namespace VelGame
