#include "game/data/saves/world_bound_data_saver.hpp"

#include <algorithm>

#include "engine/device/device.hpp"
#include "foundation/logging/logger.hpp"
#include "foundation/recovery/session_reloader.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/data/saves/local_state_write_wrapper.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/data/saves/save_trouble.hpp"
#include "game/data/saves/saves_under_way.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "game/data/saves/user_document.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"
#include "services/online/player_id.hpp"

namespace ladle::inline data {

WorldBoundDataSaver::WorldBoundDataSaver(WorldSessionIdentifier worldSessionIdentifier,
                                         std::shared_ptr<PersistentStateData> persistentStateData,
                                         std::shared_ptr<PersistentUniverseStateData> persistentUniverseStateData,
                                         LocalDataHandlers& localDataHandlers, IUserDataAccess& userDataAccess,
                                         zeph::IZephIDManager& zephIdManager,
                                         zeph::IAuthenticationManager& authenticationManager, const Device& device,
                                         const Clock& clock, zeph::IZephLogger& logger, SavesUnderWay& savesUnderWay,
                                         SaveTrouble& trouble, zeph::SessionReloader* sessionReloader,
                                         IUserDataHolder* userDataHolder)
    : worldSessionIdentifier_(std::move(worldSessionIdentifier)),
      persistentStateData_(std::move(persistentStateData)),
      persistentUniverseStateData_(std::move(persistentUniverseStateData)),
      localDataHandlers_(localDataHandlers),
      userDataAccess_(userDataAccess),
      zephIdManager_(zephIdManager),
      authenticationManager_(authenticationManager),
      device_(device),
      clock_(clock),
      logger_(logger),
      savesUnderWay_(savesUnderWay),
      trouble_(trouble),
      sessionReloader_(sessionReloader),
      userDataHolder_(userDataHolder),
      localStateWriteWrapper_(makeOwned<LocalStateWriteWrapper>(
          worldSessionIdentifier_.userIdentifier, worldSessionIdentifier_.worldIdentifier, localDataHandlers, logger)) {
  authState_ = authenticationManager.OnAuthStateChange().add([this](auto...) { DetermineOwner(); });
  DetermineOwner();
  CountDevices().forget();
}

WorldBoundDataSaver::~WorldBoundDataSaver() {
  Dispose();
}

void WorldBoundDataSaver::Dispose() {
  localStateWriteWrapper_->Dispose();
  authState_.end();
}

void WorldBoundDataSaver::DetermineOwner() {
  isOwnedByUser_ = worldSessionIdentifier_.userIdentifier == zephIdManager_.ZephID();
}

Task<> WorldBoundDataSaver::CountDevices() {
  bool isListed = co_await userDataAccess_.ContainsField(DeviceIDField);
  if (!userDataAccess_.SettleField(DeviceIDField)) co_return;  // a list that nobody has read must not be replaced
  std::string devices(isListed ? userDataAccess_.GetField(DeviceIDField).text() : "");
  auto ids = split(devices, ';');
  deviceAmount_ = isListed ? int(ids.size()) : 0;
  if (isListed && std::ranges::find(ids, device_.id()) != ids.end()) co_return;
  ++deviceAmount_;
  userDataAccess_.UpdateField(DeviceIDField, isListed ? devices + ';' + device_.id() : device_.id()).forget();
}

void WorldBoundDataSaver::SaveTimeStamp() {
  persistentStateData_->stateTimeStamp = persistentUniverseStateData_->stateTimeStamp = clock_.steadyUtc();
}

/// From its first save on, the world belongs to the universe that is saved with it.
void WorldBoundDataSaver::JoinUniverse() {
  if (IsSavedWith(*persistentUniverseStateData_, worldSessionIdentifier_.worldIdentifier) == SavedWithUniverse::No)
    persistentUniverseStateData_->savedTogether.push_back(worldSessionIdentifier_.worldIdentifier);
}

Task<> WorldBoundDataSaver::AsyncSaveData(SaveOptions options) {
  if (!isOwnedByUser_ || isLocked_) co_return;
  co_await SaveDataToLocal({.firstSave = options.firstSave, .onlyUniverse = options.onlyUniverseData});
  bool isDue = !options.ignoreServer && (deviceAmount_ > 1 || options.forceToServer);
  if (!isDue && !trouble_.IsOn()) co_return;  // while the disk takes nothing, the cloud is all there is
  co_await QueueSaveDataToServer({.firstSave = options.firstSave, .onlyUniverse = options.onlyUniverseData});
}

// On this device

Task<bool> WorldBoundDataSaver::SaveDataToLocal(LocalSaveOptions options) {
  if (!isOwnedByUser_ || isLocked_ || isLocalLocked_) co_return false;
  if (!options.firstSave && !isSaveTimeStampLocked_) SaveTimeStamp();
  if (!options.onlyUniverse) JoinUniverse();
  logger_.I("Data was requested to be saved to local.");
  if (options.overrideCurrentSave) {
    overrideCts_.cancel();
    overrideCts_ = CancelSource();
  }
  co_return co_await Write(*localStateWriteWrapper_, options.onlyUniverse ? nullptr : persistentStateData_.get(),
                           *persistentUniverseStateData_);
}

Task<bool> WorldBoundDataSaver::Write(LocalStateWriteWrapper& writer, const PersistentStateData* stateData,
                                      const PersistentUniverseStateData& universeStateData) {
  SavesUnderWay::Mark mark(savesUnderWay_);
  CancelToken token = overrideCts_.token();
  const char* reason = "Overridden";
  try {
    bool success = co_await writer.EnqueueWriteObject(stateData, universeStateData, token);
    if (token.isCancelled()) co_return false;
    logger_.I(success ? "Data was saved to local." : "Data wasn't saved to local.");
    if (success) {
      trouble_.End();
    } else if (auto& failure = writer.LastFailure()) {
      trouble_.Report(*failure);
      if (!isWaitingForDisk_) SaveWhenTheDiskAllows().forget();
    }
    co_return success;
  } catch (const DiscardedFromQueue&) {
    reason = "Discarded from queue";
  } catch (const OperationCancelled&) {
  }
  logger_.I(std::string("Local Save Canceled with type: ") + reason);
  co_return false;
}

Task<> WorldBoundDataSaver::SaveWhenTheDiskAllows() {
  While waiting(isWaitingForDisk_);
  while (true) {
    co_await seconds(5, TimeKind::Real);
    if (!localStateWriteWrapper_->LastFailure()) co_return;
    co_await SaveDataToLocal({});
  }
}

Task<bool> WorldBoundDataSaver::SaveDataToLocalAfterFacebookConnection(
    const PersistentStateData& stateData, const PersistentUniverseStateData& universeStateData,
    std::string worldIdentifier) {
  if (!zephIdManager_.ZephIDValid()) co_return false;
  overrideCts_.cancel();
  overrideCts_ = CancelSource();
  auto writer =
      makeOwned<LocalStateWriteWrapper>(zephIdManager_.ZephID(), worldIdentifier, localDataHandlers_, logger_);
  co_return co_await Write(*writer, &stateData, universeStateData);
}

// In the cloud

Task<bool> WorldBoundDataSaver::QueueSaveDataToServer(ServerSaveOptions options) {
  if (!isOwnedByUser_ || isLocked_) co_return false;
  const long request = ++serverQueue_.asked;
  serverQueue_.withWorld |= !options.onlyUniverse;
  serverQueue_.withTimeStamp |= !options.firstSave;
  if (!runningTaskQueue) StartSaveDataToServerQueue().forget();
  if (options.atOnce) std::exchange(pause_, CancelSource()).cancel();
  CancelSource limit;
  limit.cancelAfter(2 * 60, TimeKind::Real);
  co_return co_await when([=, this] { return serverQueue_.saved >= request; }, limit.token()).quietly();
}

Task<> WorldBoundDataSaver::StartSaveDataToServerQueue() {
  While running(runningTaskQueue);

  for (double pause = 1; serverQueue_.saved < serverQueue_.asked && isOwnedByUser_;) {
    if (!device_.isOnline()) {
      logger_.I("Server Save Loop stopped bc. internet not reachable.");
      co_return;
    }
    if (!authenticationManager_.IsLoggedIn())
      co_await authenticationManager_.SignInAnonymously(token(), zeph::PushLocal::Yes);
    if (!authenticationManager_.IsLoggedIn()) {
      logger_.I("Server Save Loop cancelled user is not signed in.");
      co_return;
    }
    co_await when([this] { return !isLocked_ && !isLocalLocked_; });

    logger_.I("Server Save Loop starting save from queue");
    const ServerQueue now = serverQueue_;
    serverQueue_.withWorld = serverQueue_.withTimeStamp = false;
    if (co_await SaveDataToServer({.firstSave = !now.withTimeStamp, .onlyUniverse = !now.withWorld})) {
      logger_.I("Server Save Loop successful");
      serverQueue_.saved = now.asked;
      pause = 1;
    } else {
      logger_.I("Server Save Loop unsuccessful");
      serverQueue_.withWorld |= now.withWorld;
      serverQueue_.withTimeStamp |= now.withTimeStamp;
      co_await seconds(pause, TimeKind::Real, pause_.token()).quietly();
      pause = std::min(pause * 2, 60.0);
    }
  }
}

Task<bool> WorldBoundDataSaver::SettleWithCloud() {
  return MayReplaceField(DataFileName::UNIVERSE_KEY, *persistentUniverseStateData_);
}

Task<bool> WorldBoundDataSaver::SaveDataToServer(ServerSaveOptions options) {
  SavesUnderWay::Mark mark(savesUnderWay_);
  const std::string& world = worldSessionIdentifier_.worldIdentifier;
  const bool withWorld = !options.onlyUniverse;
  if (!co_await MayReplaceField(DataFileName::UNIVERSE_KEY, *persistentUniverseStateData_)) co_return false;
  const bool isWorldUnsettled = !KnowsItsWorlds() || co_await localDataHandlers_.IsProvisional(PathsOf(world));
  if (withWorld && isWorldUnsettled && !co_await MayReplaceField(world, *persistentStateData_)) co_return false;
  if (deviceAmount_ == 0) CountDevices().forget();  // the document was too slow for the first time
  const std::optional<IUserDataAccess::Unless> unless = co_await LookForOtherDevices();
  if (!unless || !isOwnedByUser_ || isLocked_) co_return false;

  if (!options.firstSave && !isSaveTimeStampLocked_) SaveTimeStamp();
  if (withWorld) JoinUniverse();
  JsonNode fields = JsonNode::object();  // in one change: the universe may have paid for what the world has
  fields.set(DataFileName::UNIVERSE_KEY, toJson(*persistentUniverseStateData_));
  if (withWorld) fields.set(world, toJson(*persistentStateData_));
  if (!co_await SaveOnDeviceFirst()) co_return false;
  fields = co_await WithWorldsThatTheCloudLacks(std::move(fields));
  if (!isOwnedByUser_ || isLocked_) co_return false;
  logger_.I("Data was requested to be saved to server.");
  bool success = co_await userDataAccess_.UpdateFields(std::move(fields), *unless);
  if (!success) logger_.I("Data wasn't saved to server.");
  co_return success;
}

/// A start after a kill that finds the cloud ahead of the device, but slow, would play on from the older save, and then
/// have to choose between two stories.
Task<bool> WorldBoundDataSaver::SaveOnDeviceFirst() {
  while (!co_await SaveDataToLocal({.firstSave = true}) && !trouble_.IsOn()) {
    if (!isOwnedByUser_ || isLocked_ || isLocalLocked_) co_return false;
    co_await nextFrame();  // a newer save has taken its place
  }
  co_return true;
}

/// One that was left without a network, or just before the game died, has only reached the device. So has the one that
/// the player is in, while the last save of this one is still on its way. But the universe, which the cloud gets now,
/// has paid for what is there. So all are taken as the device has them at one moment.
Task<JsonNode> WorldBoundDataSaver::WithWorldsThatTheCloudLacks(JsonNode fields) {
  const bool knows = KnowsItsWorlds();
  const PersistentUniverseStateData& universe = *persistentUniverseStateData_;
  std::vector<std::string> names{DataFileName::UNIVERSE_KEY, worldSessionIdentifier_.worldIdentifier}, files;
  for (const std::string& world : knows ? std::vector(universe.savedTogether) : WorldsWithSaves(universe))
    if (!contains(names, world) && !co_await localDataHandlers_.IsProvisional(PathsOf(world))) names.push_back(world);
  for (const std::string& name : names) files.push_back(PathsOf(name).file);
  const std::vector<LocalDataHandlers::Copy> saves = co_await localDataHandlers_.ReadTogether(std::move(files));
  if (!userDataAccess_.IsSnapshotValid()) co_return fields;
  for (std::size_t i = 0; i < names.size(); ++i) {
    const std::string &name = names[i], &save = saves[i].json;
    if (save.empty()) continue;
    if (i < 2) {
      if (!trouble_.IsOn()) fields.set(name, save);
      continue;
    }
    const JsonNode* changed = changesElsewhere_.find(name);
    const JsonNode inCloud = changed ? *changed : userDataAccess_.GetField(name);
    if (save == inCloud.text()) continue;
    IPersistentData own, remote;
    ReadProgress(name, save, own);
    if (!inCloud.text().empty()) ReadProgress(name, inCloud, remote);
    const bool isWhole = !own.stateTimeStamp.savedString.empty();
    if (isWhole && (knows || SelectPersistentState(remote, own, logger_) == SaveCopy::Local)) fields.set(name, save);
  }
  co_return fields;
}

SavePaths WorldBoundDataSaver::PathsOf(const std::string& field) const {
  return localDataHandlers_.Names().GenerateSavePaths(worldSessionIdentifier_.userIdentifier, field);
}

bool WorldBoundDataSaver::KnowsItsWorlds() const {
  return !persistentUniverseStateData_->savedTogether.empty();
}

/// False as long as nobody has seen what the cloud has there, and when loading anew has something to bring from it.
Task<bool> WorldBoundDataSaver::MayReplaceField(std::string field, const IPersistentData& state) {
  if (userDataAccess_.IsFieldSettled(field)) co_return true;
  userDataAccess_.BePatient();  // at the start the player waited, now nobody does
  const bool isProvisional = co_await localDataHandlers_.IsProvisional(PathsOf(field));
  if (co_await userDataAccess_.ContainsField(field)) {
    const JsonNode inCloud = userDataAccess_.GetField(field);
    IPersistentData remote;
    ReadProgress(field, inCloud, remote);
    if (isProvisional || SelectPersistentState(remote, state, logger_) == SaveCopy::Remote ||
        HasPurchases(field, inCloud)) {
      YieldTo(field);
      co_return false;
    }
  }
  if (!userDataAccess_.SettleField(field)) co_return false;
  if (isProvisional) co_await localDataHandlers_.SetProvisional(PathsOf(field), false);
  co_return true;
}

/// An account with an identity may have been played on another device while this game stood open. Nothing when the
/// cloud does not answer, or has what this game must begin anew with.
Task<std::optional<IUserDataAccess::Unless>> WorldBoundDataSaver::LookForOtherDevices() {
  const zeph::AuthUserInfo* user = authenticationManager_.GetActiveUser();
  changesElsewhere_ = JsonNode::object();
  if (!user || user->IsAnonymous()) co_return IUserDataAccess::Unless::Never;
  std::optional<JsonNode> changes = co_await userDataAccess_.FetchChangesOfOtherDevices();
  if (!changes || !isOwnedByUser_ || isLocked_) co_return std::nullopt;
  changesElsewhere_ = *std::move(changes);
  auto yields = [&](const std::string& field, const IPersistentData& own) {
    const JsonNode* changed = changesElsewhere_.find(field);
    if (!changed) return false;
    IPersistentData remote;
    ReadProgress(field, *changed, remote);
    if (remote.progressionCounter <= own.progressionCounter && !HasPurchases(field, *changed)) return false;
    YieldTo(field);
    return true;
  };
  if (yields(DataFileName::UNIVERSE_KEY, *persistentUniverseStateData_)) co_return std::nullopt;
  if (!KnowsItsWorlds() && yields(worldSessionIdentifier_.worldIdentifier, *persistentStateData_))
    co_return std::nullopt;
  co_return IUserDataAccess::Unless::ChangedSinceSeen;
}

/// Whether another device has bought something that this game does not know of. Only the universe has purchases.
bool WorldBoundDataSaver::HasPurchases(const std::string& field, const JsonNode& save) const {
  if (field != DataFileName::UNIVERSE_KEY) return false;
  PersistentUniverseStateData other;
  try {
    std::ignore = fromJson(other, JsonNode::parse(save.text()));
  } catch (const JsonError&) {  // which has been told
  }
  return !PurchasesMissingIn(*persistentUniverseStateData_, other).empty();
}

void WorldBoundDataSaver::ReadProgress(const std::string& field, const JsonNode& save,
                                       IPersistentData& progress) const {
  try {
    data::ReadProgress(save.text(), progress);
  } catch (const JsonError& failure) {
    logger_.W("The cloud's save of " + field + " is damaged: " + failure.what());
  }
}

void WorldBoundDataSaver::YieldTo(const std::string& field) {
  logger_.W("The cloud's save of " + field + " got further, or has purchases. The game begins anew with it.");
  if (!sessionReloader_) return;
  sessionReloader_->ReloadSession().forget();
  userDataAccess_.BePatient();  // or it would begin without it once more
}

Task<bool> WorldBoundDataSaver::SaveDataToRemoteAfterFacebookConnection(const PersistentStateData& stateData,
                                                                        std::string worldIdentifier) {
  std::string text = toJson(stateData);
  IPersistentData progress;  // the state need not outlast the wait
  progress.progressionCounter = stateData.progressionCounter;
  progress.stateTimeStamp = stateData.stateTimeStamp;
  if (!isOwnedByUser_ || !co_await MayReplaceField(worldIdentifier, progress) || !isOwnedByUser_) co_return false;
  logger_.I("Data was requested to be saved to server.");
  co_return co_await userDataAccess_.UpdateField(std::move(worldIdentifier), std::move(text));
}

// Nowhere any more

void WorldBoundDataSaver::RemoveUserDataAndLock() {
  RemoveUserData();
  isLocked_ = true;
}
void WorldBoundDataSaver::RemoveUserData() {
  RemoveServerData();
  RemoveLocalData();
}
void WorldBoundDataSaver::RemoveServerData() {
  userDataAccess_.RemoveFields({DataFileName::UNIVERSE_KEY, worldSessionIdentifier_.worldIdentifier}).forget();
}
void WorldBoundDataSaver::RemoveLocalData() {
  if (userDataHolder_) userDataHolder_->OffloadUserData();
  overrideCts_.cancel();  // what waits to be written would bring it back
  overrideCts_ = CancelSource();
  localStateWriteWrapper_->RemoveTargetFile();
}

}  // namespace ladle::inline data
