#pragma once
#include <string>
#include <vector>

#include "kernel/task.hpp"

namespace ladle::universe {

/// Asks a developer, while a world loads, which of its tutorials he wants to play. Other builds have none.
class ITutorialToggle {
 public:
  virtual ~ITutorialToggle() = default;
  /// Of the preference that is 1 for a tutorial which he does not want.
  static std::string AutocompleteKey(const std::string& tutorial) { return "AUTOCOMPLETE_" + tutorial; }
  /// Ends when he has chosen.
  virtual Task<> Begin(std::string worldIdentifier, std::vector<std::string> tutorials) = 0;
};

}  // namespace ladle::universe
