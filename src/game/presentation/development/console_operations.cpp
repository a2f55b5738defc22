/*
 * Defines two console operations that find the previewer in the container and switch the preview
 * with the given ID on or off.
 */
#include "foundation/preview/previewer.hpp"
#include "game/world_core/console/game_console.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"show-preview", "ID",
     [](Container& world, Words& words) { world.get<zeph::IPreviewer>().ActivatePreview(words.Text("ID")); }},
    {"hide-preview", "ID",
     [](Container& world, Words& words) { world.get<zeph::IPreviewer>().DeactivatePreview(words.Text("ID")); }},
};

}  // namespace
}  // namespace ladle::world
