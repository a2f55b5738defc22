/*
 * Drives a timeline of numbered timers by hand, one clock step and one tick at a time, and checks
 * which actions run and in what order. Timers run once or repeat, can be boosted, moved and
 * removed, and stand still while one of their purposes is stopped. The player object supplies
 * pauses, while other stops are made directly on the timeline. Actions append their names to a
 * list that each check empties.
 */
#include "game/world_core/timelines/timeline_system.hpp"

#include <gmock/gmock.h>

#include "kernel/clock.hpp"
#include "support/pausable.hpp"
#include "support/recording_logger.hpp"

using namespace ladle;
using namespace ladle::world;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct Timeline : testing::Test {
  VirtualClock clock;
  RecordingLogger logger;
  Pausable player;
  TimelineSystem timeline{clock, logger, player};
  std::vector<std::string> calls;

  Timeline() { timeline.Initialize(); }

  // Returns the number of the timer, by which the tests address it later. Unless told otherwise
  // the timer stops when the player pauses.
  int add(std::string name, float seconds, bool isContinuous = false,
          std::vector<TimerStopPurpose> purpose = {TimerStopPurpose::OnPause}) {
    return timeline.AddEvent(seconds, isContinuous, [this, name] { calls.push_back(name); }, std::move(purpose));
  }
  // Plays a single frame, however long: the clock must move before the tick, and the timeline sees
  // the whole time as one step.
  void pass(std::chrono::microseconds time) {
    clock.sleep(time);
    clock.tick();
    timeline.Tick();
  }
  std::vector<std::string> called() { return std::exchange(calls, {}); }
};

}  // namespace

// The jump of 2 seconds holds four periods of "often" but brings one call, and the next half
// second brings the second. Numbers count up from 1 and aren't given out again, so the third timer
// gets 3 though the first two are gone.
TEST_F(Timeline, CallsOnceOrAgainAndAgainButOnceAFrame) {
  EXPECT_EQ(add("once", 0), 1);
  EXPECT_EQ(add("often", 0.5f, true), 2);
  pass(0s);
  EXPECT_THAT(called(), ElementsAre("once"));
  EXPECT_FALSE(timeline.EventIdExists(1));
  pass(2s);
  pass(400ms);
  pass(100ms);
  EXPECT_THAT(called(), ElementsAre("often", "often"));
  timeline.RemoveEvent(2);
  pass(2s);
  EXPECT_THAT(called(), ElementsAre());
  EXPECT_EQ(add("next", 1), 3);
}

// A boost that is added and taken away between two ticks leaves no trace: 60 - 41 = 19 seconds
// remain. One that stays doubles the time already passed as well, so 42 seconds count as 84 and
// "slow" is due at once.
TEST_F(Timeline, ABoostCountsForAllOfThePeriod) {
  int slow = add("slow", 60), other = add("other", 55);
  pass(40s);
  timeline.AddBoostForEvent(slow, 2);
  timeline.RemoveBoostForEvent(slow);
  pass(1s);
  EXPECT_THAT(called(), ElementsAre());
  EXPECT_NEAR(double(timeline.GetRemainingTimeForEventId(slow).count()), 19e6, 1e5);
  timeline.AddBoostForEvent(slow, 2);
  timeline.UpdateEventTime(other, 10);
  pass(1s);
  EXPECT_THAT(called(), ElementsAre("other", "slow")) << "in the order of their times without boosts";
}

// "pausing" has 10 seconds left when the player pauses and "new", added during the pause, has all
// of its 5. After the pause they come within 6 and 11 seconds, while "nonstop" has ended during
// it.
TEST_F(Timeline, StoppedTimersGoOnWithTheTimeTheyHadLeft) {
  add("pausing", 60);
  add("nonstop", 60, false, {TimerStopPurpose::Nonstop});
  pass(50s);
  player.pauses(true);
  pass(10min);
  EXPECT_THAT(called(), ElementsAre("nonstop"));
  add("new", 5);
  pass(1min);
  player.pauses(false);
  pass(4s);
  EXPECT_THAT(called(), ElementsAre());
  pass(2s);
  EXPECT_THAT(called(), ElementsAre("new"));
  pass(5s);
  EXPECT_THAT(called(), ElementsAre("pausing"));
}

