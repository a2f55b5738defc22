/*
 * Keeps one registry of operations for all consoles and runs typed lines against it. Constants of
 * type Operations fill it; Run finds the operation, hands it the rest of the line as Words and
 * returns what it has told. A line that does not fit ends in an exception.
 */
#include "game/world_core/console/game_console.hpp"

#include <map>
#include <stdexcept>
#include <utility>

#include "kernel/text.hpp"

namespace ladle::world {
namespace {

// A local static exists from its first use, so constants in other sources can register in whatever
// order they are initialised. Being a multimap, it keeps a doubled name for Run to report.
std::multimap<std::string_view, GameConsole::Operation>& operations() {
  static std::multimap<std::string_view, GameConsole::Operation> byName;
  return byName;
}

/// "AddGold" is "add-gold" too.
bool isSame(std::string_view name, std::string_view typed) {
  auto plain = [](std::string_view text) { return replaceAll(std::string(text), "-", ""); };
  return equalIgnoringCase(plain(name), plain(typed));
}

}  // namespace

GameConsole::Operations::Operations(std::initializer_list<Operation> added) {
  // The key is only a view of the name, which must therefore live as long as the registry, as a
  // literal does.
  for (const Operation& operation : added) operations().emplace(operation.name, operation);
}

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
  const Operation* operation = nullptr;
  // Looks at every entry, because isSame is looser than the map's keys. The exchange returns the
  // match before, so a second one throws.
  for (auto& [known, one] : operations())
    if (isSame(known, name) && std::exchange(operation, &one))
      throw std::logic_error("two operations are called \"" + name + '"');
  if (!operation) throw std::invalid_argument("there is no operation \"" + name + "\", but " + join(Usage(), ", "));
  operation->run(world_, words);
  // Only the operation knows how many words it takes, so leftovers show after it has run.
  if (!words.IsEmpty()) throw std::invalid_argument("only wanted: " + name + " " + operation->parameters);
  return words.Told();
}

std::vector<std::string> GameConsole::Usage() {
  std::vector<std::string> all;
  for (auto& [name, operation] : operations()) all.push_back(std::string(name) + " " + operation.parameters);
  return all;
}

}  // namespace ladle::world
