/*
 * Checks the time of day in the game, from GameTime arithmetic to actions that wait for an hour.
 * The GameTimeSystem turns the seconds of a clock into game minutes and fires an event for each,
 * and the timeline works from these events, so it needs no tick of its own.
 */
#include "game/world_core/daylight/game_clock.hpp"

#include <gmock/gmock.h>

#include "kernel/clock.hpp"
#include "kernel/signals.hpp"

using namespace ladle;
using namespace ladle::world;
using testing::ElementsAre;

TEST(GameTime, GoesRoundTheClock) {
  // Minutes carry into hours before the day wraps: 25:70 is 26:10, which is 02:10.
  EXPECT_EQ(GameTime(25, 70).text(), "02:10");
  EXPECT_EQ(GameTime(5, -30), GameTime(4, 30));
  EXPECT_EQ(GameTime(5) - GameTime(1, 30), GameTime::parse("03:30"));
  EXPECT_EQ(GameTime(23, 59).AddMinute(), GameTime());
  EXPECT_ANY_THROW(GameTime::parse("7"));

  EXPECT_TRUE(GameTime::IsInBetween(GameTime(23), GameTime(22), GameTime(6)));
  EXPECT_FALSE(GameTime::IsInBetween(GameTime(12), GameTime(22), GameTime(6)));
  EXPECT_FALSE(GameTime::IsInBetween(GameTime(12), GameTime(6), GameTime(6)));
  EXPECT_EQ(GameTime::Normalize(GameTime(6, 30), GameTime(12, 30), GameTime(9, 30)), 0.5f);
  // A time outside the range gives 0, not a value above 1.
  EXPECT_EQ(GameTime::Normalize(GameTime(6), GameTime(12), GameTime(13)), 0);
}

namespace {

struct GameClock : testing::Test {
  VirtualClock clock;
  SignalBus signals;
  GameTimeSettings settings{.startTimeInGameTime = GameTime(7, 28)};  // a minute lasts a second
  std::vector<std::string> told;
  Subscription hearing;

  GameClock() {
    signals.declare<GameTimeChangedEvent>(Audience::Optional);
    hearing = signals.on<GameTimeChangedEvent>([this](auto& event) { told.push_back(event.GameTime.text()); });
  }
  // The clock has to tick before the system, which would otherwise still see the previous step.
  void pass(GameTimeSystem& system, double seconds) {
    clock.setStep(seconds);
    clock.tick();
    system.Tick();
  }
};

}  // namespace

TEST_F(GameClock, TellsEveryMinuteOfALongFrameAndKeepsTheRest) {
  GameTimeSystem system(settings, clock, signals);
  pass(system, 3.5);
  EXPECT_THAT(told, ElementsAre("07:29", "07:30", "07:31"));
  // The half second left over from 3.5 and this one make a full minute, 07:32, which is minute 7 *
  // 60 + 32 = 452 of the day.
  pass(system, 0.5);
  EXPECT_EQ(system.GetGameTime(), GameTime(7, 32));
  EXPECT_FLOAT_EQ(system.GetDayProgress(), 452 / 1440.f);
  clock.setScale(0);
  pass(system, 10);
  EXPECT_EQ(system.GetGameTime(), GameTime(7, 32));
}

TEST_F(GameClock, ActionsRunOnceTheNextTimeItIsSoLate) {
  GameTimeSystem system(settings, clock, signals);
  GameTimeTimeline timeline(signals);
  std::vector<std::string> done;
  Subscriptions actions;
  actions += timeline.AddEvent(GameTime(7, 30), [&](GameTime time) {
    done.push_back(time.text());
    // Added while 07:30 is being handled, so it must wait for the next day and not run in the same
    // round.
    actions += timeline.AddEvent(time, [&](GameTime) { done.push_back("tomorrow"); });
  });
  actions += timeline.AddEvent(GameTime(7, 30), [&](GameTime) { done.push_back("second"); });
  {
    Subscription forgotten = timeline.AddEvent(GameTime(7, 30), [&](GameTime) { done.push_back("never"); });
  }
  pass(system, 10);
  EXPECT_THAT(done, ElementsAre("07:30", "second"));
  // 1440 seconds are one full day, so 07:30 comes exactly once more.
  pass(system, 1440);
  EXPECT_THAT(done, ElementsAre("07:30", "second", "tomorrow"));
}
