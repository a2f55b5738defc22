/*
 * Offers two console commands that fire the signals for cutters to leave and to return.
 */
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

// Built during static initialisation, so no call here refers to it. Neither command reads its
// words.
const GameConsole::Operations operations{
    {"send-cutters-to-break", "", [](Container& world, Words&) { world.signals().fire(CutterLeaveEvent()); }},
    {"call-cutters-back", "", [](Container& world, Words&) { world.signals().fire(CutterReturnEvent()); }},
};

}  // namespace
}  // namespace ladle::world
