#include "world_core/console/game_console.hpp"

#include <algorithm>
#include <stdexcept>

#include "kernel/container.hpp"
#include "kernel/text.hpp"
#include "world_core/interfaces/currency_controller.hpp"
#include "world_core/interfaces/level_controller.hpp"
#include "world_core/interfaces/persistent_timeline.hpp"
#include "world_core/interfaces/unlock_controller.hpp"
#include "world_core/interfaces/upgrade_controller.hpp"
#include "world_core/unlockable_event_key.hpp"

namespace ladle::world {
namespace {

using Words = GameConsole::Words;

struct Operation {
  const char *name, *parameters;
  void (*run)(Container& world, Words& words);
};

const Operation operations[] = {
    {"add-currency", "ID AMOUNT",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       world.get<ICurrencyController>().ChangeCurrency({identifier, words.Amount("AMOUNT")});
     }},
    {"add-experience", "AMOUNT",
     [](Container& world, Words& words) {
       auto& level = world.get<ILevelController>();
       world.get<ICurrencyController>().ChangeCurrency({level.GetIdentifierForLevelCurrency(), words.Amount("AMOUNT")});
     }},
    {"upgrade-product", "ID",
     [](Container& world, Words& words) {
       world.get<IUpgradeController>().UpgradeProduct(words.Text("ID"), {"SC", 0});
     }},
    {"upgrade-recipe", "ID LEVELS",
     [](Container& world, Words& words) {
       std::string identifier = words.Text("ID");
       world.get<IUpgradeController>().UpgradeRecipe(identifier, {"SC", 0}, words.Number("LEVELS"));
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
     [](Container& world, Words& words) {
       auto& unlocks = world.get<IUnlockController>();
       std::string identifier;
       switch (UnlockableEventKeyGenerator::DecipherEventKey(words.Text("KEY"), identifier)) {
         case UnlockType::ProductLine:
           return unlocks.UnlockProductLine(identifier);
         case UnlockType::Product:
           return unlocks.UnlockProduct(identifier);
         case UnlockType::Recipe:
           return unlocks.UnlockRecipe(identifier);
         case UnlockType::Table:
           return unlocks.UnlockTable(fromText<int>(identifier).value_or(-1));
         case UnlockType::Waiter:
           return unlocks.UnlockWaiter();
         case UnlockType::Chef:
           return unlocks.UnlockCook();
         case UnlockType::VIPTable:
           return unlocks.UnlockVIPTable();
       }
     }},
};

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
                                 [&](const Operation& one) { return name == one.name; });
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
