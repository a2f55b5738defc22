/*
 * Keeps the data of the unlocked worlds in a cache, and copies saves between device and cloud for
 * a linked account. The background read fills cache_ world by world and then raises loaded_.
 * Readers wait for that flag in Idle, and GetWorldDatas lowers it while it fetches a missing
 * world, so later callers wait as well. The copying of saves leaves the cache alone: it walks the
 * worlds that have saves, and ReadSave and WriteSave log a failure so that the walk goes on.
 */
#include "game/world_map/world_info_loader_accessor.hpp"

#include <stdexcept>
#include <vector>

#include "engine/device/preferences.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/persistent_user_data_loader.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_map/world_data_accessor.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

// Left out of the background read only; GetWorldDatas can still load it on request.
static constexpr const char* neverPreloaded = "MYTWorld";

WorldInfoLoaderAccessor::WorldInfoLoaderAccessor(const WorldUnlockAccessor& worlds, Lazy<WorldDataAccessor> others,
                                                 universe::IWorldManager& world,
                                                 PersistentWorldDataLoaderFactory worldSaves,
                                                 PersistentUniverseDataLoaderFactory universeSaves,
                                                 const Preferences& preferences, zeph::IZephLogger& logger)
    : worlds_(worlds),
      others_(others),
      world_(world),
      worldSaves_(worldSaves),
      universeSaves_(universeSaves),
      preferences_(preferences),
      logger_(logger) {}

void WorldInfoLoaderAccessor::Dispose() {
  // The cancelled token doubles as the mark that disposal has run, so a second call unloads
  // nothing. Cancelling before the unloading also makes a read under way end the whole background
  // loop instead of moving on to the next world.
  if (lifetime_.isCancelled()) return;
  lifetime_.cancel();
  loaded_ = false;
  for (auto& [world, data] : cache_)  // its own is offloaded by whoever has loaded it
    if (world != worlds_.CurrentWorld()) others_->UnloadWorldData(world);
}

// Reading the worlds

Task<> WorldInfoLoaderAccessor::LoadUnlockedWorldDataAsync() {
  // A copy, because the loop suspends between worlds. One unlocked in the meantime isn't in it and
  // is read when GetWorldDatas asks for it.
  const std::vector<std::string> unlocked = worlds_.GetUnlockedWorlds();
  for (const std::string& world : unlocked)
    if (world != neverPreloaded && others_->HasContent(world)) co_await LoadSingleWorldDataAsync(world);
  // Reached even if some worlds failed, since LoadSingleWorldDataAsync logs those and returns.
  // Waiters are thus released with whatever could be read.
  loaded_ = true;
}

Task<> WorldInfoLoaderAccessor::LoadSingleWorldDataAsync(std::string worldIdentifier) {
  try {
    // Event worlds may be read without being unlocked. For any other locked world the exception
    // lands in the handler below, so it is logged and the cache gets no entry.
    if (!worlds_.IsWorldUnlocked(worldIdentifier) && !worlds_.IsEventWorld(worldIdentifier))
      throw std::invalid_argument("Trying to download data of a locked world: " + worldIdentifier);
    // For the current world this copy of the running data is the result, and no load is started;
    // for another world the load replaces it.
    universe::DataForWorld data = GetCurrentWorldData();
    if (worldIdentifier != worlds_.CurrentWorld())
      data = co_await others_->LoadWorldDataAsync(worldIdentifier, lifetime_.token());
    // Stored only after the load has succeeded, so a failed or cancelled one leaves the cache as
    // it was.
    cache_[worldIdentifier] = std::move(data);
  } catch (const std::exception& failure) {
    logger_.E("Exception at {0}.LoadUnlockedWorldDataAsync: {1}", {"WorldInfoLoaderAccessor", failure.what()},
              std::current_exception());
  } catch (const OperationCancelled&) {  // also when somebody else has offloaded that world
    // Rethrown just when this object is ending. Otherwise the world stays out of the cache and the
    // caller goes on.
    if (lifetime_.isCancelled()) throw;
  }
}

Task<bool> WorldInfoLoaderAccessor::Idle() {
  // Gives true once loaded_ is up, and false when the lifetime is cancelled first, which callers
  // turn into null.
  co_return co_await when([this] { return loaded_; }, lifetime_.token()).quietly();
}

Task<const WorldInfoLoaderAccessor::WorldDatas*> WorldInfoLoaderAccessor::GetAllWorldDatasDict() {
  co_return co_await Idle() ? &cache_ : nullptr;
}

