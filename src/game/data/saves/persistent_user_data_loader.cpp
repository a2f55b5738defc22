#include "game/data/saves/persistent_user_data_loader.hpp"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <tuple>

#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/content_version.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/former_players.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "game/data/saves/user_document.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::inline data {

template <class T>
constexpr bool isUniverse = std::is_same_v<T, PersistentUniverseStateData>;

static bool isDate(const TimeStamp& stamp) {
  try {
    static_cast<void>(stamp.DateTime());
    return true;
  } catch (const std::invalid_argument&) {
    return false;
  }
}

/// Most of its recipes are none of those that a new player has before him.
static bool isOfAnotherWorld(const PersistentStateData& state, const PersistentStateData& initial) {
  auto& recipes = state.persistentRecipeData;
  auto known = std::count_if(recipes.begin(), recipes.end(), [&](auto& recipe) {
    return initial.persistentRecipeData.Find(recipe.identifier) != nullptr;
  });
  return std::size_t(known) * 2 < std::min(recipes.size(), initial.persistentRecipeData.size());
}

template <class T>
PersistentUserDataLoader<T>::PersistentUserDataLoader(UserDataIdentifier save, IDataLoaderManager& content,
                                                      LocalDataHandlers& localDataHandlers,
                                                      IUserDataAccess& userDataAccess,
                                                      IBackwardDataFixer& backwardDataFixer, Preferences& preferences,
                                                      zeph::IZephLogger& logger)
    : userId_(std::move(save.UserIdentifier)),
      fieldKey_(std::move(save.FieldKey)),
      isSavedWithUniverse_(save.IsSavedWithUniverse),
      paths_(localDataHandlers.Names().GenerateSavePaths(userId_, fieldKey_)),
      content_(content),
      localDataHandlers_(localDataHandlers),
      userDataAccess_(userDataAccess),
      backwardDataFixer_(backwardDataFixer),
      preferences_(preferences),
      logger_(logger) {}

template <class T>
void PersistentUserDataLoader<T>::Log(const std::string& message) const {
  logger_.I(fieldKey_ + " :: " + message);
}

// What there is

// Without a manifest there is no initial state: the start looks into a save before it has chosen a release.
template <>
Task<std::shared_ptr<PersistentStateData>> PersistentUserDataLoader<PersistentStateData>::LoadInitialObject(
    CancelToken token) {
  IWorldDataLoader& loader = content_.GetWorldDataLoader(fieldKey_);
  if (!loader.ManifestLoaded()) co_return nullptr;
  co_return (co_await loader.GetInitialData(std::move(token))).Data;
}
template <>
Task<std::shared_ptr<PersistentUniverseStateData>>
PersistentUserDataLoader<PersistentUniverseStateData>::LoadInitialObject(CancelToken token) {
  IUniverseDataLoader& loader = content_.GetUniverseDataLoader();
  if (!loader.ManifestLoaded()) co_return nullptr;
  co_return (co_await loader.GetUniverseInitialData(std::move(token))).Data;
}

template <class T>
Task<typename PersistentUserDataLoader<T>::Copy> PersistentUserDataLoader<T>::Examine(std::string text, SaveCopy from,
                                                                                      JsonProblems& problems) {
  Copy copy{JsonNode::parse(text), std::make_shared<T>(), from};
  if (!copy.json.find("stateTimeStamp")) throw JsonError("this is no save");
  if (copy.json.find(isUniverse<T> ? "persistentRecipeData" : "unlockedWorlds"))
    throw JsonError("this is the save of something else");
  problems = fromJson(*copy.state, copy.json);
  if (!isDate(copy.state->stateTimeStamp)) {  // costs the earnings of one absence
    copy.state->stateTimeStamp = {};
    copy.json.remove("stateTimeStamp");
  }

  if (const int credible = CredibleProgress(copy.state->progressionCounter);
      credible != copy.state->progressionCounter) {
    problems.push_back("it says that it has got to " + toText(copy.state->progressionCounter));
    copy.state->progressionCounter = credible;
    copy.json.remove("progressionCounter");
  }

  auto initial = co_await LoadInitialObject(token());
  if (!initial) co_return copy;
  auto doubt = [&](const char* why) {
    copy.isDoubtful = true;
    problems.push_back(why);
  };
  if (copy.state->persistentCurrencyData.empty() && !initial->persistentCurrencyData.empty())
    doubt("it has no currencies");
  if constexpr (!isUniverse<T>)
    if (copy.state->stateDataVersion == preferences_.text("latestVersion") && isOfAnotherWorld(*copy.state, *initial))
      doubt("it has the recipes of another world");
  co_return copy;
}

