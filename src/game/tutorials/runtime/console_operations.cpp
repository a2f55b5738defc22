/*
 * Defines a console operation that requests the tutorial at a typed address, subject to the
 * starter's usual checks and queue.
 */
#include "game/tutorials/runtime/tutorial_starter.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

const GameConsole::Operations operations{
    {"start-tutorial", "ADDRESS",
     [](Container& world, GameConsole::Words& words) {
       // Not awaited, because the request ends only after the tutorial does.
       world.get<TutorialStarter>().TutorialSequence(words.Text("ADDRESS")).forget();
     }},
};

}  // namespace
}  // namespace ladle::world
