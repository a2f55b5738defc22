/*
 * Pins down how a clock's times relate: scaled and unscaled time, the calendar and steady time.
 * Two tests tick a VirtualClock by hand and wait for nothing, while the last really sleeps,
 * because a DeviceClock follows the time of the machine.
 */
#include "kernel/clock.hpp"

#include <thread>

#include <gtest/gtest.h>

using namespace ladle;

TEST(Clock, VirtualFramesDriveEveryKindOfTime) {
  VirtualClock clock;
  Utc start = clock.utc();
  clock.setScale(0.5);
  // 6000 ticks of 1/60 s are 100 s. The scale of 0.5 halves time() alone and leaves the unscaled
  // time and the calendar as they are.
  for (int i = 0; i < 6000; ++i) clock.tick();
  EXPECT_NEAR(clock.time(), 50, 1e-6);
  EXPECT_NEAR(clock.unscaledTime(), 100, 1e-6);
  EXPECT_LE(std::chrono::abs(clock.utc() - start - std::chrono::seconds(100)), std::chrono::microseconds(1));
  clock.setZone(std::chrono::hours(-2));
  // 100 s after 10:00 UTC, seen two hours further west, it is 8:01:40, which is floored to minute
  // 481 of the day.
  EXPECT_EQ(std::chrono::floor<std::chrono::minutes>(clock.local()).time_since_epoch().count() % 1440, 8 * 60 + 1);
}

TEST(Clock, SteadyTimeCountsSleepAndNoChangeOfTheCalendar) {
  using namespace std::chrono_literals;
  VirtualClock clock;
  clock.tick();
  const Utc start = clock.steadyUtc();
  EXPECT_EQ(start, clock.utc());
  // The changes add up to -2 h. After 5 h of sleep the calendar is therefore only 3 h ahead, while
  // steady time has all 5.
  for (auto change : {-3h, +1h, +48h, -48h}) {
    clock.setUtc(clock.utc() + change);
    clock.tick();
  }
  clock.sleep(5h);
  EXPECT_LT(clock.steadyUtc() - start, 1s) << "until the next frame";
  const double before = clock.time();
  clock.tick();
  EXPECT_EQ(std::chrono::floor<std::chrono::seconds>(clock.steadyUtc() - start), 5h);
  EXPECT_EQ(std::chrono::floor<std::chrono::seconds>(clock.utc() - start), 3h);
  EXPECT_LT(clock.time() - before, 0.1) << "nobody lives through it";
}

TEST(Clock, ADeviceLeavesOutAHitchUnlessItIsThorough) {
  for (bool isThorough : {false, true}) {
    DeviceClock clock;
    clock.setThorough(isThorough);
    clock.tick();
    const double start = clock.stopwatch(), before = clock.unscaledTime();
    const Utc frame = clock.utc();
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    EXPECT_LT(std::chrono::abs(clock.utc() - frame), std::chrono::milliseconds(1)) << "it is still the same frame";
    // The first of these ticks meets the hitch of 0.5 s. A thorough clock makes the 25 ticks worth
    // exactly 25 thoroughFrames, and the other must fall more than 0.1 s behind the stopwatch.
    for (int i = 0; i < 25; ++i) clock.tick();
    const double passed = clock.unscaledTime() - before;
    if (isThorough)
      EXPECT_NEAR(passed, 25 * Clock::thoroughFrame, 1e-6);
    else
      EXPECT_LT(passed, clock.stopwatch() - start - 0.1);
  }
}
