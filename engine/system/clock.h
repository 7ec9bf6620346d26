// The calendar clock. (The time of a frame is the world's.) A test puts its own time in its place.
#pragma once
#include <cmath>
#include <cstdint>
#include <functional>
#include <string>

namespace engine {

// A reading of a calendar clock, in local time or in UTC.
struct DateTime {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  bool isUtc = false;

  bool operator==(const DateTime&) const = default;
  // "2024-03-05 17:45:09"
  std::string Text() const;
  // Whole seconds from 1970-01-01 00:00:00 to this reading, whatever its zone.
  int64_t Reading() const;
  int64_t UnixSeconds() const;
};

class Clock {
 public:
  static int64_t UnixSeconds() { return int64_t(std::floor(Now())); }
  // With its fraction.
  static double Now();

  static DateTime Utc(int64_t unixSeconds);
  static DateTime Local(int64_t unixSeconds);

  // Unix seconds from elsewhere than the machine; none gives the machine back its clock.
  static void Replace(std::function<double()> source);
};

}  // namespace engine
