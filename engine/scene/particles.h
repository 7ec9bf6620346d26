// Particles: sparks, stars, smoke, fire.
#pragma once
#include "engine/scene/shown.h"
#include "engine/scene/sprite.h"
#include "engine/system/random.h"

namespace engine {

class Material;

struct Particle {
  Vec3 place{0}, velocity{0};
  float age = 0, life = 1, size = 1, angle = 0, spin = 0;
};

// Throws out particles from its object's place. Begins when it is enabled. In the interface sizes and speeds
// are in design pixels, else in units; its object's scale counts for both.
class Particles : public Component {
  COMPONENT(Particles)
 public:
  PictureName picture = "effect/glow";
  std::shared_ptr<Material> material;  // its "_TintColor" colours all particles
  bool additive = true;

  float rate = 20;     // a second
  int burst = 0;       // that many more at once, at the beginning
  float duration = 0;  // how long it throws; 0: for ever
  Vec2 life{0.6f, 1};  // from and to: each particle takes something between
  Vec2 speed{1, 2};
  Vec2 size{0.2f, 0.4f};
  Vec3 direction{0, 1, 0};                                  // as its object is turned
  float spread = 25;                                        // degrees around the direction; 180: everywhere
  float area = 0;                                           // they begin within this distance
  Vec3 pull{0};                                             // added to the velocity each second: weight, wind
  float drag = 0;                                           // the part of the speed that is lost each second
  float spin = 0;                                           // degrees a second, either way round
  bool follows = false;                                     // they move along with the object
  std::vector<Colour> colours{{1, 1, 1, 1}, {1, 1, 1, 0}};  // over a particle's life
  std::vector<float> growth{1};                             // its size over its life, as a factor

  void Play();             // anew
  void Stop();             // no new ones; those under way live on
  void Clear();            // those under way go too
  bool IsPlaying() const;  // something is still to be seen

  // Where they are now. Moves them on by the time since
  // the last call, so those that nobody sees cost nothing.
  const std::vector<Particle>& Current();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Advance(float seconds);
  void Throw();

  std::vector<Particle> particles_;
  Random random_{1};
  double startedAt_ = 0, reached_ = 0, stoppedAt_ = -1;
  float owed_ = 0;  // the part of the next particle that is due
};

// The value at a part (0 to 1) of a list that is spread evenly over that range.
Colour Along(const std::vector<Colour>& colours, float part);
float Along(const std::vector<float>& values, float part);

}  // namespace engine
