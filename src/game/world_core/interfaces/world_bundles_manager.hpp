#pragma once
#include <string>

#include "foundation/assets/asset_provider.hpp"

namespace ladle::universe {

/// Brings the bundles of worlds to the device. A world's group bears its name.
class IWorldBundlesManager {
 public:
  virtual ~IWorldBundlesManager() = default;
  /// Who asks while the world's bundles are on their way gets the same tracker, and his callback is not called.
  virtual zeph::SharedTracker<> EnsureBundlesOfWorld(const std::string& worldIdentifier,
                                                     zeph::DownloadCallback downloadCallback) = 0;
  virtual bool WorldIsOnlyDownloaded(const std::string& worldIdentifier) = 0;
  virtual bool WorldIsFullyLoaded(const std::string& worldIdentifier) = 0;
};

}  // namespace ladle::universe