template <class T>
Task<typename PersistentUserDataLoader<T>::Copy> PersistentUserDataLoader<T>::ReadRemote() {
  if (!co_await userDataAccess_.ContainsField(fieldKey_)) {
    Log("World data was not found under users document.");
    co_return Copy();
  }
  Log("World data was found under users document.");
  JsonNode field = userDataAccess_.GetField(fieldKey_);
  try {
    JsonProblems problems;
    Copy copy = co_await Examine(std::string(field.text()), SaveCopy::Remote, problems);
    for (auto& problem : problems) logger_.W("The cloud's save of " + fieldKey_ + ": " + problem);
    copy.isWhole = problems.empty();
    co_return copy;
  } catch (const JsonError&) {
    logger_.E("PersistentDataLoader: JSON failure occured for <b>'" + fieldKey_ + "'</b> while loading remote data", {},
              std::current_exception());
  }
  co_return Copy();
}

template <class T>
Task<typename PersistentUserDataLoader<T>::Copy> PersistentUserDataLoader<T>::ExamineFile(LocalDataHandlers::Copy found,
                                                                                          std::string& damage) {
  damage = found.failure;
  if (found.state != StoredFile::State::Whole) co_return Copy();
  JsonProblems problems;
  Copy copy;
  try {
    copy = co_await Examine(std::move(found.json), SaveCopy::Local, problems);
  } catch (const JsonError& failure) {
    problems = {failure.what()};
  }
  copy.isWhole = problems.empty();
  if (!copy.isWhole) damage = problems.front();
  co_return copy;
}

/// A save that took the place of one that had got further, as the cloud's may, is younger than that. One that was put
/// back is older.
template <class T>
bool PersistentUserDataLoader<T>::IsBetter(const Copy& backup, const Copy& save) const {
  if (!backup.state || !save.state) return backup.state != nullptr;
  if (backup.isWhole != save.isWhole) return backup.isWhole;
  if (backup.isDoubtful != save.isDoubtful) return save.isDoubtful;
  auto progress = [](const Copy& copy) {
    return std::pair(copy.state->progressionCounter, copy.state->stateTimeStamp.DateTime());
  };
  return progress(backup) > progress(save) && progress(backup).second >= progress(save).second;
}

/// The save, or its backup where that is better. Of two that are not whole one is taken for what it has.
template <class T>
Task<typename PersistentUserDataLoader<T>::Copy> PersistentUserDataLoader<T>::ReadLocal() {
  using enum StoredFile::State;
  const std::string files[] = {paths_.file, paths_.backup()};
  auto found = co_await localDataHandlers_.ReadWithBackup(paths_);
  for (int again = 0; again < 3 && found[0].state == Refused; ++again) {  // a folder in the network may stumble
    if (!co_await seconds(0.5, TimeKind::Real, token()).quietly()) break;
    found = co_await localDataHandlers_.ReadWithBackup(paths_);
  }
  std::string damages[2];
  Copy copies[2];
  for (int i = 0; i < 2; ++i) copies[i] = co_await ExamineFile(found[i], damages[i]);
  const bool isBackup = IsBetter(copies[1], copies[0]);
  Log(found[0].state == Absent ? "Local state file does not exist." : "Local state file exists.");
  if (isBackup) Log("Backup data found, trying again.");

  isRefused_ = false;
  if (copies[0].isWhole) co_return std::move(copies[isBackup]);  // the next save brings the other one up to it
  for (int i = 0; i < 2; ++i) {
    if (copies[i].isWhole || found[i].state == Absent) continue;
    if (found[i].state == Refused) {
      logger_.E(fieldKey_ + " :: A save can't be read: " + files[i] + ": " + damages[i]);
      isRefused_ = true;
    } else {
      logger_.E(fieldKey_ + " :: A save is damaged and kept as " + files[i] + ".damaged: " + damages[i]);
      co_await localDataHandlers_.KeepAside(files[i]);
    }
  }
  if (copies[1].isWhole) {  // it is as old as the last save but one
    if (found[0].state == Refused) co_await localDataHandlers_.PutAside(paths_.file);
    co_await localDataHandlers_.Restore(paths_);
  }
  co_return std::move(copies[isBackup]);
}

