#include "world_core/console/game_console.hpp"

#include <algorithm>
#include <stdexcept>

#include "kernel/container.hpp"
#include "kernel/text.hpp"
#include "world_core/interfaces/currency_controller.hpp"
#include "world_core/interfaces/level_controller.hpp"
#include "world_core/interfaces/upgrade_controller.hpp"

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

void GameConsole::Run(std::deque<std::string> line) {
  Words words(std::move(line));
  std::string name = words.Text("OPERATION");
  auto* operation = std::find_if(std::begin(operations), std::end(operations),
                                 [&](const Operation& one) { return name == one.name; });
  if (operation == std::end(operations))
    throw std::invalid_argument("there is no operation \"" + name + "\", but " + join(Usage(), ", "));
  operation->run(world_, words);
  if (!words.IsEmpty()) throw std::invalid_argument("only wanted: " + name + " " + operation->parameters);
}

std::vector<std::string> GameConsole::Usage() {
  std::vector<std::string> all;
  for (auto& operation : operations) all.push_back(std::string(operation.name) + " " + operation.parameters);
  return all;
}

}  // namespace ladle::world
