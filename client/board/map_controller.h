// The map below the board.
#pragma once
#include "engine/objects/object.h"

namespace VelGame {

class MapController : public engine::Component {
  COMPONENT(MapController)
 public:
  static inline std::string sceneName;  // the map's scene, which lies beside the play scene
};

}  // namespace VelGame
