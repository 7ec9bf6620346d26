// What the world is shown on. The window writes it; without a window these are the figures of the design.
#pragma once
#include "engine/objects/types.h"

namespace engine {

struct Display {
  static inline Vec2 size{1080, 2400};  // in pixels
  static inline int quality = 0;  // 0: everything; 1: for slower devices, without outlines and soft edges
};

// The light of the scene and the haze in its distance.
struct Lighting {
  static inline Colour ambient{1, 1, 1};
  static inline bool fog = false;
  static inline Colour fogColour{0.7f, 0.8f, 0.9f};
  static inline float fogStart = 50, fogEnd = 300;  // from the camera
};

}  // namespace engine
