/*
 * Splits a command line into words, which a command takes from the front, and keeps the table in
 * which commands are found by name. What is taken is gone from the Words, so whatever is left
 * afterwards was not wanted by the command.
 */
#include "app/driver/command.hpp"

#include <cmath>
#include <iterator>
#include <sstream>
#include <utility>

#include "kernel/text.hpp"

namespace ladle {
namespace {

// Made on first use, because Commands objects in other sources fill it during static
// initialisation, whose order across sources is not fixed.
std::map<std::string, Command>& known() {
  static std::map<std::string, Command> all;
  return all;
}

}  // namespace

Words::Words(const std::string& line) {
  std::istringstream stream(line);
  words_.assign(std::istream_iterator<std::string>(stream), {});
}

bool Words::isAtNumber() const {
  return !words_.empty() && fromText<double>(words_.front());
}

std::string Words::next(const char* what) {
  if (words_.empty()) throw Command::Failure(std::string("missing: ") + what);
  std::string word = std::move(words_.front());
  words_.pop_front();
  return word;
}

double Words::number(const char* what) {
  std::string word = next(what);
  auto value = fromText<double>(word);
  // NaN has to be stopped here: it would pass the range check in seconds(), since both comparisons
  // are false for it.
  if (!value || !std::isfinite(*value)) throw Command::Failure(std::string(what) + " is a number, not \"" + word + '"');
  return *value;
}

double Words::seconds() {
  double value = number("SECONDS");
  if (value < 0 || value > 1e9) throw Command::Failure("SECONDS lies between 0 and 1e9");
  return value;
}

std::string Words::rest() {
  std::string text;
  for (auto& word : all()) text += (text.empty() ? "" : " ") + word;
  return text;
}

// Leaves the deque empty, so that isEmpty() holds after all() and rest().
std::deque<std::string> Words::all() {
  return std::exchange(words_, {});
}

Commands::Commands(std::initializer_list<Command> commands) {
  for (const Command& command : commands)
    if (!known().emplace(command.name, command).second)
      throw std::logic_error(std::string("two commands are called ") + command.name);
}

const std::map<std::string, Command>& Commands::all() {
  return known();
}

}  // namespace ladle
