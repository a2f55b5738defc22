#pragma once
#include <map>

#include "game/world_core/interfaces/world_bundles_manager.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::universe {

class WorldBundlesManager final : public IWorldBundlesManager {
 public:
  INJECTED(WorldBundlesManager, (zeph::IAssetProvider & assets)) : assets_(assets) {}

  zeph::SharedTracker<> EnsureBundlesOfWorld(const std::string& worldIdentifier,
                                             zeph::DownloadCallback downloadCallback) override;
  bool WorldIsOnlyDownloaded(const std::string& worldIdentifier) override;
  bool WorldIsFullyLoaded(const std::string& worldIdentifier) override;

 private:
  zeph::IAssetProvider& assets_;
  std::map<std::string, zeph::SharedTracker<>> trackers_;  // the latest of each world
};

}  // namespace ladle::universe
