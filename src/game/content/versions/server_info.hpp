#pragma once
#include <string>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle::versions {

/// One release of the game's data: the manifests that belong together.
struct VersionInfo {
  struct WorldInfo {
    std::string worldIdentifier, manifestVersion;
    DESCRIBED(WorldInfo);
  };

  std::string versionNumber;  // "1.000002d1.7b1.0001"; empty where there is no such release
  std::string universeManifestVersion;
  std::string assetBundleKey;
  std::vector<WorldInfo> activeWorlds;
  DESCRIBED(VersionInfo);

  /// The version of the program that it is made for.
  std::string GetClientBuild() const;
};

/// All releases that are published.
struct ServerInfo {
  std::vector<VersionInfo> versions;
  DESCRIBED(ServerInfo);
};

}  // namespace ladle::versions
