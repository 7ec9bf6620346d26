#pragma once
#include "client/data/scene_hooks.h"

namespace VelGame {

// Implemented by a dialog that the play scene opens by itself when it has something for the player.
struct EntryDialog : SceneHook {
  virtual bool IsDue() = 0;
};

}  // namespace VelGame
