// The map below the board.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

// On the root of a scene with dragons. Whoever loads that scene loads the map beside it; without a
// connection, when the scene was started on its own, this does.
class MapController : public engine::Component {
  COMPONENT(MapController)
 public:
  static inline std::string sceneName;  // the map in use

  std::string testSceneName;

 protected:
  void OnCreated() override;
};

// In the map that tower and arena share. Shows the one backdrop that belongs to the live scene.
class FightBackdrop : public engine::Component {
  COMPONENT(FightBackdrop)
 public:
  engine::Ref<engine::Object> tower, arena, elsewhere;

 protected:
  void OnCreated() override;
};

}  // namespace VelGame
