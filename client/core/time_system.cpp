/*
 * Turns clock readings into stamps in seconds and compares days by UTC.
 */
#include "client/core/time_system.h"

namespace VelGame {

using engine::Clock;

static constexpr int64_t day = 24 * 60 * 60;

TimeSystem::DateTime TimeSystem::DayStar(DateTime curTime) {
  curTime.hour = curTime.minute = curTime.second = 0;
  return curTime;
}

bool TimeSystem::NowNewDay(const DateTime& curTime) {
  const auto then = DayStar(Clock::Utc(curTime.UnixSeconds())),
             today = DayStar(Clock::Utc(Clock::UnixSeconds()));
  // Both sides are cut to midnight, so 23:59 to 00:01 counts as a full day, and 00:01 to 23:59 as
  // none.
  return today.Reading() - then.Reading() >= day;
}

TimeSystem::DateTime TimeSystem::UnixTimeStampToDateTime(double unixTimeStamp) {
  // floor() takes -0.5 to -1, where a plain cast would give 0.
  return Clock::Local(int64_t(std::floor(unixTimeStamp)));
}

int64_t TimeSystem::DataTimeToUnixTimeStamp(const DateTime& nowDataTime) {
  return nowDataTime.Reading() - Clock::Local(0).Reading();
}
int64_t TimeSystem::GetNowTimeStamp() { return DataTimeToUnixTimeStamp(Clock::Local(Clock::UnixSeconds())); }
int64_t TimeSystem::GetNowUTCTimeStamp() { return DataTimeToUnixTimeStamp(Clock::Utc(Clock::UnixSeconds())); }
int64_t TimeSystem::NextUTCDayStamp() {
  // Adding the day before cutting to midnight always gives a later midnight, even at exactly
  // 00:00.
  return DataTimeToUnixTimeStamp(DayStar(Clock::Utc(Clock::UnixSeconds() + day)));
}

}  // namespace VelGame
