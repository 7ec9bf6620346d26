// Things in the world's three dimensions that a ray can hit. They never touch one another.
#pragma once
#include "engine/scene/camera.h"

namespace engine {

struct Ray {
  Vec3 origin{0}, direction{0, 0, 1};  // of length 1

  static Ray Through(const Camera& camera, Vec2 screenPoint);  // from the nearest that it sees
};

// A ball around its object's place. The largest of the object's scales counts.
class Solid : public Component {
  COMPONENT(Solid)
 public:
  struct Hit {
    Ref<Solid> solid;  // none: nothing was hit
    Vec3 point{0};
  };

  float radius = 0.5f;

  static Hit CastRay(const Ray& ray, float length);  // the first one on its way

 protected:
  void OnEnabled() override { Shown<Solid>::Add(*this); }
  void OnDisabled() override { Shown<Solid>::Remove(*this); }
};

}  // namespace engine
