/*
 * Turns a screen point into a ray and finds the nearest shown ball that it enters. Through takes
 * the direction from two depths of the camera's view; CastRay needs it at length 1, or its
 * distances would be wrong.
 */
#include "engine/contacts/solid.h"

namespace engine {

Ray Ray::Through(const Camera& camera, Vec2 screenPoint) {
  const Vec3 from = camera.ScreenToWorld({screenPoint, camera.nearest});
  return {from, glm::normalize(camera.ScreenToWorld({screenPoint, camera.farthest}) - from)};
}

Solid::Hit Solid::CastRay(const Ray& ray, float length) {
  Hit hit;
  for (const auto& solid : Shown<Solid>::All()) {
    const Vec3 scale = glm::abs(solid->object().WorldScale());
    const float reach = solid->radius * std::max({scale.x, scale.y, scale.z});
    const Vec3 toMiddle = solid->object().WorldPosition() - ray.origin;
    const float along = glm::dot(toMiddle, ray.direction);
    // With reach 5, a middle 10 along the ray and 3 beside it, this is 25 - 9 = 16: the ray enters
    // at 10 - 4 = 6. Below zero it misses.
    const float halfChordSquared = reach * reach - (glm::dot(toMiddle, toMiddle) - along * along);
    if (halfChordSquared < 0) continue;
    const float distance = along - std::sqrt(halfChordSquared);
    // A negative distance means that the ball is behind the origin or around it; neither counts as
    // a hit.
    if (distance < 0 || distance > length) continue;
    length = distance;
    hit = {solid, ray.origin + ray.direction * distance};
  }
  return hit;
}

FIELDS(Solid, radius)

}  // namespace engine
