#pragma once
#include "foundation/forward.hpp"
#include "game/data/saves/world_bound_data_saver.hpp"
#include "game/universe/world_manager.hpp"
#include "services/forward.hpp"

namespace ladle::universe {

using WorldManagerFactory = Factory<WorldManager, int, WorldSessionIdentifier, std::shared_ptr<const UniverseData>,
                                    std::shared_ptr<PersistentUniverseStateData>>;

/// Has the player's worlds. When the game starts it opens the one that he was in last.
class UniverseManager final : public IInitializable, public IUserDataHolder, public Lifetime {
 public:
  INJECTED(UniverseManager,
           (IDataLoaderManager & loaders, PersistentUniverseDataLoaderFactory savedStates,
            WorldManagerFactory makeWorld, const zeph::IZephIDManager& player, zeph::IErrorHandler& errors));
  ~UniverseManager();

  void Initialize() override;
  void OffloadUserData() override { state_ = nullptr; }
  /// Beside those that are open. Throws when it cannot be opened.
  Task<WorldManager*> LoadWorld(std::string worldIdentifier);
  /// It is gone when this ends.
  Task<> UnloadWorld(WorldManager& world);
  /// Absent when there is none.
  WorldManager* ActiveWorld() const;

 private:
  Task<> Begin();
  Task<> OpenLatestWorld();

  IDataLoaderManager& loaders_;
  PersistentUniverseDataLoaderFactory savedStates_;
  WorldManagerFactory makeWorld_;
  const zeph::IZephIDManager& player_;
  zeph::IErrorHandler& errors_;
  std::shared_ptr<const UniverseData> data_;
  std::shared_ptr<PersistentUniverseStateData> state_;
  std::vector<Owned<WorldManager>> worlds_;
};

}  // namespace ladle::universe
