// Turns particles, lines, trails and pictures of the scene into quads that face whoever looks at them.
#pragma once
#include "engine/draw/quads.h"
#include "engine/scene/line.h"
#include "engine/scene/particles.h"
#include "engine/scene/picture.h"

namespace engine {

struct Facing {
  Vec3 right{1, 0, 0}, up{0, 1, 0};  // of the picture, in the world
  Vec3 ahead{0, 0, 1};               // where it looks, for views without perspective
  std::optional<Vec3> eye;           // where it looks from, for those with it
};

class EffectBuilder {
 public:
  static void Add(QuadList& quads, Particles& particles, const Facing& facing, float alpha = 1);
  static void Add(QuadList& quads, const Ribbon& ribbon, const Facing& facing, float alpha = 1);
  static void Add(QuadList& quads, const ScenePicture& picture, const Facing& facing);
  // The soft shadow on the ground below a thing.
  static void AddShadow(QuadList& quads, Vec3 place, float radius, float alpha);
};

}  // namespace engine
