#include "game/content/versions/server_info.hpp"

#include "game/data/content_version.hpp"

namespace ladle::versions {

FIELDS(VersionInfo::WorldInfo, worldIdentifier, manifestVersion)
FIELDS(VersionInfo, versionNumber, universeManifestVersion, assetBundleKey, activeWorlds)
FIELDS(ServerInfo, versions)

std::string VersionInfo::GetClientBuild() const {
  return std::string(ContentVersion::BuildPart(versionNumber));
}

}  // namespace ladle::versions
