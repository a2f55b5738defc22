#pragma once
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "foundation/collections/id_handler.hpp"
#include "game/data/saves/world_bound_data_saver.hpp"
#include "game/universe/world_manager.hpp"
#include "game/world_core/interfaces/universe_manager.hpp"

namespace ladle::universe {

using WorldManagerFactory =
    Factory<WorldManager, int, WorldSessionIdentifier, std::shared_ptr<PersistentUniverseStateData>>;

/// Has the worlds that are alive, and the universe's save that they share. UniverseStart hands it that.
class UniverseManager final : public IUniverseManager, public IUserDataHolder, public IDisposable, public Lifetime {
 public:
  static constexpr const char* MostRecentLoadedWorld = "MostRecentLoadedWorld";  // a preference

  INJECTED(UniverseManager, (WorldManagerFactory makeWorld, Lazy<WorldChangeClouds> clouds, IDataLoaderManager& loaders,
                             const zeph::IZephIDManager& player, Preferences& preferences, StringTables& texts,
                             SignalBus& signals, zeph::IAnalyticsManager& analytics, zeph::IErrorHandler& errors,
                             zeph::ZephCrashReporting& crashKeys, zeph::IZephLogger& logger));
  ~UniverseManager() override;

  void TakeUserData(std::shared_ptr<PersistentUniverseStateData> state);
  void OffloadUserData() override;
  void Dispose() override { lifetime_.cancel(); }

  /// A world may be listed before this version of the content has it.
  bool HasContent(const std::string& world) const;
  bool IsLoadingAWorld() const;
  /// As LoadWorld(), but it only answers why a world can't be opened: for a start, which then goes to another of the
  /// player's restaurants.
  struct LoadResult {
    bool isPlayable = false;
    std::optional<WorldUnavailable> failure{};
  };
  Task<LoadResult> TryToLoadWorld(WorldSessionIdentifier world, bool isInitialLoad);
  /// Absent when there is none.
  WorldManager* ActiveWorld() const;
  WorldManager* Find(const WorldSessionIdentifier& world) const;

  using IUniverseManager::LoadWorld, IUniverseManager::ReloadWorld, IUniverseManager::SetActiveWorld,
      IUniverseManager::SwitchWorld, IUniverseManager::UnloadWorld;
  Task<> SwitchWorld(WorldSessionIdentifier newWorld) override;
  Task<bool> LoadWorld(WorldSessionIdentifier world, bool isInitialLoad) override;
  Task<> ReloadWorld(WorldSessionIdentifier world) override;
  Task<> UnloadWorld(WorldSessionIdentifier world) override;
  void SetActiveWorld(const WorldSessionIdentifier& world) override;
  WorldSessionIdentifier SessionOf(std::string world) const override;

  bool ActiveWorldExists() const override { return ActiveWorld(); }
  WorldSessionIdentifier GetActiveWorld() const override;
  int GetLoadedWorldCount() const override { return int(worlds_.size()); }
  int GetWorldCount(const std::string& world) const override;
  void SaveTimeStamp() override;
  void SetLockSaveTimeStamp(bool locked) override;

 private:
  struct Alive {
    Owned<WorldManager> world;
    bool isLeaving = false;
  };
  /// Loaded and not on its way out.
  WorldManager* FindPlayable(const WorldSessionIdentifier& world) const;
  Task<> Drop(WorldManager& world, std::optional<Task<bool>> lastSave = {});
  /// To those who know only one world at a time.
  void Name(const std::string& world);

  WorldManagerFactory makeWorld_;
  Lazy<WorldChangeClouds> clouds_;
  IDataLoaderManager& loaders_;
  const zeph::IZephIDManager& player_;
  Preferences& preferences_;
  StringTables& texts_;
  SignalBus& signals_;
  zeph::IAnalyticsManager& analytics_;
  zeph::IErrorHandler& errors_;
  zeph::ZephCrashReporting& crashKeys_;
  zeph::IZephLogger& logger_;

  std::shared_ptr<PersistentUniverseStateData> state_;
  std::string stateOwner_;
  std::vector<Alive> worlds_;
  std::map<std::string, Owned<IWorldBoundDataSaver>>
      partingSavers_;  // by world: the cloud may still lack its last save
  std::map<std::string, int> openedCounts_;
  zeph::IdHandler indices_;
  CancelSource lifetime_;
  bool isSwitching_ = false;
  Subscription initialVersion_;
};

}  // namespace ladle::universe