/// The cloud's copy may be a day older, and would be written over it in the end.
template <class T>
void PersistentUserDataLoader<T>::MustNotBeRefused(const Copy& local) const {
  if (isRefused_ && !local.isWhole)
    throw SaveOutOfReach("The device has a save of " + fieldKey_ + ", but doesn't give it");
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
  MustNotBeRefused(copy);
  if (applyOverride == WithOverrides::No) co_return copy.state;
  co_return co_await BringToVersion(std::move(copy), std::move(latestVersion), std::move(token));
}

template <class T>
Task<std::shared_ptr<T>> PersistentUserDataLoader<T>::LoadPersistentDataAsync(CancelToken token,
                                                                              WithOverrides applyOverride) {
  using enum SavedWithUniverse;
  if (token.isCancelled()) co_return nullptr;
  const bool isPlayed = applyOverride == WithOverrides::Yes;
  Copy remote, local;
  bool isCloudRead = isPlayed, isSettled = isSavedWithUniverse_ == No;
  if (isSavedWithUniverse_ == Yes) {
    local = co_await ReadLocal();
    isSettled = local.isWhole && !co_await localDataHandlers_.IsProvisional(paths_);
  }
  if (!isSettled) {
    try {
      remote = co_await ReadRemote();
    } catch (const std::exception&) {
      logger_.W("PersistentUserDataLoader couldn't load remote data: ", {}, std::current_exception());
    }
    isCloudRead = isPlayed && userDataAccess_.SettleField(fieldKey_);
    if (isSavedWithUniverse_ == Unknown) local = co_await ReadLocal();
  }

  const bool isProvisional = !isSettled && isCloudRead && co_await localDataHandlers_.IsProvisional(paths_);
  const bool yields = isProvisional && remote.state;
  if (yields) Log("The save on this device began without the cloud's, and yields to it.");
  if (isProvisional && !yields) co_await localDataHandlers_.SetProvisional(paths_, false);
  const SaveCopy from = yields ? SaveCopy::Remote : Choose(remote, local);
  const auto [chosen, other] = from == SaveCopy::Remote ? std::tie(remote, local) : std::tie(local, remote);
  if (!yields) MustNotBeRefused(local);
  if constexpr (isUniverse<T>) {
    const bool hasBegunAsAnother = isPlayed && remote.state && co_await HasBegunUnderAnotherId();
    if (yields || hasBegunAsAnother) FormerPlayers::NoteReturn(preferences_);
    if (isCloudRead && chosen.state) {
      // A copy in the cloud that knows nothing was written by an older version, which may well have had them.
      const bool knows =
          from == SaveCopy::Local || !chosen.state->savedTogether.empty() || !chosen.state->storePurchasesData.empty();
      if (other.state && knows) TakePurchases(*chosen.state, *other.state);
      TakePurchasesOfFormerPlayers(*chosen.state);
      co_await BringItsWorlds(chosen, yields);
    }
  } else if (yields || (isPlayed && isSavedWithUniverse_ == No)) {
    co_await localDataHandlers_.Yield(paths_);
  }
  if (!isPlayed) co_return chosen.state;
  if (chosen.state) co_return co_await BringToVersion(std::move(chosen), preferences_.text("latestVersion"), token);
  if (!isCloudRead) co_await localDataHandlers_.SetProvisional(paths_, true);
  auto initial = co_await BeginAnew(std::move(token));
  if (initial && isCloudRead) TakePurchasesOfFormerPlayers(*initial);
  co_return initial;
}