// "twice" was there for both stops and needs both resumes. "both" waits until neither of its
// purposes holds it. "late" is added after the first resume and isn't held.
TEST_F(Timeline, StopsAreCounted) {
  auto shop = TimerStopPurpose::BoostPopupOpen;
  add("twice", 1, false, {shop});
  timeline.StopTimeline(shop);
  timeline.StopTimeline(shop);
  add("both", 1, false, {shop, TimerStopPurpose::OnPause});
  timeline.StopTimeline(TimerStopPurpose::OnPause);
  timeline.ResumeTimeline(shop);
  add("late", 1, false, {shop});
  pass(5s);
  EXPECT_THAT(called(), ElementsAre("late"));
  timeline.ResumeTimeline(shop);
  timeline.ResumeTimeline(TimerStopPurpose::OnPause);
  pass(2s);
  EXPECT_THAT(called(), ElementsAre("twice", "both"));
}

// The period of 5 seconds runs out while the loop is paused, so the call comes with the next tick,
// even one of no length.
TEST_F(Timeline, APausedLoopIsDueAtOnceWhenItGoesOn) {
  int loop = add("cut", 5, true);
  timeline.ContinuousPause(loop);
  pass(1min);
  EXPECT_THAT(called(), ElementsAre());
  timeline.ContinuousResume(loop);
  pass(0s);
  EXPECT_THAT(called(), ElementsAre("cut"));
}

// Each of the three steps of 5 seconds must bring one call, whether the zone or the time was
// changed before it.
TEST_F(Timeline, ClocksThatAreSetDoNotStallIt) {
  add("stock", 5, true);
  clock.setZone(1h);  // summer time begins
  pass(5s);
  clock.setZone(0h);
  pass(5s);
  clock.setUtc(clock.utc() - 24h);
  pass(5s);
  EXPECT_THAT(called(), ElementsAre("stock", "stock", "stock"));
}

TEST_F(Timeline, ActionsMayAddAndRemoveTimersAndFail) {
  int second = 0;
  // The action gets at second by reference, since that timer is added after this one. It changes
  // the list of timers while the tick goes through it: the removed timer must not run, the 20 new
  // ones must wait for their own second, and the exception must not keep "third" from its turn.
  timeline.AddEvent(1, true,
                    [&] {
                      timeline.RemoveEvent(second);
                      for (int i = 0; i < 20; ++i) add("added", 1);
                      throw std::runtime_error("no table");
                    },
                    {TimerStopPurpose::Nonstop});
  second = add("removed", 1);
  add("third", 1);
  pass(1s);
  EXPECT_THAT(called(), ElementsAre("third"));
  EXPECT_THAT(logger.lines, HasSubstr("E: "));
  pass(1s);
  EXPECT_EQ(called().size(), 20u);
}

// The timers have the numbers 1 and 2. The unknown 7 in the list is logged, and 2, which follows
// it, is left alone. Pausing or asking for the time of an unknown number throws instead.
TEST_F(Timeline, TellsWhenThereIsNoSuchTimer) {
  int first = add("a", 1);
  add("b", 1);
  timeline.RemoveTimerEvents({first, 7, 2});
  EXPECT_TRUE(timeline.EventIdExists(2));
  EXPECT_EQ(logger.lines, "E: Timeline: attempted to remove invalid event id {0} \n");
  EXPECT_ANY_THROW(timeline.ContinuousPause(7));
  EXPECT_ANY_THROW(timeline.GetInvokeTimeForEventId(7));
}
