/*
 * Defines the console commands for event worlds: one triggers a cycle, one calls the accessor's
 * debug start, and one prints a line for each world with its state and remaining time. Each
 * handler takes what it needs from the container when it is called.
 */
#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/world/event_world_activation_system.hpp"
#include "game/events/world/event_world_triggers.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/text.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"trigger-event-world", "",
     [](Container& world, Words&) {
       // The first trigger in the data is used, and at() throws if there is none.
       const EventWorldTrigger& first = world.get<const EventWorldTriggerData>().triggers.at(0);
       world.get<EventWorldActivationSystem>().TriggerEventWorld(first.targetWorldId, first.triggerIdentifier);
     }},
    {"hurry-event-worlds", "",
     [](Container& world, Words&) { world.get<EventWorldContextAccessor>().DebugStartEventWorld(); }},
    {"event-worlds", "",
     [](Container& world, Words& words) {
       for (auto* event : world.get<EventWorldContextAccessor>().GetAll())
         words.Tell(event->WorldId() + " " + std::string(enumName(event->State())) + " " +
                    toText(int(event->RemainingTime() / std::chrono::minutes(1))) + " min");
     }},
};

}  // namespace
}  // namespace ladle::world
