#pragma once
#include <stdexcept>
#include <string>
#include <vector>

#include "game/content/versions/server_info.hpp"
#include "kernel/task.hpp"

namespace ladle::versions {

/// Thrown at those who ask for the list after its fetch has failed. The player has been told why.
struct NoServerInfo : std::runtime_error {
  NoServerInfo() : runtime_error("Can't retrieve server info before fetching it") {}
};

/// Knows which releases of the data the game may run: those that the remote configuration names, or else the one that
/// the program carries. What goes wrong it reports itself, with the codes 105 to 110.
class IServerInfoFetcher {
 public:
  virtual ~IServerInfoFetcher() = default;

  /// Reads the list from the remote configuration, as that is now.
  virtual void Fetch() = 0;
  virtual bool DefaultsWereSet() const = 0;
  /// Throws NoServerInfo before there is a list.
  virtual const ServerInfo& Retrieve() const = 0;
  /// Gives the program's own list to the remote configuration, for when that has none.
  virtual Task<bool> SetDefaultsAsync() = 0;

  /// The newest for this version of the program; for developers the one they have picked. Empty when there is none.
  virtual VersionInfo GetInfoForBuild(const std::string& clientBuild) = 0;
  /// Those worth trying, the newest first.
  virtual std::vector<VersionInfo> GetSortedInfosForBuild(const std::string& clientBuild) = 0;
  /// Throws std::out_of_range for one that is not listed.
  virtual VersionInfo GetInfoOfVersion(const std::string& versionId) const = 0;
  virtual std::vector<VersionInfo> GetActiveVersions() const = 0;
  virtual bool VersionExistsForBuild(const std::string& clientBuild) const = 0;
  virtual bool VersionIsValid(const std::string& versionId) const = 0;

  /// From now on the program's own list counts.
  virtual void ForceDefaultData() = 0;
};

}  // namespace ladle::versions
