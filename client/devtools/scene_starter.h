// Starts the game in a scene of a developer's choice: ./play --scene NAME.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// At the top of a scene's file, it says that the scene needs the player's data.
class AfterLogin : public engine::Component {
  COMPONENT(AfterLogin)
 public:
  std::string alongWith;  // a scene that the game would load beside it, like a fight's sky

 protected:
  void OnStarted() override;
};

// In a variant that needs another scene changed as well: from its start on, that one is loaded as `variant`.
class BringsVariant : public engine::Component {
  COMPONENT(BringsVariant)
 public:
  std::string scene, variant;

 protected:
  void OnCreated() override;
};

// Loads the scene, or the title scene when the way to it leads through login and loading, as it does to the
// play scene and its variants. False when there is no such scene, or none that can be read.
bool StartInScene(const std::string& name);

}  // namespace VelGame
