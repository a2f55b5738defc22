#pragma once
#include "engine/forward.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/factory.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::universe {

using DataSaverFactory = Factory<IWorldBoundDataSaver, WorldSessionIdentifier, std::shared_ptr<PersistentStateData>,
                                 std::shared_ptr<PersistentUniverseStateData>>;

/// Opens a world: its data, and its scene with a container of its own below that of the universe. What the scene's
/// installers bind is there before any of its objects begins.
class WorldManager final : public IWorldManager, public Lifetime {
 public:
  INJECTED(WorldManager,
           (int worldIndex, WorldSessionIdentifier identifier, std::shared_ptr<const ladle::UniverseData> universeData,
            std::shared_ptr<PersistentUniverseStateData> universeState, Container& universe,
            IDataLoaderManager& loaders, PersistentWorldDataLoaderFactory savedStates, DataSaverFactory makeSaver,
            Stage& stage, Prefabs& prefabs));
  ~WorldManager();

  /// Throws when the world cannot be opened.
  Task<> Load(CancelToken token = {});
  /// The scene goes at the frame's end; what it was given must be kept until then.
  void Unload();

  Container& World() { return *container_; }
  Scene& WorldScene() { return *scene_; }

  const WorldSessionIdentifier& Identifier() const override { return identifier_; }
  int WorldIndex() const override { return worldIndex_; }
  glm::vec3 GetGlobalWorldCenter() const override { return glm::vec3(0); }
  bool LoadingComplete() const override { return isComplete_; }
  bool PortRequired() const override { return isPorted_; }
  const DataForWorld& Data() const override { return data_; }
  IWorldBoundDataSaver& DataSaver() override { return *saver_; }
  bool IsActive() const override { return isActive_; }
  void SetActive(bool value) override;
  Subscription BindToWorldState(std::function<void(bool isActive)> callback) override;
  TimeStamp PreviousLoadLastLogOutTimeStamp() const override { return lastLogout_; }

 private:
  void OpenScene();

  int worldIndex_;
  WorldSessionIdentifier identifier_;
  Container& universe_;
  IDataLoaderManager& loaders_;
  PersistentWorldDataLoaderFactory savedStates_;
  DataSaverFactory makeSaver_;
  Stage& stage_;
  Prefabs& prefabs_;

  DataForWorld data_;
  TimeStamp lastLogout_;
  bool isActive_ = false, isComplete_ = false, isPorted_ = false;
  Event<bool> activeChanged_;
  Owned<IWorldBoundDataSaver> saver_;
  std::unique_ptr<Container> container_;
  Ref<Scene> scene_;
};

}  // namespace ladle::universe
