#include "game/economy/accessors/recipe_theme_accessor.hpp"

#include "game/world_core/exceptions.hpp"

namespace ladle::world {

FIELDS(RecipeTheme, themeIdentifier, color)

RecipeThemeAccessor::RecipeThemeAccessor(std::vector<const RecipeTheme*> themes) {
  for (auto* theme : themes) {
    if (FindTheme(theme->themeIdentifier))
      throw AccessorException(*this, "The theme identifier '" + theme->themeIdentifier + "' is used multiple times!");
    themes_.push_back(theme);
  }
}

const RecipeTheme* RecipeThemeAccessor::FindTheme(const std::string& themeIdentifier) const {
  for (auto* theme : themes_)
    if (theme->themeIdentifier == themeIdentifier) return theme;
  return nullptr;
}
const RecipeTheme& RecipeThemeAccessor::GetTheme(const std::string& themeIdentifier) const {
  if (auto* theme = FindTheme(themeIdentifier)) return *theme;
  throw AccessorException(*this, "Invalid theme identifier '" + themeIdentifier + "'");
}

}  // namespace ladle::world
