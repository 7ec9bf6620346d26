// The dragons of a scene.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

class DragonController : public engine::Component {
  COMPONENT(DragonController)
 public:
  int32_t EnterDragonNum = 0;                // dragons still flying in
  engine::Ref<engine::Object> randomEffect;  // active while the draw of a super dragon is shown
};

}  // namespace VelGame
