/*
 * Takes a world or a single group of bundles to the loaded state through the shared download
 * steps. A world goes through sign-in, data, the cloud's manifest and bundles in that order, and a
 * failed sign-in or manifest or a cancellation ends it early; data that does not come does not. A
 * group skips whatever its present state makes needless.
 */
#include "game/content/world/bundle_loader_system.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/content/world/world_download_steps.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/world_order.hpp"

namespace ladle::world {

BundleLoaderSystem::BundleLoaderSystem(WorldDownloadSteps& steps, zeph::IAssetProvider& assets,
                                       const UniverseData& universe, const PersistentUniverseStateData& universeState,
                                       zeph::IZephLogger& logger)
    : steps_(steps), assets_(assets), universe_(universe), universeState_(universeState), logger_(logger) {}

void BundleLoaderSystem::MustBeNew(const std::string& worldId) const {
  if (!Find(universe_.allWorldIdentifiers, worldId)) throw std::invalid_argument("There is no world " + worldId);
  if (!IsEventWorld(universe_, worldId) && std::ranges::count(universeState_.unlockedWorlds, worldId) > 0)
    throw std::runtime_error("WorldId " + worldId + " already unlocked");
}

Task<bool> BundleLoaderSystem::EnsureWorld(std::string worldId, CancelToken token) {
  // Without a network the answer is false before the identifier is looked at, so MustBeNew throws
  // only when there is one.
  if (token.isCancelled() || !steps_.Begin()) co_return false;
  MustBeNew(worldId);
  if (!co_await steps_.SignIn(token)) {
    logger_.I("PR => BundleLoaderSystem - Auth Issue, returning false!");
    co_return false;
  }
  co_await steps_.FetchData(worldId, token);
  // FetchData does not tell how it ended, so a cancellation during it has to be noticed here.
  if (token.isCancelled() || !co_await steps_.AskForRemoteManifest(token)) co_return false;
  // AskForRemoteManifest also answers true when the provider keeps to the local manifest. Then no
  // download is tried, and the answer is whether the world is loaded already.
  const bool isLoaded = steps_.HasRemoteManifest()
                            ? co_await steps_.FetchBundles(worldId, WorldDownloadSteps::Goal::Loaded, token)
                            : assets_.BundleGroupIsFullyLoaded(worldId);
  logger_.I("PR => BundleLoaderSystem - WorldIsFullyLoaded: {0}", {isLoaded});
  co_return isLoaded;
}

Task<bool> BundleLoaderSystem::EnsureBundle(std::string bundleId, CancelToken token) {
  if (assets_.BundleGroupIsFullyLoaded(bundleId)) co_return true;
  try {
    // The cloud's manifest is needed only for a group that is not on the device; one that is
    // merely downloaded can be loaded without signing in.
    if (!steps_.HasRemoteManifest() && !assets_.BundleGroupIsOnlyDownloaded(bundleId)) {
      if (!co_await steps_.SignIn(token)) co_return false;
      if (!co_await steps_.AskForRemoteManifest(token)) co_return false;
    }
    auto tracker = assets_.EnsureBundleGroupIsLoaded(bundleId, {});
    if (!co_await tracker->GetAwaiter(token).quietly()) co_return false;
    // Caught just below, so it ends as a logged false, as do exceptions from the steps.
    if (!tracker->Success()) throw std::runtime_error("Download Tracker of " + bundleId + " completed unsuccessful.");
    co_return true;
  } catch (const std::exception& failure) {
    logger_.E("Exception at BundleLoaderSystem.DownloadBundle: " + std::string(failure.what()));
  }
  co_return false;
}

}  // namespace ladle::world
