#include "client/core/time_system.h"

#include <gtest/gtest.h>

#include <cstdlib>

using VelGame::TimeSystem;

TEST(TimeSystem, CountsDaysByUtcAndReadsItsClocksByTheZone) {
  const char* before = std::getenv("TZ");
  const std::string zone = before ? before : "";
  setenv("TZ", "UTC-8", 1);                    // eight hours ahead
  constexpr int64_t midnight = 1'709'596'800;  // 2024-03-05 00:00 UTC
  engine::Clock::Replace([] { return midnight + 60.; });
  EXPECT_TRUE(TimeSystem::NowNewDay(midnight - 60));
  EXPECT_FALSE(TimeSystem::NowNewDay(midnight + 30));
  EXPECT_FALSE(TimeSystem::NowNewDay(midnight + 86'000)) << "later today";
  EXPECT_EQ(TimeSystem::UnixTimeStampToDateTime(0).Text(), "1970-01-01 08:00:00");
  EXPECT_EQ(TimeSystem::DayStar(TimeSystem::UnixTimeStampToDateTime(midnight)).Text(), "2024-03-05 00:00:00");
  EXPECT_EQ(TimeSystem::GetNowTimeStamp(), midnight + 60);
  EXPECT_EQ(TimeSystem::GetNowUTCTimeStamp(), midnight + 60 - 8 * 3600);
  engine::Clock::Replace(nullptr);
  before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
}
