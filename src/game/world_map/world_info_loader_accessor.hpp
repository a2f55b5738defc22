#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {

class WorldDataAccessor;
class WorldUnlockAccessor;

/// Knows content and save of all worlds that the player has unlocked: this one's as they are now, the others' as they
/// were when this one began. It reads them in the background, one at a time. What fails is logged, never thrown.
class WorldInfoLoaderAccessor final : public Lifetime, public IInitializable, public IDisposable {
 public:
  using WorldDatas = std::map<std::string, universe::DataForWorld>;

  INJECTED(WorldInfoLoaderAccessor,
           (const WorldUnlockAccessor& worlds, Lazy<WorldDataAccessor> others, universe::IWorldManager& world,
            PersistentWorldDataLoaderFactory worldSaves, PersistentUniverseDataLoaderFactory universeSaves,
            const Preferences& preferences, zeph::IZephLogger& logger));
  void Initialize() override { LoadUnlockedWorldDataAsync().forget(); }
  void Dispose() override;

  /// Once nothing is being read any more. None when the world has ended before.
  Task<const WorldDatas*> GetAllWorldDatasDict();
  /// Reads it if need be. None for a locked world, and for one that cannot be had.
  Task<const universe::DataForWorld*> GetWorldDatas(std::string worldID);
  /// Only what is there already.
  const universe::DataForWorld* Find(const std::string& worldID) const;
  const universe::DataForWorld& GetCurrentWorldData() const { return world_.Data(); }

  // For a player who has linked an account. A world that fails is passed over, and so is one whose copy at the other
  // end got further.
  /// The account's saves come from the cloud to this device.
  Task<> LoadAndSaveDataAfterFacebookConnection(std::string userIdentifier, CancelToken token);
  /// The same where the account's game runs already.
  Task<> LoadOtherWorldsFromRemote(CancelToken token);
  /// The other worlds' saves go from this device to the cloud. This one's must go there together with the universe's.
  Task<> SaveAllWorldsToRemote(std::string userIdentifier, CancelToken token);

 private:
  enum class From { Cloud, Device };
  Task<> LoadUnlockedWorldDataAsync();
  Task<> LoadSingleWorldDataAsync(std::string worldIdentifier);
  Task<bool> Idle();
  /// Whatever is still only in the cloud.
  Task<> BringMissingWorlds(std::string user, std::shared_ptr<const PersistentUniverseStateData> universe,
                            CancelToken token);
  Task<std::shared_ptr<PersistentStateData>> ReadSave(IPersistentWorldDataLoader& loader, std::string name, From from,
                                                      CancelToken token);
  Task<> WriteSave(std::string world, Task<bool> writing);

  const WorldUnlockAccessor& worlds_;
  Lazy<WorldDataAccessor> others_;
  universe::IWorldManager& world_;
  PersistentWorldDataLoaderFactory worldSaves_;
  PersistentUniverseDataLoaderFactory universeSaves_;
  const Preferences& preferences_;
  zeph::IZephLogger& logger_;

  WorldDatas cache_;
  CancelSource lifetime_;
  bool loaded_ = false;
};

}  // namespace ladle::world::inline accessors