template <class T>
SaveCopy PersistentUserDataLoader<T>::Choose(const Copy& remote, const Copy& local) const {
  if (!remote.state && !local.state) return SaveCopy::Local;
  if (!remote.state || !local.state) {
    Log(remote.state ? "Data was found only on remote." : "Data was found only on client.");
    return remote.state ? SaveCopy::Remote : SaveCopy::Local;
  }
  if (remote.isDoubtful != local.isDoubtful) return local.isDoubtful ? SaveCopy::Remote : SaveCopy::Local;
  Log("Data was found on both the client and the server. Comparing timestamps to select one.");
  return SelectPersistentState(*remote.state, *local.state, logger_);
}

template <class T>
Task<> PersistentUserDataLoader<T>::BringItsWorlds(Copy& universe, bool isDeviceProvisional) {
  if constexpr (isUniverse<T>) {
    T& state = *universe.state;
    const bool isRemote = universe.from == SaveCopy::Remote, knows = !state.savedTogether.empty();
    std::vector<std::string> together{fieldKey_};
    std::vector<LocalDataHandlers::Document> coming;
    for (const std::string& world : knows ? state.savedTogether : WorldsWithSaves(state)) {
      if (world == fieldKey_) continue;
      together.push_back(world);
      if (knows && !isRemote) continue;  // it is here
      const SavePaths paths = localDataHandlers_.Names().GenerateSavePaths(userId_, world);
      const LocalDataHandlers::Copy here = co_await localDataHandlers_.Read(paths.file);
      std::string inCloud(userDataAccess_.GetField(world).text());
      if (inCloud.empty() || inCloud == here.json) continue;
      const bool isAbsent = here.state == StoredFile::State::Absent;
      bool isTaken = knows || isDeviceProvisional || isAbsent || co_await localDataHandlers_.IsProvisional(paths);
      try {
        IPersistentData there, own;
        ReadProgress(inCloud, there);
        if (!isTaken) ReadProgress(here.json, own);
        isTaken = isTaken || SelectPersistentState(there, own, logger_) == SaveCopy::Remote;
      } catch (const JsonError& failure) {  // a damaged file has a backup
        logger_.W("A save of " + world + " is damaged: " + failure.what());
        isTaken = false;
      }
      if (!isTaken) continue;
      if (here.state == StoredFile::State::Refused) co_await localDataHandlers_.PutAside(paths.file);
      coming.push_back({paths, std::move(inCloud), true});
    }
    state.savedTogether = std::move(together);
    const JsonNode now = JsonNode::parse(toJson(state));
    for (const char* changed : {"progressionCounter", "pendingPurchasedItemsData", "persistentEventWorldData",
                                "isUserPayer", "storePurchasesData", "savedTogether"})
      universe.json.set(changed, now[changed]);
    if (!isRemote && coming.empty()) co_return;

    if (isDeviceProvisional) co_await localDataHandlers_.KeepYielded(paths_);
    coming.insert(coming.begin(), {paths_, toJson(universe.json), isRemote});
    auto written = co_await localDataHandlers_.Write(coming, std::make_shared<std::atomic<bool>>(false));
    if (written.isInPlace)
      for (const auto& document : coming) co_await localDataHandlers_.SetProvisional(document.paths, false);
    else
      state.savedTogether.clear(), universe.json.remove("savedTogether");  // so each world is still chosen by itself
  }
}

/// Before the cloud had told him who he is. That restaurant stays behind, which is news only once.
template <class T>
Task<bool> PersistentUserDataLoader<T>::HasBegunUnderAnotherId() {
  bool hasBegun = false;
  for (const FormerPlayer& before : FormerPlayers::Of(preferences_, userDataAccess_.CurrentZephUser())) {
    const SavePaths paths = localDataHandlers_.Names().GenerateSavePaths(before.player, fieldKey_);
    if (before.player == userId_ || !co_await localDataHandlers_.IsProvisional(paths)) continue;
    co_await localDataHandlers_.SetProvisional(paths, false);
    hasBegun = true;
  }
  co_return hasBegun;
}

/// They are kept for ever, and may come at every start: the save knows what it has had.
template <class T>
void PersistentUserDataLoader<T>::TakePurchasesOfFormerPlayers(T& state) const {
  if constexpr (isUniverse<T>)
    for (const FormerPlayer& before : FormerPlayers::Of(preferences_, userDataAccess_.CurrentZephUser()))
      AddPurchases(state, before.purchases);
}

