#pragma once
#include <string>

#include "kernel/describe.hpp"

namespace ladle::inline data {

/// So many units of a product, as a recipe needs them.
struct Ingredient {
  std::string productIdentifier;
  int amount = 0;

  /// "3 tomato"
  std::string ToString() const;
  bool operator==(const Ingredient&) const = default;
  DESCRIBED(Ingredient);
};

}  // namespace ladle::inline data
