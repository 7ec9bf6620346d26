// The play scene's tutorial.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

class GuideController : public engine::Component {
  COMPONENT(GuideController)
 public:
  bool HasGuideActive() const { return false; }  // a step is being shown: dialogs wait, the back key rests
};

}  // namespace VelGame
