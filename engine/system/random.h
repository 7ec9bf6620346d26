// Random numbers. The game draws from the shared source, which a test or a replay can seed; whoever needs a
// series of its own makes another. A seed gives the same numbers on every machine.
#pragma once
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <random>

namespace engine {

class Random {
 public:
  explicit Random(uint32_t seed) : source_(seed) {}

  // Seeded by the machine until someone calls Seed. Main thread only.
  static Random& Shared() {
    static Random random{std::random_device()()};
    return random;
  }
  void Seed(uint32_t seed) { source_.seed(seed); }

  // From 0 to 1; both ends are possible.
  float Uniform() { return float(source_() >> 8) / float(0xFFFFFF); }
  // From one end to the other; both are possible.
  float Float(float from, float to) { return std::lerp(from, to, Uniform()); }
  // From min up to but not including max; min when there is nothing between them.
  int32_t Int(int32_t min, int32_t max) {
    if (max <= min) return min;
    const uint64_t count = uint64_t(int64_t(max) - min);
    return int32_t(min + int64_t(source_() * count >> 32));
  }

 private:
  std::mt19937 source_;
};

}  // namespace engine
