#include "game/universe/world_bundles_manager.hpp"

namespace ladle::universe {

zeph::SharedTracker<> WorldBundlesManager::EnsureBundlesOfWorld(const std::string& worldIdentifier,
                                                                zeph::DownloadCallback downloadCallback) {
  auto& tracker = trackers_[worldIdentifier];
  if (!tracker || tracker->IsComplete())
    tracker = assets_.EnsureBundleGroupIsLoaded(worldIdentifier, std::move(downloadCallback));
  else
    tracker->AddWaiting();
  return tracker;
}

bool WorldBundlesManager::WorldIsOnlyDownloaded(const std::string& worldIdentifier) {
  return assets_.BundleGroupIsOnlyDownloaded(worldIdentifier);
}

bool WorldBundlesManager::WorldIsFullyLoaded(const std::string& worldIdentifier) {
  return assets_.BundleGroupIsFullyLoaded(worldIdentifier);
}

}  // namespace ladle::universe
