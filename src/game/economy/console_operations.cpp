#include <stdexcept>

#include "game/world_core/console/game_console.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

constexpr int noScreen = -1;

IPurchaseController& Shop(Container& world) {
  return world.get<IPurchaseController>();
}
/// For what the rules refuse with no more than a line in the log.
void MustBePossible(bool isPossible) {
  if (!isPossible) throw std::invalid_argument("that cannot be had now: it is too expensive, complete or needs others");
}

const GameConsole::Operations operations{
    {"purchase-product-line", "ID",
     [](Container& world, Words& words) { Shop(world).PurchaseProductLine(words.Text("ID"), noScreen); }},
    {"purchase-product", "ID",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       MustBePossible(Shop(world).CanProductBePurchased(identifier));
       Shop(world).PurchaseProduct(identifier);
     }},
    {"purchase-recipe", "ID",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       MustBePossible(Shop(world).CanRecipeBePurchased(identifier));
       Shop(world).PurchaseRecipe(identifier);
     }},
    {"purchase-table", "NUMBER",
     [](Container& world, Words& words) { Shop(world).PurchaseTable(words.Number("NUMBER"), noScreen); }},
    {"purchase-vip-table", "", [](Container& world, Words&) { Shop(world).PurchaseVIPTable(noScreen); }},
    {"purchase-cook", "", [](Container& world, Words&) { Shop(world).PurchaseCook(noScreen); }},
    {"purchase-waiter", "", [](Container& world, Words&) { Shop(world).PurchaseWaiter(noScreen); }},
    {"upgrade-product", "ID",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       auto& upgrades = world.get<IUpgradeController>();
       MustBePossible(upgrades.CanProductBeUpgraded(identifier, {"SC", 0}));
       upgrades.UpgradeProduct(identifier, {"SC", 0});
     }},
    {"upgrade-recipe", "ID LEVELS",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       auto& upgrades = world.get<IUpgradeController>();
       MustBePossible(upgrades.CanRecipeBeUpgraded(identifier, {"SC", 0}));
       upgrades.UpgradeRecipe(identifier, {"SC", 0}, words.Number("LEVELS"));
     }},
};

}  // namespace
}  // namespace ladle::world
