#pragma once
#include <random>

#include "tests/support/finger.h"

namespace VelGame {

// One move after the other, with short pauses; dialogs are closed. A move gets a die: below(n).
void PlayAtRandom(Finger& finger, uint32_t seed, double seconds, auto move) {
  std::mt19937 random(seed);
  const auto below = [&](int top) { return int(random() % unsigned(top)); };
  for (const double end = engine::Now().time + seconds; engine::Now().time < end;) {
    if (!finger.OpenDialogs().empty()) {
      finger.Run(3);  // a new dragon is revealed first
      finger.CloseDialogs();
    }
    move(below);
    finger.Run(0.1f * float(below(5)));
  }
}

}  // namespace VelGame
