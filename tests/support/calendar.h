// When and where the tests live.
#pragma once
#include <cstdlib>
#include <ctime>

namespace VelGame {

// Each is a Friday, the 15th, at 8:00 UTC. The calendar begins with the first; with JULY=1, with the second.
inline constexpr double januaryMorning = 1'800'000'000, julyMorning = 2'005'027'200;

// Summer time comes in July or in January, and London's clocks were an hour ahead all through 1970.
inline constexpr const char* zones[] = {"Europe/London", "Australia/Sydney", "America/New_York"};

// In place of the machine's, until the test ends. None: the system's own.
inline void SetZone(const char* zone) {
  zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
  tzset();
}

}  // namespace VelGame
