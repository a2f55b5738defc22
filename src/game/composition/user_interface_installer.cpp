/*
 * Binds the click manager, the recipe themes from the settings and, where there is one, the UI
 * loader of the installer's own object.
 */
#include "engine/scene/object.hpp"
#include "game/composition/world_installers.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/world_core/taps/world_click_manager.hpp"
#include "kernel/injection/container.hpp"

namespace ladle::world {

FIELDS(UserInterfaceInstaller, recipeThemes_)

void UserInterfaceInstaller::Install(Container& container) {
  container.bind<WorldClickManager>().andInterfaces();
  // One binding for each theme, so an empty list binds none.
  for (const RecipeTheme& theme : recipeThemes_) container.bindInstance(theme);
  // An object without a UILoader is allowed; then nothing is bound for it.
  if (auto* loader = object().get<UILoader>()) container.bindInstance(*loader);
}

}  // namespace ladle::world
