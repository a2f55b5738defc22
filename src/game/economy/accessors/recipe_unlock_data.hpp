#pragma once
#include <string>

namespace ladle::world::inline ui {

/// What the popup that celebrates a new recipe is opened with.
struct RecipeUnlockData {
  std::string RecipeIdentifier;
};

}  // namespace ladle::world::inline ui
