#pragma once
#include <deque>
#include <initializer_list>
#include <string>
#include <vector>

#include "foundation/numbers/big_num.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// For developers: does by a typed line what the player would have to earn, and what nobody could. Customers' builds
/// have none. Each folder brings its own operations, in its console_operations.cpp.
class GameConsole final {
 public:
  /// What stands behind the operation's name, and what it has to say. Whoever wants a word that is missing or no such
  /// thing throws.
  class Words {
   public:
    explicit Words(std::deque<std::string> words) : words_(std::move(words)) {}
    std::string Text(const char* what);
    zeph::BigNum Amount(const char* what);
    int Number(const char* what);
    bool IsEmpty() const { return words_.empty(); }

    void Tell(std::string line) { told_.push_back(std::move(line)); }
    const std::vector<std::string>& Told() const { return told_; }

   private:
    std::deque<std::string> words_;
    std::vector<std::string> told_;
  };

  struct Operation {
    const char *name, *parameters;  // "add-currency", "ID AMOUNT"
    void (*run)(Container& world, Words& words);
  };
  /// A constant of this type in any source makes its operations known to every console.
  struct Operations {
    Operations(std::initializer_list<Operation> added);
  };

  INJECTED(GameConsole, (Container & world)) : world_(world) {}

  /// "add-currency SC 500", word by word; answers in lines. Throws what is wrong with it, and what the operation
  /// throws.
  std::vector<std::string> Run(std::deque<std::string> line);
  /// All operations with what they take, by name.
  static std::vector<std::string> Usage();

 private:
  Container& world_;  // asked directly: the console may have whatever there is
};

}  // namespace ladle::world
