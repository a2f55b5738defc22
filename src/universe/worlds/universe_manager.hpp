#pragma once
#include "universe/worlds/world_manager.hpp"

namespace ladle {
class Device;
}

namespace ladle::universe {

using WorldManagerFactory = Factory<WorldManager, int, WorldSessionIdentifier, std::shared_ptr<const UniverseData>,
                                    std::shared_ptr<PersistentUniverseStateData>>;

/// Has the player's worlds. When the game starts it opens the one that he was in last.
class UniverseManager final : public IInitializable, public Lifetime {
 public:
  INJECTED(UniverseManager, (IDataLoaderManager & loaders, WorldManagerFactory makeWorld, const Device& device));
  ~UniverseManager();

  void Initialize() override;
  /// Beside those that are open.
  Task<WorldManager*> LoadWorld(std::string worldIdentifier);
  /// Absent when there is none.
  WorldManager* ActiveWorld() const;

 private:
  Task<> Begin();

  IDataLoaderManager& loaders_;
  WorldManagerFactory makeWorld_;
  const Device& device_;
  std::shared_ptr<const UniverseData> data_;
  std::shared_ptr<PersistentUniverseStateData> state_;
  std::vector<Owned<WorldManager>> worlds_;
};

}  // namespace ladle::universe
