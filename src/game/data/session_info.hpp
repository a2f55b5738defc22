#pragma once

namespace ladle::inline data {

enum class BuildType { Development, TestRelease, CustomerRelease };

/// How this build was made and is to run. The same for the whole run.
struct SessionInfo {
  ladle::BuildType BuildType = ladle::BuildType::CustomerRelease;
  bool OfflineMode = false;  // does without what the cloud knows of the player

  bool IsDevelopmentBuild() const { return BuildType == BuildType::Development; }
  bool IsCustomerRelease() const { return BuildType == BuildType::CustomerRelease; }
};

}  // namespace ladle::inline data
