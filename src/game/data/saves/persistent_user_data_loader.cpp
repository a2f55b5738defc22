#include "game/data/saves/persistent_user_data_loader.hpp"

#include <filesystem>
#include <stdexcept>

#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/content_version.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/backward_data_fixer.hpp"
#include "game/data/saves/local_data_handlers.hpp"
#include "game/data/saves/user_document.hpp"

namespace ladle::inline data {

/// The text must be that of a save. Fields that do not fit are left as new saves have them, and told.
template <class T>
static std::shared_ptr<T> readState(const JsonNode& json, JsonProblems& problems) {
  auto state = std::make_shared<T>();
  if (!json.find("stateTimeStamp")) throw JsonError("this is no save");
  problems = fromJson(*state, json);
  return state;
}

template <class T>
PersistentUserDataLoader<T>::PersistentUserDataLoader(UserDataIdentifier save, IDataLoaderManager& content,
                                                      LocalDataHandlers& localDataHandlers,
                                                      IUserDataAccess& userDataAccess,
                                                      IBackwardDataFixer& backwardDataFixer,
                                                      const Preferences& preferences, zeph::IZephLogger& logger)
    : _userId(std::move(save.UserIdentifier)),
      _fieldKey(std::move(save.FieldKey)),
      paths_(localDataHandlers.Names().GenerateSavePaths(_userId, _fieldKey)),
      content_(content),
      localDataHandlers_(localDataHandlers),
      _userDataAccess(userDataAccess),
      _backwardDataFixer(backwardDataFixer),
      preferences_(preferences),
      _logger(logger) {}

template <class T>
void PersistentUserDataLoader<T>::Log(const std::string& message) const {
  _logger.I(_fieldKey + " :: " + message);
}

template <class T>
bool PersistentUserDataLoader<T>::LocalDataExists() const {
  return std::filesystem::exists(paths_.file);
}

// What there is

template <>
Task<std::shared_ptr<PersistentStateData>> PersistentUserDataLoader<PersistentStateData>::LoadInitialObject(
    CancelToken token) {
  co_return (co_await content_.GetWorldDataLoader(_fieldKey).GetInitialData(std::move(token))).Data;
}
template <>
Task<std::shared_ptr<PersistentUniverseStateData>>
PersistentUserDataLoader<PersistentUniverseStateData>::LoadInitialObject(CancelToken token) {
  co_return (co_await content_.GetUniverseDataLoader().GetUniverseInitialData(std::move(token))).Data;
}

template <class T>
Task<typename PersistentUserDataLoader<T>::Copy> PersistentUserDataLoader<T>::ReadRemote() {
  if (!co_await _userDataAccess.ContainsField(_fieldKey)) {
    Log("World data was not found under users document.");
    co_return Copy();
  }
  Log("World data was found under users document.");
  JsonNode field = _userDataAccess.GetField(_fieldKey);
  try {
    Copy copy{JsonNode::parse(field.text()), nullptr, SaveCopy::Remote};
    JsonProblems problems;
    copy.state = readState<T>(copy.json, problems);
    for (auto& problem : problems) _logger.W("The cloud's save of " + _fieldKey + ": " + problem);
    co_return copy;
  } catch (const JsonError&) {
    _logger.E("PersistentDataLoader: JSON failure occured for <b>'" + _fieldKey + "'</b> while loading remote data", {},
              std::current_exception());
  }
  co_return Copy();
}

/// The save, or else its backup, if that is whole. Of two that are not, the newer one is taken for what it has.
template <class T>
Task<typename PersistentUserDataLoader<T>::Copy> PersistentUserDataLoader<T>::ReadLocal() {
  Copy best;
  for (const std::string& path : {paths_.file, paths_.backup()}) {
    auto found = co_await localDataHandlers_.Read(path);
    bool isBackup = path != paths_.file;
    if (!found.exists) {
      if (!isBackup) Log("Local state file does not exist.");
      continue;
    }
    Log(isBackup ? "Backup data found, trying again." : "Local state file exists.");
    Copy copy;
    JsonProblems problems;
    try {
      if (!found.failure.empty()) throw JsonError(found.failure);
      copy.json = JsonNode::parse(found.json);
      copy.state = readState<T>(copy.json, problems);
    } catch (const JsonError& failure) {
      problems = {failure.what()};
    }
    if (problems.empty()) {
      if (isBackup) co_await localDataHandlers_.Restore(paths_);
      co_return copy;
    }
    _logger.E(_fieldKey + " :: A save is damaged and kept as " + path + ".damaged: " + problems.front());
    co_await localDataHandlers_.KeepAside(path);
    if (!best.state) best = std::move(copy);
  }
  co_return best;
}

// Loading

template <class T>
Task<std::shared_ptr<T>> PersistentUserDataLoader<T>::LoadRemoteData(CancelToken token, WithOverrides applyOverride,
                                                                     std::string latestVersion) {
  Copy copy = co_await ReadRemote();
  if (applyOverride == WithOverrides::No) co_return copy.state;
  co_return co_await BringToVersion(std::move(copy), std::move(latestVersion), std::move(token));
}

template <class T>
Task<std::shared_ptr<T>> PersistentUserDataLoader<T>::LoadLocalData(CancelToken token, WithOverrides applyOverride,
                                                                    std::string latestVersion) {
  Copy copy = co_await ReadLocal();
  if (applyOverride == WithOverrides::No) co_return copy.state;
  co_return co_await BringToVersion(std::move(copy), std::move(latestVersion), std::move(token));
}

template <class T>
Task<std::shared_ptr<T>> PersistentUserDataLoader<T>::LoadPersistentDataAsync(CancelToken token,
                                                                              WithOverrides applyOverride) {
  if (token.isCancelled()) co_return nullptr;
  Copy remote, local;
  try {
    remote = co_await ReadRemote();
  } catch (const std::exception&) {
    _logger.W("PersistentUserDataLoader couldn't load remote data: ", {}, std::current_exception());
  }
  local = co_await ReadLocal();
  if (applyOverride == WithOverrides::Yes) _userDataAccess.SettleField(_fieldKey);
  Copy chosen;
  if (remote.state && local.state) {
    Log("Data was found on both the client and the server. Comparing timestamps to select one.");
    bool isLocal = SelectPersistentState(*remote.state, *local.state, _logger) == SaveCopy::Local;
    chosen = std::move(isLocal ? local : remote);
  } else if (remote.state || local.state) {
    Log(remote.state ? "Data was found only on remote." : "Data was found only on client.");
    chosen = std::move(remote.state ? remote : local);
  }
  if (applyOverride == WithOverrides::No) co_return chosen.state;
  if (chosen.state) co_return co_await BringToVersion(std::move(chosen), preferences_.text("latestVersion"), token);
  Log("No data was found for this player.");
  auto initial = co_await LoadInitialObject(std::move(token));
  if (initial) Log("Initial state data was used.");
  co_return initial;
}

/// Old saves are laid over the state in which players begin now, so that they get what is new since.
template <class T>
Task<std::shared_ptr<T>> PersistentUserDataLoader<T>::BringToVersion(Copy copy, std::string version,
                                                                     CancelToken token) {
  if (!copy.state) co_return nullptr;
  const std::string stored = copy.state->stateDataVersion;
  bool isUnnamed = stored.empty() && copy.from == SaveCopy::Remote;
  if (stored == version && !isUnnamed) {
    _logger.I("PersistentDataLoader: Found data of version <b>" + stored + "</b> for <b>" + _fieldKey +
              "</b>. Did not need to port to a different version.");
    co_return copy.state;
  }
  _portRequired = true;
  _logger.I("PersistentDataLoader: Porting data for " + _fieldKey + " from " + stored + " to " + version);
  auto state = co_await LoadInitialObject(token);
  if (!state) co_return nullptr;
  try {
    static_cast<void>(fromJson(*state, copy.json));  // its problems have been told
    bool isUpdated = !stored.empty() && ContentVersion::BuildPart(stored) != ContentVersion::BuildPart(version);
    std::string fixed = co_await _backwardDataFixer.FixStateData(
        _fieldKey, toJson(*state), std::move(token), isUpdated ? AppUpdated::Yes : AppUpdated::No, WithOverrides::Yes);
    static_cast<void>(fromJson(*state, fixed));
    state->stateDataVersion = version;
    _logger.I("PersistentDataLoader: Porting successful");
    co_return state;
  } catch (const std::exception&) {
    _logger.E("PersistentDataLoader: Failure occured for <b>'" + _fieldKey + "'</b> while porting from version <b>'" +
                  stored + "'</b> to <b>'" + version + "'</b>",
              {}, std::current_exception());
    throw;
  }
}

SaveCopy SelectPersistentState(const IPersistentData& remote, const IPersistentData& local, zeph::IZephLogger& logger) {
  logger.I("Comparing progressions.");
  bool isRemote = remote.progressionCounter > local.progressionCounter;
  const char* reason = "progression";
  if (remote.progressionCounter == local.progressionCounter) {
    logger.I("Progression was equal for both remote data and local data. Comparing timestamps.");
    reason = "timestamp";
    try {
      isRemote = remote.stateTimeStamp.DateTime() > local.stateTimeStamp.DateTime();
    } catch (const std::invalid_argument&) {  // one of them is no date
    }
  }
  logger.I(std::string(isRemote ? "Selected server state data due to " : "Selected client state data due to ") +
           reason + (isRemote ? ". Saving it to client." : ". Saving it to server."));
  return isRemote ? SaveCopy::Remote : SaveCopy::Local;
}

template class PersistentUserDataLoader<PersistentStateData>;
template class PersistentUserDataLoader<PersistentUniverseStateData>;

}  // namespace ladle::inline data
