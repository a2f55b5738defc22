/*
 * Binds the parts of the manifest cache in the container; the folder and key go to the
 * CacheManager alone, and the inner managers are offered only to the class that builds on them.
 */
#include "foundation/manifests/manifest_installer.hpp"

#include "foundation/manifests/cache_manager.hpp"
#include "foundation/manifests/loading_order.hpp"
#include "foundation/manifests/manifested_versioning_manager.hpp"
#include "kernel/class.hpp"

namespace ladle::zeph::inline manifests {

void ZephManifestedVersioningInstaller::Install(Container& container) {
  // Matches the class's name as text, so renaming ManifestBlockManager has to be followed here.
  auto blockManagers = [](const Class& asker) { return asker.name == "ManifestBlockManager"; };
  container.bind<CacheManager>().given(dataFolder_, indexKey_).atStart();
  container.bind<UnitDataManager>().atStart().onlyFor(blockManagers);
  container.bind<ManifestManager>().atStart().onlyFor(blockManagers);
  container.bind<ManifestedVersioningManager>().atStart();
  container.bindFactory<ManifestBlockManager>().onlyFor(
      [](const Class& asker) { return asker.name == "ManifestedVersioningManager"; });
}

}  // namespace ladle::zeph::inline manifests
