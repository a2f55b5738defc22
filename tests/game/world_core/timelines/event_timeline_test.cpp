/*
 * Runs a timeline of named events on a virtual clock and compares the order in which their actions
 * append names to a list. Events are due at absolute times, are looked up by their key, and can be
 * moved, stopped for a purpose and resumed. Trackers read the same timeline through a handler and
 * report the time left to a bound callback. The tests advance time through the loop, except where
 * a change must take effect inside the call itself.
 */
#include <gmock/gmock.h>

#include "game/world_core/timelines/event_timeline_system.hpp"
#include "game/world_core/timelines/event_tracker.hpp"
#include "kernel/random.hpp"
#include "support/recording_logger.hpp"

using namespace ladle;
using namespace ladle::world::TimelineEventSystem;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {

// An event that names OnPause as a purpose to stop for, which the events made by add() in these
// tests don't react to. Moving it overwrites its one time, so the request time moves along with
// the invocation time.
struct PausingEvent final : ITimelineEvent {
  PausingEvent(std::string name, Utc time, std::function<void()> action)
      : name(std::move(name)), time(time), action(std::move(action)) {}
  const std::string& GetIdentifier() const override { return name; }
  Utc GetRequestTime() const override { return time; }
  Utc GetInvocationTime() const override { return time; }
  void OnTimelineEvent() override { action(); }
  void SetInvocationTime(Utc later) override { time = later; }
  const std::vector<TimerStopPurpose>& StopPurposes() const override { return purposes; }

  std::string name;
  Utc time;
  std::function<void()> action;
  std::vector<TimerStopPurpose> purposes{TimerStopPurpose::OnPause};
};

struct EventTimeline : testing::Test {
  Loop loop{std::make_unique<VirtualClock>()};
  VirtualClock& clock = static_cast<VirtualClock&>(loop.clock());
  RecordingLogger logger;
  Random random{1};
  Owned<TimelineSystem> timeline = makeOwned<TimelineSystem>(clock, random, logger, nullptr);
  TimelineEventTrackerHandler handler{clock, {timeline.get()}};
  std::vector<std::string> calls;

  auto call(std::string name) {
    return [this, name] { calls.push_back(name); };
  }
  // The name serves as key too, so a second event of the same name is refused while the first is
  // waiting. The due time comes from the steady clock, which setUtc() doesn't disturb.
  void add(std::string name, std::chrono::seconds in) { timeline->AddEvent(clock.steadyUtc() + in, call(name), name); }
  // Empties the list as it returns it, so each check sees just the calls since the one before.
  std::vector<std::string> called() { return std::exchange(calls, {}); }
};

}  // namespace

// The game's speed is zero throughout, yet events fall due. Two events at 2 seconds keep the order
// in which they were added, and the refused duplicate doesn't pull "second" forward to 1 second.
// "late" comes after 2.1 + 1 seconds, past its 3, despite the clock being set back by two days.
TEST_F(EventTimeline, EventsHappenInTheirOrderWhateverTheSpeedOfTheGame) {
  clock.setScale(0);
  add("late", 3s);
  add("first", 2s);
  add("second", 2s);
  add("second", 1s);
  EXPECT_THAT(logger.lines, HasSubstr("W: TimelineSystem: Attempted to add event with key second."));
  loop.run(1.9);
  EXPECT_THAT(called(), ElementsAre());
  loop.run(0.2);
  EXPECT_THAT(called(), ElementsAre("first", "second"));
  add("past", -1h);
  EXPECT_THAT(called(), ElementsAre("past")) << "inside the call";
  clock.setUtc(clock.utc() - 48h);
  loop.run(1);
  EXPECT_THAT(called(), ElementsAre("late")) << "though the clock was set back";
}

// The outer event is due at once and runs inside AddEvent. The one it adds is due even earlier but
// waits until the running action has ended, and the exception doesn't keep it from running.
TEST_F(EventTimeline, AnEventMayFailAndAddOthers) {
  timeline->AddEvent(clock.utc(), [this] {
    add("due already", -1s);
    calls.push_back("failing");
    throw std::runtime_error("burnt");
  });
  EXPECT_THAT(called(), ElementsAre("failing", "due already"));
  EXPECT_THAT(logger.lines, HasSubstr("W: TimelineSystem: An error occured during event execution."));
}

// Both events are due after 10 seconds, but the stopped one stands for 30 and moves to 40. At 39
// seconds nothing has happened, at 41 it has. Resuming returns the key of the moved event with the
// time it was moved by.
TEST_F(EventTimeline, StoppedEventsHappenLaterByTheTimeTheyStood) {
  auto due = clock.steadyUtc() + 10s;
  timeline->AddEvent({std::make_shared<PausingEvent>("pausing", due, call("pausing"))});
  add("nonstop", 10s);
  timeline->StopTimeline(TimerStopPurpose::OnPause);
  loop.run(30);
  EXPECT_THAT(called(), ElementsAre("nonstop"));
  EXPECT_TRUE(timeline->TryGetTimelineEvent("pausing"));
  auto resumed = timeline->ResumeTimeline(TimerStopPurpose::OnPause);
  EXPECT_THAT(resumed, ElementsAre(Pair("pausing", testing::AllOf(testing::Gt(29s), testing::Lt(31s)))));
  loop.run(9);
  EXPECT_THAT(called(), ElementsAre());
  loop.run(2);
  EXPECT_THAT(called(), ElementsAre("pausing"));
}

TEST_F(EventTimeline, ATrackerCountsDownInWholeSecondsAndFollowsMoves) {
  std::vector<long> ticks;
  auto tick = [&](Utc::duration left) { ticks.push_back(left / 1s); };
  timeline->AddEvent(clock.utc() + 4200ms, [] {}, "soup");
  auto tracker = handler.GetTracker("soup");
  EXPECT_EQ(tracker->SecondsLeft(), 4);
  Subscription binding = tracker->BindToRemainingTime(tick);
  // The binding alone must keep the countdown going once the tracker is let go.
  tracker = nullptr;
  loop.run(6);
  EXPECT_THAT(std::exchange(ticks, {}), ElementsAre(5, 4, 4, 3, 3, 2, 2, 1, 0));

  add("stew", 60s);
  binding = handler.GetTracker("stew")->BindToRemainingTime(tick);
  timeline->ReduceEventInvocationTime("stew", 10s);
  timeline->IncreaseEventInvocationTime("stew", 30s);
  timeline->ReduceEventInvocationTime("stew", 80s);
  // Without a frame in between, binding reports 60 and each move reports the new rest: 60 - 10 =
  // 50, 50 + 30 = 80, 80 - 80 = 0. Reaching zero runs the event inside the call, after which its
  // key is gone and a further move throws.
  EXPECT_THAT(std::exchange(ticks, {}), ElementsAre(60, 50, 80, 0));
  EXPECT_THAT(called(), ElementsAre("stew"));
  EXPECT_ANY_THROW(timeline->ReduceEventInvocationTime("stew", 1s));

  // A key without an event can still be tracked: it reports zero once and then stays silent.
  binding = handler.GetTracker("nothing")->BindToRemainingTime(tick);
  loop.run(1);
  EXPECT_THAT(ticks, ElementsAre(0));
}
