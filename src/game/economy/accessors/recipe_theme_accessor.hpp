#pragma once
#include <string>
#include <vector>

#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace ui_visuals {

/// How screens show a kind of recipe.
struct RecipeTheme {
  std::string themeIdentifier;
  Colour color;
  DESCRIBED(RecipeTheme);
};

}  // namespace ui_visuals

inline namespace accessors {

class RecipeThemeAccessor final {
 public:
  /// Throws AccessorException when two have the same identifier.
  INJECTED(RecipeThemeAccessor, (std::vector<const RecipeTheme*> themes));

  /// Throws AccessorException when there is none.
  const RecipeTheme& GetTheme(const std::string& themeIdentifier) const;
  const RecipeTheme* FindTheme(const std::string& themeIdentifier) const;

 private:
  std::vector<const RecipeTheme*> themes_;
};

}  // namespace accessors

}  // namespace ladle::world
