#include "game/composition/world_installers.hpp"
#include "kernel/container.hpp"

namespace ladle::world {

FIELDS(UserInterfaceInstaller, recipeThemes_)

void UserInterfaceInstaller::Install(Container& container) {
  for (const RecipeTheme& theme : recipeThemes_) container.bindInstance(theme);
}

}  // namespace ladle::world
