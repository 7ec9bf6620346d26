/*
 * Simulates thrown particles only when somebody asks for them. Play resets the clock, the random
 * seed and the debt of particles; Current then catches up with the world's time in short steps,
 * and each step ages and moves the living ones before it throws those that are owed. Stopping
 * merely sets a time after which no more debt is added.
 */
#include "engine/scene/particles.h"

#include "engine/scene/material.h"

namespace engine {

namespace {

// Three values at part 0.75 give place 1.5, halfway between the second and the third. At part 1
// the upper index is held at the last value.
template <class T, class Mix>
T SpreadValue(const std::vector<T>& values, float part, T otherwise, Mix mix) {
  if (values.empty()) return otherwise;
  const float place = std::clamp(part, 0.f, 1.f) * float(values.size() - 1);
  const size_t from = size_t(place), to = std::min(from + 1, values.size() - 1);
  return mix(values[from], values[to], place - float(from));
}

}  // namespace

Colour Along(const std::vector<Colour>& colours, float part) {
  return SpreadValue(colours, part, Colour(), [](Colour a, Colour b, float t) {
    return Colour{std::lerp(a.r, b.r, t), std::lerp(a.g, b.g, t), std::lerp(a.b, b.b, t),
                  std::lerp(a.a, b.a, t)};
  });
}
float Along(const std::vector<float>& values, float part) {
  return SpreadValue(values, part, 1.f, [](float a, float b, float t) { return std::lerp(a, b, t); });
}

void Particles::OnEnabled() {
  Shown<Particles>::Add(*this);
  Play();
}
void Particles::OnDisabled() {
  Shown<Particles>::Remove(*this);
  Clear();
}

void Particles::Play() {
  particles_.clear();
  random_.Seed(uint32_t(Id()));  // the same picture each time a test runs
  startedAt_ = reached_ = Now().time;
  stoppedAt_ = duration > 0 ? startedAt_ + duration : -1;
  // The burst is paid out as debt in the first Advance.
  owed_ = float(burst);
}
void Particles::Stop() { stoppedAt_ = Now().time; }
void Particles::Clear() {
  Stop();
  particles_.clear();
  owed_ = 0;
}

// Goes by the clock: after the stop the longest possible life, life.y, must still pass.
bool Particles::IsPlaying() const {
  return IsActiveAndEnabled() && (stoppedAt_ < 0 || Now().time < stoppedAt_ + life.y);
}

const std::vector<Particle>& Particles::Current() {
  constexpr float longestStep = 1 / 20.f;
  const double now = Now().time;
  // What happened earlier than one life ago can't be seen any more.
  if (now - reached_ > life.y + longestStep) reached_ = now - life.y;
  // Runs at least once, even with a step of 0, so that a burst shows in the very moment of Play.
  do {
    const float step = std::min(longestStep, float(now - reached_));
    // The last step takes over now itself, as adding a rounded float could stop just short of it.
    reached_ = step < longestStep ? now : reached_ + step;
    Advance(step);
  } while (reached_ < now);
  return particles_;
}

void Particles::Advance(float seconds) {
  // Held at 0, since a strong drag would otherwise turn the velocity round.
  const float kept = std::max(0.f, 1 - drag * seconds);
  for (size_t i = 0; i < particles_.size();) {
    Particle& particle = particles_[i];
    particle.age += seconds;
    if (particle.age >= particle.life) {
      // The last particle fills the gap, and i stays where it is so that this one gets its step
      // too.
      particle = particles_.back();
      particles_.pop_back();
      continue;
    }
    particle.velocity = (particle.velocity + pull * seconds) * kept;
    particle.place += particle.velocity * seconds;
    particle.angle += particle.spin * seconds;
    i++;
  }
  if (stoppedAt_ < 0 || reached_ <= stoppedAt_) owed_ += rate * seconds;
  constexpr size_t most = 2000;  // a slip in content must not hold up the game
  // The debt shrinks even when the list is full, so none piles up. A fraction stays: 1.5 owed
  // throws one and carries 0.5 over.
  for (; owed_ >= 1; owed_--)
    if (particles_.size() < most) Throw();
}

void Particles::Throw() {
  const auto between = [&](Vec2 range) { return random_.Float(range.x, range.y); };
  const auto anywhere = [&] {  // on a ball's surface
    const float z = random_.Float(-1, 1), turn = random_.Float(0, 6.2832f), flat = std::sqrt(1 - z * z);
    return Vec3(std::cos(turn) * flat, std::sin(turn) * flat, z);
  };
  const float length = glm::length(direction);
  Vec3 way = length > 0 ? direction / length : Vec3(0, 1, 0);
  // Turn it by up to the spread, towards any side.
  const float angle = glm::radians(std::clamp(spread, 0.f, 180.f)) * std::sqrt(random_.Uniform());
  Vec3 side = glm::cross(way, anywhere());
  // A random vector almost parallel to the way gives a cross product too short to divide by; the
  // way then stays as it is.
  if (const float sideways = glm::length(side); sideways > 1e-4f)
    way = way * std::cos(angle) + side / sideways * std::sin(angle);

  Particle particle;
  // The cube root fills the ball evenly: an eighth of the particles falls within half the radius.
  particle.place = anywhere() * area * std::cbrt(random_.Uniform());
  particle.velocity = way * between(speed);
  particle.life = std::max(0.01f, between(life));
  particle.size = between(size);
  particle.angle = spin != 0 ? random_.Float(0, 6.2832f) : 0;
  particle.spin = glm::radians(random_.Float(-spin, spin));
  // Particles that don't follow are put into the world once, at birth. The 1 lets the object's
  // place count, the 0 leaves it out of the velocity.
  if (!follows) {
    const Mat4& world = object().WorldMatrix();
    particle.place = world * Vec4(particle.place, 1);
    particle.velocity = world * Vec4(particle.velocity, 0);
    particle.size *= glm::length(Vec3(world[0]));
  }
  particles_.push_back(particle);
}

FIELDS(Particles, picture, material, additive, rate, burst, duration, life, speed, size, direction, spread,
       area, pull, drag, spin, follows, colours, growth, Play, Stop, Clear)

}  // namespace engine