template <class T>
Task<std::shared_ptr<T>> PersistentUserDataLoader<T>::BeginAnew(CancelToken token) {
  Log("No data was found for this player.");
  auto initial = co_await LoadInitialObject(std::move(token));
  if (!initial) co_return nullptr;
  Log("Initial state data was used.");
  initial->stateDataVersion = preferences_.text("latestVersion");
  if constexpr (isUniverse<T>) initial->savedTogether = {fieldKey_};
  co_return initial;
}

template <class T>
Task<> PersistentUserDataLoader<T>::Mend(T& state, AppUpdated appUpdated, CancelToken token) {
  std::string fixed = co_await backwardDataFixer_.FixStateData(fieldKey_, toJson(state), std::move(token), appUpdated,
                                                               WithOverrides::Yes);
  static_cast<void>(fromJson(state, fixed));
}

/// Old saves are laid over the state in which players begin now, so that they get what is new since; damaged ones get
/// what they have lost.
template <class T>
Task<std::shared_ptr<T>> PersistentUserDataLoader<T>::BringToVersion(Copy copy, std::string version,
                                                                     CancelToken token) {
  if (!copy.state) co_return nullptr;
  const std::string stored = copy.state->stateDataVersion;
  bool isUnnamed = stored.empty() && copy.from == SaveCopy::Remote;
  if (stored == version && !isUnnamed && copy.isWhole) {
    logger_.I("PersistentDataLoader: Found data of version <b>" + stored + "</b> for <b>" + fieldKey_ +
              "</b>. Did not need to port to a different version.");
    if (isUniverse<T>) co_await Mend(*copy.state, AppUpdated::No, std::move(token));  // it may be wrong all the same
    co_return copy.state;
  }
  portRequired_ = true;
  logger_.I("PersistentDataLoader: Porting data for " + fieldKey_ + " from " + stored + " to " + version);
  auto state = co_await LoadInitialObject(token);
  if (!state) co_return nullptr;
  try {
    static_cast<void>(fromJson(*state, copy.json));  // its problems have been told
    bool isUpdated = !stored.empty() && ContentVersion::BuildPart(stored) != ContentVersion::BuildPart(version);
    co_await Mend(*state, isUpdated ? AppUpdated::Yes : AppUpdated::No, std::move(token));
    state->stateDataVersion = version;
    logger_.I("PersistentDataLoader: Porting successful");
    co_return state;
  } catch (const std::exception&) {
    logger_.E("PersistentDataLoader: Failure occured for <b>'" + fieldKey_ + "'</b> while porting from version <b>'" +
                  stored + "'</b> to <b>'" + version + "'</b>",
              {}, std::current_exception());
    throw;
  }
}

int CredibleProgress(int progressionCounter) {
  constexpr int most = 1'000'000'000;
  return progressionCounter < 0 || progressionCounter > most ? 0 : progressionCounter;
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

void ReadProgress(std::string_view save, IPersistentData& progress) {
  const JsonNode json = JsonNode::parse(save);
  if (!json.find("stateTimeStamp")) throw JsonError("this is no save");
  progress.progressionCounter = CredibleProgress(saturate<int>(json["progressionCounter"].integer().value_or(0)));
  progress.stateTimeStamp.savedString = json["stateTimeStamp"]["savedString"].text();
}

SavedWithUniverse IsSavedWith(const PersistentUniverseStateData& universe, const std::string& world) {
  if (universe.savedTogether.empty()) return SavedWithUniverse::Unknown;
  return contains(universe.savedTogether, world) ? SavedWithUniverse::Yes : SavedWithUniverse::No;
}

std::vector<std::string> WorldsWithSaves(const PersistentUniverseStateData& universe) {
  std::vector<std::string> worlds = universe.unlockedWorlds;
  for (const PersistentEventWorldData& event : universe.persistentEventWorldData)
    if (!contains(worlds, event.worldIdentifier)) worlds.push_back(event.worldIdentifier);
  return worlds;
}

template class PersistentUserDataLoader<PersistentStateData>;
template class PersistentUserDataLoader<PersistentUniverseStateData>;

}  // namespace ladle::inline data
