/*
 * Checks the wait between paying for a waiter or table and having it: the timer, the ghost, the
 * ways to shorten the wait and the tick that ends it. Paying starts the timer, the end of the
 * timer shows a tick, and only a tap on the tick adds to what is owned. Time spent away from the
 * game counts towards the wait, so restarts are given a number of seconds.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "game/economy/accessors/staff_accessor.hpp"
#include "game/production/unlocks/pass_unlock_timer_button.hpp"
#include "support/popups.hpp"
#include "support/running_game.hpp"

namespace ladle::world {
namespace {

TEST(SkipButton, AnAdvertisementIsWorthMoreOnALongWait) {
  constexpr int minute = 60, hour = 3600;
  // The pairs lie one second either side of the limits, which belong to the longer wait. With a
  // base of 30 minutes, 7199 s left gives 1800 s, 7200 s gives 3600 s and 43200 s gives 7200 s.
  for (auto [left, cut] : {std::pair{2 * hour - 1, 30}, {2 * hour, 60}, {12 * hour - 1, 60}, {12 * hour, 120}})
    EXPECT_EQ(AdCutSeconds(30 * minute, left), float(cut * minute)) << left;
}

/// The third waiter takes a minute.
struct WaitingForAWaiter : testing::Test, RunningGame {
  // The first purchase is delivered at once and makes two waiters; the second starts the timer
  // that the tests work with.
  WaitingForAWaiter() : RunningGame({.tutorials = Tutorials::Off}) {
    Do("console add-gold 1e12");
    Do("console purchase-waiter");
    Do("console purchase-waiter");
    Do("run 0.5");
  }
  int Waiters() { return Get<WorkersContextAccessor>().GetOwnedWaiterCount(); }
  // Taps again only if the first tap has left the button in sight, so a button that stays must
  // also bear being tapped twice.
  void TapTwice(const std::string& key) {
    Do("tap " + key);
    if (Sees(key)) Do("tap " + key);
    Do("run 1");
  }
};

TEST_F(WaitingForAWaiter, TimerAndTickOutliveTheGameAndOnlyATapBringsHim) {
  // Half a second has already gone, so the display rounds up: 59.5 s reads as a full minute.
  EXPECT_EQ(Text("Timer/Sign/Pop/Time"), "00:01:00");
  RestartUngreeted(*this, 30);
  Do("run 0.5");
  // About 0.5 s before, 30 s away and 0.5 s after leave some 29 s of the 60.
  EXPECT_THAT(Text("Timer/Sign/Pop/Time"), testing::StartsWith("00:00:2"));
  Do("run 31");
  EXPECT_FALSE(Sees("Skip"));
  EXPECT_TRUE(Sees("Tick/Take"));
  RestartUngreeted(*this, 100);
  Do("run 1");
  // The wait is long over, but nobody has tapped, so the third waiter is not counted yet.
  EXPECT_EQ(Waiters(), 2);
  TapTwice("Tick/Take");
  EXPECT_EQ(Waiters(), 3);
  EXPECT_FALSE(Sees("Tick/Take"));
}

TEST_F(WaitingForAWaiter, WhatIsPaidForStandsThereAsAGhostUntilItComes) {
  Do("console purchase-table 3");
  Do("run 0.5");
  auto showsGhosts = [this] { return Shows("WaiterGhost/Model") && Shows("TablePoints/3/table-ghost"); };
  EXPECT_TRUE(showsGhosts());
  RestartUngreeted(*this, 10);
  Do("run 1");
  EXPECT_TRUE(showsGhosts());
  Do("run 60");
  EXPECT_TRUE(Shows("WaiterGhost/Model")) << "he waits for a tap";
  // Points count from 0, so index 2 is the third waiter.
  TapTwice("WaiterPoints/2/Ready/Bubble/Sign/Shift/Tick/Take");
  TapTwice("TablePoints/3/Ready/Bubble/Sign/Shift/Tick/Take");
  EXPECT_FALSE(Shows("WaiterGhost/Model") || Shows("TablePoints/3/table-ghost"));
}

TEST_F(WaitingForAWaiter, TheTickIsThereAfterAnAbsence) {
  RestartUngreeted(*this, 3600);
  Do("run 1.5");
  EXPECT_FALSE(Sees("Skip"));
  EXPECT_TRUE(Sees("Tick/Take"));
}

TEST_F(WaitingForAWaiter, GemsEndTheWaitAndAreTakenOnce) {
  Tap("Skip");
  Do("run 4");
  EXPECT_FALSE(Sees("Pair/Gems"));  // it has closed by itself
  Tap("Skip");
  // Kept as text, because the event has to carry the very price that the button showed; it is
  // parsed only to compare balances.
  std::string price = Text("Pair/Gems");
  zeph::BigNum before = Balance("HC");
  TapTwice("Pair/Gems");
  EXPECT_EQ(Balance("HC"), before - zeph::BigNum::parse(price));
  auto sent = Signals("TimerIncreasedAnalyticsEvent");
  // Two events here would mean that the double tap had paid twice.
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0]["Cost"].text(), price + "-HC");
  EXPECT_EQ(sent[0]["EventName"].text(), "Progression_Timer_Waiter");
  EXPECT_TRUE(Sees("Tick/Take"));
}

TEST_F(WaitingForAWaiter, AnAdvertisementEndsAShortWait) {
  Tap("Skip");
  // With less than a minute left the advertisement covers the whole wait, so the button promises
  // the end of it. The waiter still needs his tap on the tick.
  EXPECT_EQ(Text("Pair/Video"), "Finish");
  Tap("Pair/Video");
  Do("run 10");
  Tap("advertisement/Top/Close");
  Do("run 1");
  EXPECT_TRUE(Sees("Tick/Take"));
}

}  // namespace
}  // namespace ladle::world
