/*
 * Binds the download steps and the systems of a played world that use them, along with the loader
 * of the menu's dishes. Those bound with atStart work unasked, while the bundle loader serves
 * whoever calls it.
 */
#include "engine/scene/scene_installer.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/content/world/bundle_loader_system.hpp"
#include "game/content/world/next_world_loader_system.hpp"
#include "game/content/world/recipe_loader_system.hpp"
#include "game/content/world/world_download_steps.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline installers {

/// What loads content while a world is played.
class WorldContentInstaller final : public SceneInstaller {
 public:
  void Install(Container& container) override {
    container.bind<WorldDownloadSteps>();
    container.bind<BundleLoaderSystem>();
    container.bind<RecipeLoaderSystem>().andInterfaces().atStart();
    // Bound by its interfaces alone, as it is driven through Initialize and Dispose and not called
    // by its class.
    if (enableNextWorldDownload_) container.bind<NextWorldLoaderSystem>().asInterfaces().atStart();
  }

 private:
  // Off unless the installer's description turns it on.
  bool enableNextWorldDownload_ = false;
  DESCRIBED(WorldContentInstaller);
};

FIELDS(WorldContentInstaller, enableNextWorldDownload_)

}  // namespace ladle::world::inline installers
