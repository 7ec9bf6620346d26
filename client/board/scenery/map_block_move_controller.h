// The map that moves by below the dragons.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// On the top object of every map scene. Moves it, and takes it back by whole blocks, which all look alike: so
// the map never ends and shows no seam.
class MapBlockMoveController : public engine::Component {
  COMPONENT(MapBlockMoveController)
 public:
  engine::Vec3 moveSpeed{0};    // units a second; at first that of its content
  engine::Vec3 targetSpeed{0};  // what the speed goes to, smoothly. For whoever lets the map rush by
  float blockLength = 240;
  int32_t repeatIndex = 1;  // it goes back after so many blocks

 protected:
  void OnStarted() override;
  void OnLateFrame() override;

 private:
  float beginRootPos_ = 0;  // its z at the start
};

}  // namespace VelGame
