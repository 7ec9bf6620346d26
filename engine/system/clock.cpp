/*
 * Reads the time as seconds since 1970 and turns it into calendar fields and back. Clock::Now asks
 * the source given to Replace, or the system clock while that is empty. Utc and Local split the
 * seconds through FromTm; Reading and UnixSeconds go back through ToTm.
 */
#include "engine/system/clock.h"

#include <chrono>
#include <cstdio>
#include <ctime>

namespace engine {

namespace {

std::function<double()>& ClockSource() {
  static std::function<double()>& source = *new std::function<double()>;
  return source;
}

DateTime FromTm(const std::tm& tm, bool isUtc) {
  return {tm.tm_year + 1900, tm.tm_mon + 1, tm.tm_mday, tm.tm_hour, tm.tm_min, tm.tm_sec, isUtc};
}

// std::tm counts years from 1900 and months from 0: March 2024 becomes 124 and 2.
std::tm ToTm(const DateTime& date) {
  std::tm tm{};
  tm.tm_year = date.year - 1900;
  tm.tm_mon = date.month - 1;
  tm.tm_mday = date.day;
  tm.tm_hour = date.hour;
  tm.tm_min = date.minute;
  tm.tm_sec = date.second;
  tm.tm_isdst = -1;  // the zone's own rules tell
  return tm;
}

}  // namespace

double Clock::Now() {
  if (ClockSource()) return ClockSource()();
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

void Clock::Replace(std::function<double()> source) { ClockSource() = std::move(source); }

DateTime Clock::Utc(int64_t unixSeconds) {
  const std::time_t time = unixSeconds;
  std::tm tm{};
  gmtime_r(&time, &tm);
  return FromTm(tm, true);
}

DateTime Clock::Local(int64_t unixSeconds) {
  const std::time_t time = unixSeconds;
  std::tm tm{};
  tzset();  // localtime_r need not follow a changed zone by itself
  localtime_r(&time, &tm);
  return FromTm(tm, false);
}

std::string DateTime::Text() const {
  char text[80];
  std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d:%02d", year, month, day, hour, minute, second);
  return text;
}

// Takes the fields as if they were UTC: 01:00:00 on the first day gives 3600 in every zone.
int64_t DateTime::Reading() const {
  std::tm tm = ToTm(*this);
  return timegm(&tm);
}

int64_t DateTime::UnixSeconds() const {
  std::tm tm = ToTm(*this);
  return isUtc ? timegm(&tm) : mktime(&tm);
}

}  // namespace engine
