/*
 * Drives the restaurant's clock from real frame time and lets others wait for a time of day. The
 * system gathers milliseconds on each tick, moves the time on minute by minute and fires an event
 * for each. The timeline listens for that event and runs the callbacks kept under the minute that
 * has begun.
 */
#include "game/world_core/daylight/game_clock.hpp"

#include <cstdio>
#include <stdexcept>

#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline game_time {

CLASS_SPACE("GameTimeClock")
CLASS_NAME(GameTimeTimeline, "GameTimeTimeline.GameTimeTimeline")
CLASS_NAME(IGameTimeTimeline, "GameTimeTimeline.IGameTimeTimeline")
CLASS_NAME(GameTimeTimelineInstaller, "GameTimeTimeline.GameTimeTimelineInstaller")

FIELDS(GameTimeChangedEvent, GameTime, DayProgress)
FIELDS(GameTimeSettings, startTimeInGameTime, oneDayInRealTime)
FIELDS(GameTimeInstaller, dayNightSettings)
FIELDS(GameTimeTimelineInstaller)

GameTime GameTime::parse(std::string_view text) {
  auto parts = split(text, ':');
  auto hours = fromText<int>(parts[0]), minutes = fromText<int>(parts.back());
  // A text without a colon still has a last part, so "7" gets as far as this check and throws. The
  // numbers aren't held to a range: "25:00" becomes 01:00 in the constructor.
  if (parts.size() != 2 || !hours || !minutes)
    throw std::invalid_argument("a time of day is like 07:30, not \"" + std::string(text) + "\"");
  return {*hours, *minutes};
}

std::string GameTime::text() const {
  char text[8];
  std::snprintf(text, sizeof text, "%02d:%02d", hours(), minutes());
  return text;
}

GameTimeSystem::GameTimeSystem(GameTimeSettings settings, const Clock& clock, SignalBus& signals)
    : clock_(clock),
      signals_(signals),
      currentGameTime_(settings.startTimeInGameTime),
      realMilisecondsPerGameMinute_(int(std::chrono::milliseconds(settings.oneDayInRealTime.ToTimeSpan()) /
                                        GameTime::minutesOfDay / std::chrono::milliseconds(1))) {
  // These are whole milliseconds: a day of 24 real minutes gives 1440000 / 1440 = 1000, but one of
  // 1439 ms gives 0, with which the loop in Tick would never end.
  if (realMilisecondsPerGameMinute_ < 1) throw std::invalid_argument("The restaurant's day is too short");
}

void GameTimeSystem::Tick() {
  heldUp_ += int(clock_.delta() * 1000);
  // One frame may hold several minutes: at 1000 ms each, 2500 ms fire two events and leave 500 for
  // the next frame. The time moves on before the event is fired, so listeners that ask the system
  // get the same minute.
  for (; heldUp_ >= realMilisecondsPerGameMinute_; heldUp_ -= realMilisecondsPerGameMinute_) {
    currentGameTime_ = currentGameTime_.AddMinute();
    signals_.fire(GameTimeChangedEvent{currentGameTime_, GetDayProgress()});
  }
}

GameTimeTimeline::GameTimeTimeline(SignalBus& signals)
    : listening_(signals.on<GameTimeChangedEvent>([this](auto& event) { OnGameTimeChanged(event); })) {}

Subscription GameTimeTimeline::AddEvent(GameTime gameTime, std::function<void(GameTime)> action) {
  return addedEvents_[gameTime].add(std::move(action));
}

void GameTimeTimeline::OnGameTimeChanged(const GameTimeChangedEvent& event) {
  // Taking the whole entry out of the map before the call is what makes its callbacks run only
  // once.
  auto now = addedEvents_.extract(event.GameTime);  // what is added meanwhile is for tomorrow
  if (now) now.mapped()(event.GameTime);
}

void GameTimeInstaller::Install(Container& container) {
  container.signals().declare<GameTimeChangedEvent>(Audience::Optional);
  container.bind<GameTimeSystem>().given(dayNightSettings).asInterfaces().atStart();
}

void GameTimeTimelineInstaller::Install(Container& container) {
  container.bind<GameTimeTimeline>().asInterfaces().atStart();
}

}  // namespace ladle::world::inline game_time
