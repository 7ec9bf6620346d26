#pragma once
#include "engine/contacts/solid.h"

namespace VelGame {

// Logs what each press hits: the interface, a solid in the world, or nothing.
class Click3DObjController : public engine::Component {
  COMPONENT(Click3DObjController)
 public:
  engine::Ref<engine::Camera> camera;
  engine::Solid::Hit ObjHit;  // of the last press
  engine::Ray CustomRay;

 protected:
  void OnFrame() override;
};

}  // namespace VelGame
