/*
 * Works out a camera's matrices from its object's place and its settings, and takes points between
 * world, viewport and screen. Nothing is kept: each conversion builds View or its inverse and
 * Projection anew, and the screen ones only scale the viewport ones by PixelSize. In both, z is
 * the distance along the view axis, not a depth value.
 */
#include "engine/scene/camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/scene/display.h"
#include "engine/scene/material.h"

namespace engine {

Vec2 Camera::PixelSize() const {
  return pictureSize.x > 0 && pictureSize.y > 0 ? pictureSize : Display::size;
}

Mat4 Camera::View() const {
  const Mat4& place = object().WorldMatrix();
  const Vec3 eye(place[3]);
  return glm::lookAtLH(eye, eye + Vec3(place[2]), Vec3(place[1]));
}

Mat4 Camera::Projection() const {
  const Vec2 size = PixelSize();
  const float aspect = size.x / size.y;
  if (!orthographic) return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearest, farthest);
  const float height = orthographicSize, width = height * aspect;
  return glm::orthoLH_NO(-width, width, -height, height, nearest, farthest);
}

bool Camera::Sees(int layer) const {
  return layers.empty() || std::ranges::find(layers, Layers::Name(layer)) != layers.end();
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
  const Vec4 seen = View() * Vec4(world, 1);
  const Vec4 clip = Projection() * seen;
  // w is 0 for a point in the eye's own plane in perspective; it lands in the middle instead of at
  // infinity.
  const Vec2 place = clip.w != 0 ? Vec2(clip) / clip.w : Vec2(0);
  return {place * 0.5f + 0.5f, seen.z};
}

Vec3 Camera::ViewportToWorld(Vec3 viewport) const {
  const Mat4 projection = Projection();
  Vec2 seen = (Vec2(viewport) * 2.f - 1.f) / Vec2(projection[0][0], projection[1][1]);
  // In perspective the view widens with distance: at 60 degrees projection[1][1] is 1.73, so the
  // upper edge lies 5.77 above the axis at z = 10.
  if (!orthographic) seen *= viewport.z;
  return glm::inverse(View()) * Vec4(seen, viewport.z, 1);
}

Vec3 Camera::WorldToScreen(Vec3 world) const { return WorldToViewport(world) * Vec3(PixelSize(), 1); }
Vec3 Camera::ScreenToWorld(Vec3 screen) const { return ViewportToWorld(screen / Vec3(PixelSize(), 1)); }

Ref<Camera> Camera::Main() {
  for (auto& camera : All())
    if (camera && camera->main) return camera;
  return nullptr;
}

FIELDS(Camera, order, main, layers, clears, background, orthographic, fieldOfView, orthographicSize, nearest,
       farthest, lean, pictureSize, filter)

}  // namespace engine
