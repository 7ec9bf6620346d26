// Cameras: what of the world is drawn, in which order, and where its points lie on the screen.
#pragma once
#include "engine/scene/shown.h"

namespace engine {

class Material;

// Sees along its object's z axis, with the object's y axis up. Screen points are pixels from the lower left
// corner; their z is the distance in front of the camera.
class Camera : public Component {
  COMPONENT(Camera)
 public:
  enum class Clears : int { everything, depth, nothing };

  // Lower ones draw first. Canvases have an order too, and come after the cameras of the same one.
  int order = 0;
  bool main = false;
  std::vector<std::string> layers;  // names of the layers that it sees; none: all
  Clears clears = Clears::everything;
  Colour background{0.36f, 0.62f, 0.84f};

  bool orthographic = false;
  float fieldOfView = 60;      // degrees, from the lower edge to the upper one
  float orthographicSize = 5;  // half the height that it sees
  float nearest = 0.3f, farthest = 1000;
  // Degrees by which models lean towards the top of the
  // picture. From straight above, a dragon would be all skull.
  float lean = 0;

  // (0, 0): draws on the screen. Else it draws on a picture of that many pixels, which a RawImage shows.
  Vec2 pictureSize{0};
  // Drawn over the finished picture, which its shader may read; none: nothing is.
  std::shared_ptr<Material> filter;

  Vec2 PixelSize() const;
  Mat4 View() const;
  Mat4 Projection() const;
  bool Sees(int layer) const;

  Vec3 WorldToScreen(Vec3 world) const;
  Vec3 ScreenToWorld(Vec3 screen) const;
  Vec3 WorldToViewport(Vec3 world) const;  // x and y from 0 to 1
  Vec3 ViewportToWorld(Vec3 viewport) const;

  static Ref<Camera> Main();  // the enabled one that is marked as main
  static const std::vector<Ref<Camera>>& All() { return Shown<Camera>::All(); }

 protected:
  void OnEnabled() override { Shown<Camera>::Add(*this); }
  void OnDisabled() override { Shown<Camera>::Remove(*this); }
};

}  // namespace engine
