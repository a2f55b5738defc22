/*
 * Gives the game's console two commands over a world's tutorials: one lists the addresses of those
 * not yet complete, the other takes such an address and tries to complete that tutorial.
 */
#include "game/tutorials/tutorial_accessor.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"pending-tutorials", "",
     [](Container& world, Words& words) {
       for (auto& address : world.get<TutorialContextAccessor>().GetAllUncompleteTutorialAddresses())
         words.Tell(address);
     }},
    {"complete-tutorial", "ADDRESS",
     [](Container& world, Words& words) {
       world.get<TutorialContextAccessor>().Get(words.Text("ADDRESS")).TryComplete();
     }},
};

}  // namespace
}  // namespace ladle::world
