#include "game/content/versions/data_download_manager.hpp"

#include <algorithm>

#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/versioning/zeph_versioning.hpp"
#include "game/content/schemas/data_loader_manager.hpp"
#include "game/content/schemas/judgement.hpp"
#include "game/content/versions/server_info_fetcher.hpp"
#include "game/content/versions/version.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/user_document.hpp"
#include "game/data/session_info.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "kernel/contains.hpp"
#include "kernel/json.hpp"
#include "services/analytics/analytics_service.hpp"
#include "services/publishing/data_layout.hpp"

namespace ladle::versions {
namespace {

constexpr const char* latestVersionKey = "latestVersion";
constexpr const char* latestReleaseKey = "latestRelease";  // all that the list has of it
/// Units of progress.
constexpr int forManifest = 20, forUniverse = 20, forWorld = 60, forSuccess = 100;

/// Whether it has come, which the log tells either way.
bool hasCome(const auto& result, zeph::IZephLogger& logger, const std::string& what, const char* missing) {
  if (result.Success)
    logger.I(what + ": <b>{0}</b>", {enumName(result.Source)});
  else
    logger.W(missing);
  return result.Success;
}

/// Whoever is in a world that the release has forgotten would lose sight of it. One that only comes with a later
/// release may be listed before, and one that is gone for good is gone from both lists.
bool HasForgottenAWorld(const VersionInfo& release, const VersionInfo& last, const UniverseData& data) {
  if (release.versionNumber == last.versionNumber) return false;
  return std::ranges::any_of(last.activeWorlds, [&](const VersionInfo::WorldInfo& world) {
    const std::string& name = world.worldIdentifier;
    const bool isThere = std::ranges::count(release.activeWorlds, name, &VersionInfo::WorldInfo::worldIdentifier) > 0;
    const bool isListed = std::ranges::count(data.allWorldIdentifiers, name, &WorldInfo::identifier) > 0;
    return isThere != isListed;
  });
}

}  // namespace

DataDownloadManager::DataDownloadManager(IServerInfoFetcher& fetcher, const SessionInfo& session,
                                         IUserDataAccess& userDataAccess, zeph::IZephLogger& logger,
                                         DataLoaderManager& loaders, Preferences& preferences, const Device& device,
                                         AnalyticsService* analytics)
    : fetcher_(fetcher),
      session_(session),
      userDataAccess_(userDataAccess),
      logger_(logger),
      loaders_(loaders),
      preferences_(preferences),
      device_(device),
      analytics_(analytics) {}

void DataDownloadManager::InjectProgressAndClaim(std::shared_ptr<LoadProgress> loadProgress) {
  progress_ = std::move(loadProgress);
  progress_->Claim(forManifest + forUniverse + forWorld + forSuccess);
}

Task<UpdateStageResult> DataDownloadManager::StartUpdateStage(std::string worldIdentifier, CancelToken token,
                                                              std::string region) {
  loaders_.ClearDataVersions();
  loaders_.SetBucketURI(std::move(region));
  UpdateStageResult result = co_await Update(worldIdentifier, token);
  if (!result.Success) co_return result;
  PostUpdate(result.FinalVersion);
  // After a fallback, what has come of a newer release stays for the next try.
  if (!result.UsedFallback) co_await CleanUp(std::move(worldIdentifier), std::move(token));
  for (auto& world : result.FinalVersion.activeWorlds) {
    WorldDataLoader& loader = loaders_.GetWorldDataLoader(world.worldIdentifier);
    if (!loader.IsInitialized()) loader.SetVersion(world.manifestVersion);
  }
  co_return result;
}

Task<UpdateStageResult> DataDownloadManager::Update(std::string world, CancelToken token) {
  co_await fetcher_.SetDefaultsAsync().endedBy(token);
  fetcher_.Fetch();
  const std::string clientBuild = zeph::ZephVersioning::GetCurrentBuildVersion(device_);
  const std::vector<VersionInfo> candidates = GetCandidates(clientBuild);
  logger_.I(
      "Will attempt launching a version starting from the newest. Versions older than the latest one can't be used");
  const VersionInfo* unstored = nullptr;
  for (const VersionInfo& candidate : candidates) {
    if (IsOutdated(candidate)) break;
    if (!co_await Validate(candidate, world, token)) continue;
    if (co_await IsSafeToTake(candidate.versionNumber, world, token))
      co_return UpdateStageResult{
          .Success = true, .UsedFallback = &candidate != &candidates.front(), .FinalVersion = candidate};
    logger_.W("The version " + candidate.versionNumber + " could not be stored on the device.");
    loaders_.ClearDataVersions();
    if (!unstored) unstored = &candidate;
  }

  fetcher_.ForceDefaultData();
  const VersionInfo own = fetcher_.GetInfoForBuild(clientBuild);
  if (!own.versionNumber.empty() && !IsOutdated(own)) {
    if (co_await Validate(own, world, token))
      co_return UpdateStageResult{.Success = true, .UsedFallback = true, .FinalVersion = own};
    logger_.I("Validation of version all versions failed.");
  }
  // Better than not to play at all.
  if (unstored && co_await Validate(*unstored, world, token))
    co_return UpdateStageResult{.Success = true, .UsedFallback = true, .FinalVersion = *unstored};
  co_return UpdateStageResult{
      .UsedFallback = true, .FinalVersion = {}, .FailureReason = UpdateStageFailure::NoValidVersionFound};
}

std::vector<VersionInfo> DataDownloadManager::GetCandidates(const std::string& clientBuild) {
  std::vector<VersionInfo> candidates = fetcher_.GetSortedInfosForBuild(clientBuild);
  if (session_.IsDevelopmentBuild()) return candidates;
  VersionInfo last = GetLastRelease();
  const auto number = Version::Parse(last.versionNumber);
  if (!number || last.GetClientBuild() != clientBuild ||
      std::ranges::count(candidates, last.versionNumber, &VersionInfo::versionNumber) > 0)
    return candidates;
  auto isOlder = [&](const VersionInfo& other) { return *Version::Parse(other.versionNumber) < *number; };
  candidates.insert(std::ranges::find_if(candidates, isOlder), std::move(last));
  return candidates;
}

VersionInfo DataDownloadManager::GetLastRelease() const {
  VersionInfo last;
  const std::string& latest = preferences_.text(latestReleaseKey);
  try {
    if (!latest.empty()) static_cast<void>(fromJson(last, latest));
  } catch (const JsonError&) {  // it was no more than a help
  }
  return last;
}

bool DataDownloadManager::IsOutdated(const VersionInfo& version) const {
  auto read = [](std::string_view text) { return Version::Parse(text).value_or(Version()); };
  return !session_.IsDevelopmentBuild() && read(version.versionNumber) < read(preferences_.text(latestVersionKey));
}

/// There is no way back from a release, so a new one must be there for the next start, which may have no network.
Task<bool> DataDownloadManager::IsSafeToTake(std::string version, std::string world, CancelToken token) {
  if (session_.IsDevelopmentBuild() || version == preferences_.text(latestVersionKey)) co_return true;
  if (!co_await loaders_.GetUniverseDataLoader().IsKeptOnDevice(token)) co_return false;
  if (!contains(loaders_.GetAllWorldIdentifiers(), world)) co_return true;
  co_return co_await loaders_.GetWorldDataLoader(world).IsKeptOnDevice(token);
}

Task<bool> DataDownloadManager::Validate(VersionInfo info, std::string world, CancelToken token) {
  const std::string& version = info.versionNumber;
  logger_.I("Checking version <b>" + version + "</b> for validity.");
  const UpdateStageFailure failure = co_await AttemptToLoadVersion(info, std::move(world), token);
  token.throwIfCancelled();
  if (failure != UpdateStageFailure::None) {
    logger_.I("Validation of version <b>{0}</b> failed. Reason: {1}", {version, enumName(failure)});
    loaders_.ClearDataVersions();
    co_return false;
  }
  logger_.I("<b>" + version + " validation successful. Will use this version.</b>");
  progress_->Log(forSuccess);
  co_return true;
}

Task<UpdateStageFailure> DataDownloadManager::AttemptToLoadVersion(VersionInfo info, std::string world,
                                                                   CancelToken token) {
  auto worldCalled = [&](std::string_view name) {
    return std::ranges::find(info.activeWorlds, name, &VersionInfo::WorldInfo::worldIdentifier);
  };
  if (worldCalled(DataLayout::universe) != info.activeWorlds.end()) co_return UpdateStageFailure::InvalidVersion;

  const UpdateStageFailure failure = co_await AttemptUniverse(info, token);
  if (failure != UpdateStageFailure::None) co_return failure;
  if (world.empty() || worldCalled(world) == info.activeWorlds.end()) {
    logger_.I("Couldn't find the latest world identifier to validate.");
    co_return UpdateStageFailure::None;
  }
  logger_.I("Found most recent world: <b>" + world + "</b>. Checking for validity");
  co_return co_await AttemptWorld(*worldCalled(world), token);
}

// The states in which players begin are checked too: without them no save can be brought to a release, and from one
// that has been taken there is no way back.

Task<UpdateStageFailure> DataDownloadManager::AttemptUniverse(VersionInfo info, CancelToken token) {
  const std::string& manifestVersion = info.universeManifestVersion;
  UniverseDataLoader& loader = loaders_.GetUniverseDataLoader();
  loader.SetVersion(manifestVersion);
  logger_.I("Requesting universe manifest <b>" + manifestVersion + "</b>");
  auto manifest = co_await loader.FetchManifest(token, ManifestFailure::Quietly);
  progress_->Log(forManifest);
  if (!hasCome(manifest, logger_, "Load universe manifest", "Universe manifest was not found."))
    co_return UpdateStageFailure::UniverseManifestFetchFail;

  logger_.I("Requesting universe data");
  auto coming = loader.GetUniverseData(token, true);
  auto comingToo = loader.GetUniverseInitialData(token);
  const auto data = co_await std::move(coming);
  const auto initial = co_await std::move(comingToo);
  bool isWhole = hasCome(data, logger_, "Load universe data", "Universe data was not found");
  isWhole &= hasCome(initial, logger_, "Initial Universe Data", "Initial Universe Data not found");
  progress_->Log(forUniverse);
  if (!isWhole) co_return UpdateStageFailure::UniverseDataFetchFail;
  const bool isSound = !info.activeWorlds.empty() && !HasForgottenAWorld(info, GetLastRelease(), *data.Data) &&
                       FitTogether(*data.Data, *initial.Data);
  co_return isSound ? UpdateStageFailure::None : UpdateStageFailure::InvalidVersion;
}

Task<UpdateStageFailure> DataDownloadManager::AttemptWorld(VersionInfo::WorldInfo world, CancelToken token) {
  WorldDataLoader& loader = loaders_.GetWorldDataLoader(world.worldIdentifier);
  loader.SetVersion(world.manifestVersion);
  logger_.I("Requesting world manifest <b>" + world.manifestVersion + "</b>");
  auto manifest = co_await loader.FetchManifest(token, ManifestFailure::Quietly);
  if (!hasCome(manifest, logger_, "Load world manifest", "World manifest not found"))
    co_return UpdateStageFailure::WorldManifestFetchFail;

  logger_.I("Requesting world data.");
  auto comingEconomy = loader.GetEconomicData(token);
  auto comingLooks = loader.GetVisualData(token);
  auto missions = loader.GetMissionData(token);
  auto comingInitial = loader.GetInitialData(token);
  const auto economy = co_await std::move(comingEconomy);
  bool isWhole = hasCome(economy, logger_, "Economic Data", "Economic data not found");
  const auto looks = co_await std::move(comingLooks);
  isWhole &= hasCome(looks, logger_, "Visual Data", "Visual Data not found");
  isWhole &= hasCome(co_await std::move(missions), logger_, "Mission Data", "Mission Data not found");
  const auto initial = co_await std::move(comingInitial);
  isWhole &= hasCome(initial, logger_, "Initial Data", "Initial Data not found");
  progress_->Log(forWorld);
  if (!isWhole) co_return UpdateStageFailure::WorldDataFetchFail;
  co_return FitTogether(*economy.Data, *looks.Data, *initial.Data) ? UpdateStageFailure::None
                                                                   : UpdateStageFailure::InvalidVersion;
}

/// Only the blocks that have just come whole: another world has its turn at a start that leads there.
Task<> DataDownloadManager::CleanUp(std::string world, CancelToken token) {
  try {
    co_await loaders_.GetUniverseDataLoader().CleanUpOtherVersions(token);
    if (contains(loaders_.GetAllWorldIdentifiers(), world))
      co_await loaders_.GetWorldDataLoader(world).CleanUpOtherVersions(token);
  } catch (const std::exception&) {
    logger_.W("The files of older releases could not be deleted.", {}, std::current_exception());
  }
}

void DataDownloadManager::PostUpdate(const VersionInfo& chosen) {
  const std::string& chosenVersion = chosen.versionNumber;
  logger_.I("UpdateManager: Finalizing version " + chosenVersion);
  preferences_.set(latestVersionKey, chosenVersion);
  preferences_.set(latestReleaseKey, toJson(chosen));
  userDataAccess_.UpdateVersionNumber(chosenVersion).forget();
  if (analytics_ && !session_.IsDevelopmentBuild()) analytics_->setUserProperty("user_game_version", chosenVersion);
}

}  // namespace ladle::versions
