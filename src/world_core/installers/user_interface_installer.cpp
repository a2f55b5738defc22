/*
 * Binds each configured recipe theme as an instance; with an empty list nothing is bound.
 */
#include "kernel/container.hpp"
#include "world_core/installers/world_installers.hpp"

namespace ladle::world {

FIELDS(UserInterfaceInstaller, recipeThemes_)

void UserInterfaceInstaller::Install(Container& container) {
  for (const RecipeTheme& theme : recipeThemes_) container.bindInstance(theme);
}

}  // namespace ladle::world
