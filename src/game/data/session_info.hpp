#pragma once

namespace ladle::inline data {

enum class BuildType { Development, TestRelease, CustomerRelease };
/// Off: no tutorial runs, and all that they open is open.
enum class Tutorials { On, Off };

/// How this build was made and is to run. The same for the whole run.
struct SessionInfo {
  ladle::BuildType BuildType = ladle::BuildType::CustomerRelease;
  bool OfflineMode = false;  // does without what the cloud knows of the player
  ladle::Tutorials Tutorials = ladle::Tutorials::On;

  bool IsDevelopmentBuild() const { return BuildType == BuildType::Development; }
  bool IsCustomerRelease() const { return BuildType == BuildType::CustomerRelease; }
  bool AreTutorialsOff() const { return Tutorials == Tutorials::Off; }
};

}  // namespace ladle::inline data
