#pragma once
#include <deque>
#include <initializer_list>
#include <map>
#include <stdexcept>
#include <string>

#include "kernel/json.hpp"

namespace ladle {

class Driver;

/// What stands behind a command's name. Whoever wants a word that is missing or no such thing throws; `what` is its
/// name in the message.
class Words {
 public:
  explicit Words(const std::string& line);

  bool isEmpty() const { return words_.empty(); }
  /// Whether the next word is a number.
  bool isAtNumber() const;

  std::string next(const char* what);
  double number(const char* what);
  double seconds();
  /// All that is left, as one text or word by word.
  std::string rest();
  std::deque<std::string> all();

 private:
  std::deque<std::string> words_;
};

/// What the driver can be told. It takes its words, adds to an answer that says "ok" already, and throws what is wrong.
struct Command {
  using Failure = std::invalid_argument;

  const char *name, *parameters;
  void (*run)(Driver& driver, Words& words, JsonNode& answer);
};

/// Makes commands known by being there, so that no list has to name them:
///
///   const Commands commands{{"run", "SECONDS", run}, {"quit", "", quit}};
class Commands {
 public:
  Commands(std::initializer_list<Command> commands);
  static const std::map<std::string, Command>& all();
};

/// A list of texts for an answer.
JsonNode listOf(const auto& texts) {
  JsonNode list = JsonNode::list();
  for (auto& text : texts) list.add(text);
  return list;
}

}  // namespace ladle
