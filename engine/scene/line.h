// Glowing lines: lasers, lightning, links; and the trail that a moving thing leaves.
#pragma once
#include "engine/scene/shown.h"
#include "engine/scene/sprite.h"

namespace engine {

class Material;

// What lines and trails have in common: a band through points that always faces the camera.
class Ribbon : public Component {
  COMPONENT(Ribbon)
 public:
  PictureName picture = "effect/glow";  // its middle row is stretched along the band
  std::shared_ptr<Material> material;   // its "_TintColor" colours the band
  bool additive = true;
  // From the first point to the last; its object's scale counts, so in the interface these are design pixels.
  std::vector<float> widths{0.2f};
  std::vector<Colour> colours{{1, 1, 1, 1}};  // likewise
  float core = 0;                             // a white line inside, as a part of the width; 0: none

  const std::vector<Vec3>& Points() const { return points_; }

 protected:
  void OnEnabled() override { Shown<Ribbon>::Add(*this); }
  void OnDisabled() override { Shown<Ribbon>::Remove(*this); }
  std::vector<Vec3> points_;  // in the world
};

class Line : public Ribbon {
  COMPONENT(Line)
 public:
  void SetPoints(std::vector<Vec3> points) { points_ = std::move(points); }  // none: nothing is shown
  void SetPoint(size_t index, Vec3 point);
  void SetPointCount(size_t count) { points_.resize(count); }
};

// Follows its object. The first point is where the object is, the last where it was so many seconds ago.
class Trail : public Ribbon {
  COMPONENT(Trail)
 public:
  float seconds = 0.5f;
  float step = 0.05f;  // the object moves that far before a point is added

  void Clear();  // begins anew where the object is; for things that jump

 protected:
  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  std::vector<double> times_;  // when the object was at each point
};

}  // namespace engine
