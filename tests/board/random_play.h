#pragma once
#include <random>

#include "tests/support/finger.h"

namespace VelGame {

constexpr int smallScroll = 24;  // an item: each begins by itself, and takes dragons from under the finger

// One move after the other, with short pauses; dialogs are closed. A move gets a die: below(n).
void PlayAtRandom(Finger& finger, uint32_t seed, double seconds, auto move) {
  std::mt19937 random(seed);
  const auto below = [&](int top) { return int(random() % unsigned(top)); };
  for (const double end = engine::Now().time + seconds; engine::Now().time < end;) {
    if (!finger.OpenDialogs().empty()) {
      finger.Run(3);  // a new dragon is revealed first
      finger.CloseDialogs();
      // A dialog that goes by itself leaves the back key to the question whether to quit.
      if (finger.Sees("DlgCloseGame")) finger.Tap("DlgCloseGame/Cancel");
    }
    move(below);
    finger.Run(0.1f * float(below(5)));
  }
}

}  // namespace VelGame
