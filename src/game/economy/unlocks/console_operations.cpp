/*
 * Defines three console commands that unlock a product, a table or whatever a key stands for. The
 * first two go straight to IUnlockController, while the last goes through UnlockAccessor, which
 * deciphers the key and picks the controller method for it.
 */
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/interfaces/controllers/unlock_controller.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

const GameConsole::Operations operations{
    {"unlock-product", "ID",
     [](Container& world, Words& words) { world.get<IUnlockController>().UnlockProduct(words.Text("ID")); }},
    {"unlock-table", "NUMBER",
     [](Container& world, Words& words) { world.get<IUnlockController>().UnlockTable(words.Number("NUMBER")); }},
    {"unlock", "KEY",  // as if the player tapped what waits for him
     [](Container& world, Words& words) { world.get<UnlockAccessor>().AttemptUnlock(words.Text("KEY")); }},
};

}  // namespace
}  // namespace ladle::world
