/*
 * Gives the game console its commands for purchases and upgrades. Each entry pairs a command's
 * name and parameters with a function that fetches controllers from the container and calls them.
 * Products, recipes and upgrades are first checked here, because a refusal there would be silent,
 * and a failed check is thrown as an exception with a readable reason. The other purchases go
 * straight to the shop.
 */
#include <stdexcept>
#include <utility>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/prerequisites.hpp"
#include "game/world_core/console/game_console.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_ready_controller.hpp"
#include "game/world_core/interfaces/controllers/unlock_timer_controller.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

// Stands in for the screen ID that a purchase reports, since a console command comes from no
// screen.
constexpr int noScreen = -1;

IPurchaseController& Shop(Container& world) {
  return world.get<IPurchaseController>();
}

/// For what the rules refuse with no more than a line in the log. The first reason that holds is told, or else the
/// price.
void MustBePossible(bool isPossible, std::initializer_list<std::pair<bool, const char*>> reasons) {
  // The reasons are read only after a refusal, so one that holds does no harm when the rules allow
  // the action.
  if (isPossible) return;
  for (auto [holds, reason] : reasons)
    if (holds) throw std::invalid_argument(reason);
  // The price is inferred by elimination, so the list of reasons has to cover whatever else can
  // make the rules refuse. A new rule without a reason here would be reported as a lack of money.
  throw std::invalid_argument("it is too expensive");
}
// Turns a refused purchase of a product or recipe into a reason. The order matters when several
// hold: one that is unlocked already is reported as such, even if something it needs is missing.
void MustBeForSale(Container& world, bool isForSale, const std::string& timer, bool isUnlocked, bool hasAllForIt) {
  // A paid unlock may still be running or may be ready to collect, so both controllers are asked
  // for the same key.
  const bool isPaid = world.get<IUnlockTimerController>().HasIdentifier(timer) ||
                      world.get<IUnlockReadyController>().HasIdentifier(timer);
  MustBePossible(isForSale, {{isUnlocked, "it is unlocked already"},
                             {!hasAllForIt, "it needs others, which are not unlocked yet"},
                             {isPaid, "it is paid for, and on its way"}});
}
template <class Data, class Record>
void MustBeUpgradeable(bool isUpgradeable, const Data& data, const Record& saved) {
  // Levels count up to levelStateCount: with a count of 10, a saved level of 10 is the highest,
  // while at 9 a refusal is put down to the price.
  MustBePossible(isUpgradeable, {{saved.currentLevelState >= data.levelStateCount, "it is at its highest level"}});
}

// The second string names the words a command takes, and the functions ask for them by the same
// names, so the two must be changed together.
const GameConsole::Operations operations{
    {"purchase-product-line", "ID",
     [](Container& world, Words& words) { Shop(world).PurchaseProductLine(words.Text("ID"), noScreen); }},
    {"purchase-product", "ID",
     [](Container& world, Words& words) {
       const std::string identifier = words.Text("ID");
       // Asked before the lookups below, so that an unknown identifier is reported by the shop.
       const bool isForSale = Shop(world).CanProductBePurchased(identifier);  // throws when there is none
       const auto& economy = world.get<const EconomicData>();
       const auto& save = world.get<const PersistentStateData>();
       // The key is built from type and identifier just as the purchase builds it; otherwise a
       // running unlock would not be recognised.
       MustBeForSale(world, isForSale, UnlockableEventKeyGenerator::Generate(UnlockType::Product, identifier),
                     save.persistentProductData.Require(identifier)->isUnlocked,
                     HasAllFor(save, Require(economy.products, identifier), economy));
       Shop(world).PurchaseProduct(identifier);
     }},
    {"purchase-recipe", "ID",
     [](Container& world, Words& words) {
       const std::string identifier = words.Text("ID");
       const bool isForSale = Shop(world).CanRecipeBePurchased(identifier);  // throws when there is none
       const auto& save = world.get<const PersistentStateData>();
       // A recipe has no product line to wait for, so its ingredients and prerequisite recipes are
       // all that HasAllFor looks at.
       MustBeForSale(world, isForSale, UnlockableEventKeyGenerator::Generate(UnlockType::Recipe, identifier),
                     save.persistentRecipeData.Require(identifier)->isUnlocked,
                     HasAllFor(save, Require(world.get<const EconomicData>().recipes, identifier)));
       Shop(world).PurchaseRecipe(identifier);
     }},
    {"purchase-table", "NUMBER",
     [](Container& world, Words& words) { Shop(world).PurchaseTable(words.Number("NUMBER"), noScreen); }},
    {"purchase-vip-table", "", [](Container& world, Words&) { Shop(world).PurchaseVIPTable(noScreen); }},
    {"purchase-cook", "", [](Container& world, Words&) { Shop(world).PurchaseCook(noScreen); }},
    {"purchase-waiter", "", [](Container& world, Words&) { Shop(world).PurchaseWaiter(noScreen); }},
    {"upgrade-product", "ID",
     [](Container& world, Words& words) {
       const std::string identifier = words.Text("ID");
       auto& upgrades = world.get<IUpgradeController>();
       // The check and the upgrade get the same currency value, so both decide on the same terms.
       MustBeUpgradeable(upgrades.CanProductBeUpgraded(identifier, {"SC", 0}),
                         Require(world.get<const EconomicData>().products, identifier),
                         *world.get<const PersistentStateData>().persistentProductData.Require(identifier));
       upgrades.UpgradeProduct(identifier, {"SC", 0});
     }},
    {"upgrade-recipe", "ID LEVELS",
     [](Container& world, Words& words) {
       const std::string identifier = words.Text("ID");
       auto& upgrades = world.get<IUpgradeController>();
       MustBeUpgradeable(upgrades.CanRecipeBeUpgraded(identifier, {"SC", 0}),
                         Require(world.get<const EconomicData>().recipes, identifier),
                         *world.get<const PersistentStateData>().persistentRecipeData.Require(identifier));
       // The check above is not told the number of levels; it goes to UpgradeRecipe alone.
       upgrades.UpgradeRecipe(identifier, {"SC", 0}, words.Number("LEVELS"));
     }},
};

}  // namespace
}  // namespace ladle::world
