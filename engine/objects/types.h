// The small values that fields hold.
#pragma once
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

struct Colour {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Colour&) const = default;
  Colour WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

}  // namespace engine
