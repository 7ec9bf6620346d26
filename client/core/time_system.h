// Dates and time stamps of offers, cards, adverts and countdowns.
#pragma once
#include "client/core/singleton.h"
#include "engine/system/clock.h"

namespace VelGame {

// Time stamps count seconds from 1970. Those that the game makes itself follow a clock's reading, not the
// true time, and are compared only with each other. The server's are true: engine::Clock::UnixSeconds().
class TimeSystem : public Singleton<TimeSystem> {
 public:
  using DateTime = engine::DateTime;

  void Init() override {}

  static DateTime DayStar(DateTime curTime);  // 00:00 of that day
  // Since then a new day has begun, by UTC.
  static bool NowNewDay(const DateTime& curTime);
  static bool NowNewDay(int64_t timeStamp) { return NowNewDay(engine::Clock::Utc(timeStamp)); }

  static DateTime UnixTimeStampToDateTime(double unixTimeStamp);  // in local time
  static int64_t DataTimeToUnixTimeStamp(const DateTime& nowDataTime);
  static int64_t GetNowTimeStamp();     // from the local clock
  static int64_t GetNowUTCTimeStamp();  // from the clock in UTC
  static int64_t NextUTCDayStamp();     // what that will read at the next midnight
};

}  // namespace VelGame
