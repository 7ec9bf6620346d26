#pragma once
#include <algorithm>
#include <initializer_list>

#include "engine/objects/types.h"

namespace VelGame {

// Packs values from 0 to 1 into one float, for a shader. Together they have the 24 bits that a float holds
// exactly; the first one gets the lowest.
class UIPacker {
 public:
  static float ToFloat(float x, float y, float z, float w) { return Pack({x, y, z, w}); }
  static float ToFloat(engine::Vec4 factor) { return ToFloat(factor.x, factor.y, factor.z, factor.w); }
  static float ToFloat(float x, float y, float z) { return Pack({x, y, z}); }
  static float ToFloat(float x, float y) { return Pack({x, y}); }

 private:
  static float Pack(std::initializer_list<float> values) {
    const int steps = 1 << 24 / values.size();
    int packed = 0, weight = 1;
    for (const float value : values) {
      packed += int(std::clamp(value, 0.f, 1.f) * float(steps - 1)) * weight;
      weight *= steps;
    }
    return float(packed);
  }
};

}  // namespace VelGame
