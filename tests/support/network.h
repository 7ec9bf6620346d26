#pragma once
#include <chrono>
#include <thread>

#include "tests/support/thing.h"

namespace VelGame {

// The one wait in real time: for bytes that are on their way between two threads. It is over at once unless
// the machine is busy, and ends the test when they never come.
void WaitForNetwork(std::predicate auto arrived, Thing::Line line = Thing::Line::current()) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  while (!arrived()) {
    if (std::chrono::steady_clock::now() > end) GiveUp(line, "client and server never came to rest");
    std::this_thread::yield();
  }
}

}  // namespace VelGame
