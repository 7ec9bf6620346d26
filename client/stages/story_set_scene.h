// The story that a new player sees first.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// Hands over to the loading scene, and is not shown again.
class StorySetScene : public engine::Component {
  COMPONENT(StorySetScene)
 public:
  void JumpToLoadingScene();

 protected:
  void OnStarted() override { JumpToLoadingScene(); }
};

}  // namespace VelGame
