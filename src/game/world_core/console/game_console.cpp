#include "game/world_core/console/game_console.hpp"

#include <algorithm>
#include <stdexcept>

#include "engine/device/string_tables.hpp"
#include "game/data/reward.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/currency_controller.hpp"
#include "game/world_core/interfaces/level_controller.hpp"
#include "game/world_core/interfaces/offline_earning_controller.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/interfaces/purchase_controller.hpp"
#include "game/world_core/interfaces/reward_system.hpp"
#include "game/world_core/interfaces/unlock_controller.hpp"
#include "game/world_core/interfaces/upgrade_controller.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/clock.hpp"
#include "kernel/container.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

struct Operation {
  const char *name, *parameters;
  void (*run)(Container& world, Words& words);
};

constexpr int noScreen = -1;

void Add(Container& world, const CurrencyValue& value) {
  world.get<ICurrencyController>().ChangeCurrency(value);
}
IPurchaseController& Shop(Container& world) {
  return world.get<IPurchaseController>();
}
/// For what the rules refuse with no more than a line in the log.
void MustBePossible(bool isPossible) {
  if (!isPossible) throw std::invalid_argument("that cannot be had now: it is too expensive, complete or needs others");
}

const Operation operations[] = {
    {"add-currency", "ID AMOUNT",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       Add(world, {identifier, words.Amount("AMOUNT")});
     }},
    {"add-experience", "AMOUNT",
     [](Container& world, Words& words) {
       Add(world, {world.get<ILevelController>().GetIdentifierForLevelCurrency(), words.Amount("AMOUNT")});
     }},
    {"add-gold", "AMOUNT", [](Container& world, Words& words) { Add(world, {"SC", words.Amount("AMOUNT")}); }},
    {"add-gem", "AMOUNT", [](Container& world, Words& words) { Add(world, {"HC", words.Amount("AMOUNT")}); }},
    {"add-accumulated-offline-income", "AMOUNT",
     [](Container& world, Words& words) {
       world.get<IOfflineEarningController>().IncrementAccumulatedIncomeAmount({"SC", words.Amount("AMOUNT")});
     }},
    {"add-reward", "ID AMOUNT",
     [](Container& world, Words& words) {
       Reward reward;
       std::string identifier = words.Text("ID");
       reward.AddCurrency({identifier, words.Amount("AMOUNT")}).Regenerate(world.get<Clock>());
       world.get<IRewardSystem>().RecogniseReward(reward);
       world.get<IRewardSystem>().RewardSequence({reward}).forget();
     }},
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
    {"unlock-product", "ID",
     [](Container& world, Words& words) { world.get<IUnlockController>().UnlockProduct(words.Text("ID")); }},
    {"unlock-table", "NUMBER",
     [](Container& world, Words& words) { world.get<IUnlockController>().UnlockTable(words.Number("NUMBER")); }},
    {"send-cutters-to-break", "", [](Container& world, Words&) { world.signals().fire(CutterLeaveEvent()); }},
    {"call-cutters-back", "", [](Container& world, Words&) { world.signals().fire(CutterReturnEvent()); }},
    {"set-locale", "LANGUAGE",
     [](Container& world, Words& words) {
       if (!world.get<StringTables>().select(words.Text("LANGUAGE")))
         throw std::invalid_argument("the game does not speak that");
     }},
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
    {"timers", "",
     [](Container& world, Words& words) {
       Utc now = world.get<Clock>().steadyUtc();
       for (auto& timer : world.get<IPersistentEventSaver>().GetSavedTimers())
         words.Tell(timer.Identifier + " " + toText((timer.InvocationTime - now) / std::chrono::seconds(1)) + " s");
     }},
    {"start-timer", "KEY SECONDS",  // bun@1 is the product bun
     [](Container& world, Words& words) {
       std::string key = words.Text("KEY"), identifier;
       auto type = UnlockableEventKeyGenerator::DecipherEventKey(key, identifier);
       world.get<IPersistentTimelineEventManager>().RegisterPersistentEvent(
           key, std::chrono::seconds(words.Number("SECONDS")), identifier, std::string(enumName(type)));
     }},
    {"shorten-timer", "KEY SECONDS",
     [](Container& world, Words& words) {
       std::string key = words.Text("KEY");
       world.get<IPersistentTimelineEventManipulator>().ReducePersistentEventTime(
           key, std::chrono::seconds(words.Number("SECONDS")));
     }},
    {"unlock", "KEY",  // as if the player tapped what waits for him
     [](Container& world, Words& words) { world.get<UnlockAccessor>().AttemptUnlock(words.Text("KEY")); }},
};

/// "AddGold" is "add-gold" too.
bool isSame(std::string_view name, std::string_view typed) {
  auto plain = [](std::string_view text) { return replaceAll(std::string(text), "-", ""); };
  return equalIgnoringCase(plain(name), plain(typed));
}

}  // namespace

std::string GameConsole::Words::Text(const char* what) {
  if (words_.empty()) throw std::invalid_argument(std::string("missing: ") + what);
  std::string word = std::move(words_.front());
  words_.pop_front();
  return word;
}

zeph::BigNum GameConsole::Words::Amount(const char* what) {
  return zeph::BigNum::parse(Text(what));
}

int GameConsole::Words::Number(const char* what) {
  std::string word = Text(what);
  if (auto number = fromText<int>(word)) return *number;
  throw std::invalid_argument(std::string(what) + " is a whole number, not \"" + word + "\"");
}

std::vector<std::string> GameConsole::Run(std::deque<std::string> line) {
  Words words(std::move(line));
  std::string name = words.Text("OPERATION");
  auto* operation = std::find_if(std::begin(operations), std::end(operations),
                                 [&](const Operation& one) { return isSame(one.name, name); });
  if (operation == std::end(operations))
    throw std::invalid_argument("there is no operation \"" + name + "\", but " + join(Usage(), ", "));
  operation->run(world_, words);
  if (!words.IsEmpty()) throw std::invalid_argument("only wanted: " + name + " " + operation->parameters);
  return words.Told();
}

std::vector<std::string> GameConsole::Usage() {
  std::vector<std::string> all;
  for (auto& operation : operations) all.push_back(std::string(operation.name) + " " + operation.parameters);
  return all;
}

}  // namespace ladle::world
