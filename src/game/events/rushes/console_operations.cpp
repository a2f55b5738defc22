/*
 * Adds the console operation "rushes", which tells the score and the minutes left of each running
 * rush.
 */
#include "game/events/rushes/weekly_events_accessor.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"

namespace ladle::world {
namespace {

void TellRushes(Container& world, GameConsole::Words& words) {
  for (WeeklyEventType type : WeeklyEventsAccessor::Rushes) {
    IEventRushAccessor& rush = world.get<WeeklyEventsAccessor>().Rush(type);
    if (!rush.IsRunning()) continue;
    std::chrono::minutes left{};
    // Registering calls back at once while the rush runs, so left is filled before the next line.
    // The subscription ends with this turn of the loop. Rounding makes 100 seconds 2 minutes.
    Subscription once =
        rush.RegisterToRemainingTime([&](auto time) { left = std::chrono::round<decltype(left)>(time); });
    words.Tell(std::string(enumName(type)) + ": " + toText(rush.GetScore()) + " points, " + toText(left.count()) +
               " minutes left");
  }
}

const GameConsole::Operations operations{{"rushes", "", TellRushes}};

}  // namespace
}  // namespace ladle::world
