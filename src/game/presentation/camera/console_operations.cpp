/*
 * Defines a console operation that reads a number and passes it as a size to the given world's
 * camera test interface.
 */
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/interfaces/camera.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

const GameConsole::Operations operations{
    {"zoom", "SIZE",
     [](Container& world, GameConsole::Words& words) {
       world.get<ICameraTest>().TestZoom(float(words.Number("SIZE")));
     }},
};

}  // namespace
}  // namespace ladle::world
