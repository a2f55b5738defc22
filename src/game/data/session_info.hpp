#pragma once
#include <string>

#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::inline data {

enum class BuildType { Development, TestRelease, CustomerRelease };

/// What whoever makes a build decides. The platform is a setting of the Device.
struct SessionInfoArguments {
  BuildType buildType = BuildType::CustomerRelease;
  bool forceOffline = false, disableTutorials = false, clearCloudCacheAtStart = false;
  bool useCustomBuildVersionForAssetBundles = false;
  std::string customBuildVersion{};
  bool useCustomBundleVersionForAssetBundles = false;
  std::string customBundleVersionEditor{};
  bool logWhenInitTimeout = true;
  bool disableCalendar = false;
};

/// Off: no tutorial runs, and all that they open is open.
enum class Tutorials { On, Off };
/// Off: no rush comes, and no weekend.
enum class Calendar { On, Off };

/// How this build was made and is to run, and which content the start has chosen. It outlives sessions.
struct SessionInfo {
  SessionInfo() = default;
  INJECTED(SessionInfo, (SessionInfoArguments arguments));

  ladle::BuildType BuildType = ladle::BuildType::CustomerRelease;
  bool OfflineMode = false;  // does without what the cloud knows of the player, and downloads no bundles
  bool DisableTutorials = false, ClearCloudCache = false;
  bool DisableCalendar = false;  // no weekly event comes, so that it does not matter what day it is
  bool UseCustomVersionForAssetBundle = false, UseCustomBundleVersionForAssetBundle = false;
  std::string CustomBuildVersionForAssetBundle, CustomBundleVersionForAssetBundle;
  std::string ForcedVersionIfDevelopment;  // what the developer has picked

  bool IsDevelopmentBuild() const { return BuildType == BuildType::Development; }
  bool IsTestRelease() const { return BuildType == BuildType::TestRelease; }
  bool IsCustomerRelease() const { return BuildType == BuildType::CustomerRelease; }
  bool AreTutorialsOff() const { return DisableTutorials; }

  /// The content version; empty until the start has settled it.
  const std::string& DeterminedVersion() const { return determinedVersion_; }
  void SetDeterminedVersion(std::string version);
  Event<const std::string&>& DeterminedVersionChanged() { return determinedVersionChanged_; }

 private:
  std::string determinedVersion_;
  Event<const std::string&> determinedVersionChanged_;
};

}  // namespace ladle::inline data
