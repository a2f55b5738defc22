#include "kernel/clock.hpp"

#include <gtest/gtest.h>

using namespace ladle;

TEST(Clock, VirtualFramesDriveEveryKindOfTime) {
  VirtualClock clock;
  Utc start = clock.utc();
  clock.setScale(0.5);
  for (int i = 0; i < 6000; ++i) clock.tick();
  EXPECT_NEAR(clock.time(), 50, 1e-6);
  EXPECT_NEAR(clock.unscaledTime(), 100, 1e-6);
  EXPECT_LE(std::chrono::abs(clock.utc() - start - std::chrono::seconds(100)), std::chrono::microseconds(1));
  clock.setZone(std::chrono::hours(-2));
  EXPECT_EQ(std::chrono::floor<std::chrono::minutes>(clock.local()).time_since_epoch().count() % 1440, 8 * 60 + 1);
}

TEST(Clock, SteadyTimeGoesForwardWhereTheCalendarIsSetBack) {
  VirtualClock clock;
  clock.tick();
  Utc start = clock.steadyUtc();
  clock.setUtc(clock.utc() - std::chrono::hours(3));
  clock.tick();
  clock.setUtc(clock.utc() + std::chrono::hours(1));
  clock.tick();
  auto passed = std::chrono::floor<std::chrono::seconds>(clock.steadyUtc() - start);
  EXPECT_EQ(passed, std::chrono::hours(1));
}

TEST(Clock, SteadyTimeStandsStillUntilTheNextFrameHasSeenTheChange) {
  VirtualClock clock;
  clock.tick();
  Utc before = clock.steadyUtc();
  clock.setUtc(clock.utc() - std::chrono::hours(3));
  EXPECT_EQ(clock.steadyUtc(), before);
}