Task<const universe::DataForWorld*> WorldInfoLoaderAccessor::GetWorldDatas(std::string worldID) {
  if (!co_await Idle()) co_return nullptr;
  if (auto* known = Find(worldID)) co_return known;
  // The flag stays down while the cache is being extended, so that GetAllWorldDatasDict doesn't
  // hand it out halfway through.
  loaded_ = false;
  // A cancelled lifetime is what the load passes on, so returning with the flag still down leaves
  // nobody waiting: Idle ends on the same token.
  if (!co_await LoadSingleWorldDataAsync(worldID).quietly()) co_return nullptr;
  loaded_ = true;
  if (!Find(worldID))
    logger_.E("Error at SagaMapWorldInfoLoader.GetWorldDatas(): " + worldID + " couldn't get downloaded.");
  co_return Find(worldID);
}

// The pointer leads into the map itself. It stays valid when further worlds are added, because
// std::map doesn't move its elements.
const universe::DataForWorld* WorldInfoLoaderAccessor::Find(const std::string& worldID) const {
  auto found = cache_.find(worldID);
  return found == cache_.end() ? nullptr : &found->second;
}

// A linked account

Task<> WorldInfoLoaderAccessor::LoadAndSaveDataAfterFacebookConnection(std::string userIdentifier, CancelToken token) {
  // The running game's universe is another player's. To load this one settles which of its saves are played.
  auto universe = co_await universeSaves_({userIdentifier})->LoadPersistentDataAsync(token, WithOverrides::Yes);
  // Without a universe save there is no list of worlds to go through, so nothing is brought.
  if (universe) co_await BringMissingWorlds(std::move(userIdentifier), std::move(universe), std::move(token));
}

Task<> WorldInfoLoaderAccessor::LoadOtherWorldsFromRemote(CancelToken token) {
  co_await BringMissingWorlds(world_.UserIdentifier(), world_.Data().UniverseStateData, std::move(token));
  co_await world_.DataSaver().SaveDataToLocal();
}

Task<> WorldInfoLoaderAccessor::BringMissingWorlds(std::string user,
                                                   std::shared_ptr<const PersistentUniverseStateData> universe,
                                                   CancelToken token) {
  for (const std::string& world : WorldsWithSaves(*universe)) {
    auto saves = worldSaves_({user, world});
    // The device comes first, and a copy found there is neither replaced nor compared. With saves
    // of A and B in the universe and just A on the device, A is passed over and B is read from the
    // cloud and written here.
    if (co_await ReadSave(*saves, world, From::Device, token)) continue;
    if (auto state = co_await ReadSave(*saves, world, From::Cloud, token))
      co_await WriteSave(world, world_.DataSaver().SaveDataToLocalAfterFacebookConnection(*state, *universe, world));
  }
}

Task<> WorldInfoLoaderAccessor::SaveAllWorldsToRemote(std::string userIdentifier, CancelToken token) {
  for (const std::string& world : WorldsWithSaves(*world_.Data().UniverseStateData)) {
    if (world == world_.WorldIdentifier()) continue;
    auto saves = worldSaves_({userIdentifier, world});
    auto remote = co_await ReadSave(*saves, world, From::Cloud, token);
    auto local = co_await ReadSave(*saves, world, From::Device, token);
    // Without a local copy there is nothing to send. A local copy alone is sent; if both exist, it
    // is sent unless SelectPersistentState picks the remote one.
    if (!local || (remote && SelectPersistentState(*remote, *local, logger_) == SaveCopy::Remote)) continue;
    co_await WriteSave(world, world_.DataSaver().SaveDataToRemoteAfterFacebookConnection(*local, world));
  }
}

Task<std::shared_ptr<PersistentStateData>> WorldInfoLoaderAccessor::ReadSave(IPersistentWorldDataLoader& loader,
                                                                             std::string name, From from,
                                                                             CancelToken token) {
  // Stands outside the try so that a cancellation ends the caller's whole loop, whereas a failed
  // read below just gives null for this one world.
  token.throwIfCancelled();
  try {
    const std::string version = preferences_.text("latestVersion");
    if (from == From::Cloud) co_return co_await loader.LoadRemoteData(token, WithOverrides::No, version);
    co_return co_await loader.LoadLocalData(token, WithOverrides::No, version);
  } catch (const std::exception& failure) {
    logger_.E("WorldInfoLoaderAccessor: Couldn't load persistent state data for {0}: {1}", {name, failure.what()},
              std::current_exception());
  }
  co_return nullptr;
}

// Takes the write as a task and awaits it inside the try, so both directions of copying share one
// handler and a write that throws doesn't stop the worlds after it.
Task<> WorldInfoLoaderAccessor::WriteSave(std::string world, Task<bool> writing) {
  try {
    co_await std::move(writing);
  } catch (const std::exception& failure) {
    logger_.E("WorldInfoLoaderAccessor: Couldn't save persistent state data for {0}: {1}", {world, failure.what()},
              std::current_exception());
  }
}

}  // namespace ladle::world
