#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/content/versions/update_stage.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/loader.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::versions {

class DataLoaderManager;
class IServerInfoFetcher;

/// Tries the published releases from the newest down, and last the program's own. One is taken only when all that the
/// universe and the player's world need of it has come, can be read and is no slip (see judgement.hpp); one that fails
/// is passed over without a dialog. The one that the device has used last always counts as published: the list may have
/// lost it.
class DataDownloadManager final : public Lifetime, public IDataDownloadManager, public ILoader {
 public:
  INJECTED(DataDownloadManager, (IServerInfoFetcher & fetcher, const SessionInfo& session,
                                 IUserDataAccess& userDataAccess, zeph::IZephLogger& logger, DataLoaderManager& loaders,
                                 Preferences& preferences, const Device& device, AnalyticsService* analytics));

  Task<UpdateStageResult> StartUpdateStage(std::string worldIdentifier, CancelToken token, std::string region) override;
  void InjectProgressAndClaim(std::shared_ptr<LoadProgress> loadProgress) override;

 private:
  Task<UpdateStageResult> Update(std::string world, CancelToken token);
  std::vector<VersionInfo> GetCandidates(const std::string& clientBuild);
  /// The one that this device has taken; of no number when there is none.
  VersionInfo GetLastRelease() const;
  /// Whether the device has used a newer one, whose saves this one may not understand.
  bool IsOutdated(const VersionInfo& version) const;
  Task<bool> Validate(VersionInfo info, std::string world, CancelToken token);
  Task<UpdateStageFailure> AttemptToLoadVersion(VersionInfo info, std::string world, CancelToken token);
  Task<UpdateStageFailure> AttemptUniverse(VersionInfo info, CancelToken token);
  Task<UpdateStageFailure> AttemptWorld(VersionInfo::WorldInfo world, CancelToken token);
  Task<bool> IsSafeToTake(std::string version, std::string world, CancelToken token);
  Task<> CleanUp(std::string world, CancelToken token);
  void PostUpdate(const VersionInfo& chosen);

  IServerInfoFetcher& fetcher_;
  const SessionInfo& session_;
  IUserDataAccess& userDataAccess_;
  zeph::IZephLogger& logger_;
  DataLoaderManager& loaders_;
  Preferences& preferences_;
  const Device& device_;
  AnalyticsService* analytics_;
  std::shared_ptr<LoadProgress> progress_ = std::make_shared<LoadProgress>();
};

}  // namespace ladle::versions
