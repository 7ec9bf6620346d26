#include "client/core/time_system.h"

#include <gtest/gtest.h>

#include "tests/support/calendar.h"

using VelGame::SetZone;
using VelGame::TimeSystem;

TEST(TimeSystem, CountsDaysByUtcAndReadsItsClocksByTheZone) {
  SetZone("UTC-8");                            // eight hours ahead
  constexpr int64_t midnight = 1'709'596'800;  // 2024-03-05 00:00 UTC
  engine::Clock::Replace([] { return midnight + 60.; });
  EXPECT_TRUE(TimeSystem::NowNewDay(midnight - 60));
  EXPECT_FALSE(TimeSystem::NowNewDay(midnight + 30));
  EXPECT_FALSE(TimeSystem::NowNewDay(midnight + 86'000)) << "later today";
  EXPECT_EQ(TimeSystem::UnixTimeStampToDateTime(0).Text(), "1970-01-01 08:00:00");
  EXPECT_EQ(TimeSystem::DayStar(TimeSystem::UnixTimeStampToDateTime(midnight)).Text(), "2024-03-05 00:00:00");
  EXPECT_EQ(TimeSystem::GetNowTimeStamp(), midnight + 60);
  EXPECT_EQ(TimeSystem::GetNowUTCTimeStamp(), midnight + 60 - 8 * 3600);

  SetZone("WINTER-2SUMMER,J1,J64/3");  // the clocks go back at that midnight: 2:30 comes before it and after
  EXPECT_TRUE(TimeSystem::NowNewDay(midnight - 1800));
  EXPECT_FALSE(TimeSystem::NowNewDay(midnight + 1800));
  engine::Clock::Replace(nullptr);
}
