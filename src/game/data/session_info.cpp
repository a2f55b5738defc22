#include "game/data/session_info.hpp"

namespace ladle::inline data {

SessionInfo::SessionInfo(SessionInfoArguments arguments)
    : BuildType(arguments.buildType),
      OfflineMode(arguments.forceOffline),
      DisableTutorials(arguments.disableTutorials),
      ClearCloudCache(arguments.clearCloudCacheAtStart),
      DisableCalendar(arguments.disableCalendar),
      UseCustomVersionForAssetBundle(arguments.useCustomBuildVersionForAssetBundles),
      UseCustomBundleVersionForAssetBundle(arguments.useCustomBundleVersionForAssetBundles),
      CustomBuildVersionForAssetBundle(std::move(arguments.customBuildVersion)),
      CustomBundleVersionForAssetBundle(std::move(arguments.customBundleVersionEditor)) {}

void SessionInfo::SetDeterminedVersion(std::string version) {
  determinedVersion_ = std::move(version);
  determinedVersionChanged_(determinedVersion_);
}

}  // namespace ladle::inline data
