#include "universe/worlds/world_manager.hpp"

#include <stdexcept>

#include "data/data_loaders.hpp"
#include "data/economic_data.hpp"
#include "data/mission_data.hpp"
#include "data/persistent_state_data.hpp"
#include "data/saves/data_saver.hpp"
#include "data/visual_data.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/scene/stage.hpp"
#include "engine/world/path_walker.hpp"
#include "kernel/container.hpp"

namespace ladle::universe {

template <class T>
static std::shared_ptr<T> must(DataRequestResult<T> result, const char* what) {
  if (!result.Success) throw std::runtime_error("The world has no " + std::string(what));
  return std::move(result.Data);
}

WorldManager::WorldManager(int worldIndex, WorldSessionIdentifier identifier,
                           std::shared_ptr<const ladle::UniverseData> universeData,
                           std::shared_ptr<PersistentUniverseStateData> universeState, Container& universe,
                           IDataLoaderManager& loaders, DataSaverFactory makeSaver, Stage& stage, Prefabs& prefabs)
    : worldIndex_(worldIndex),
      identifier_(std::move(identifier)),
      universe_(universe),
      loaders_(loaders),
      makeSaver_(makeSaver),
      stage_(stage),
      prefabs_(prefabs) {
  data_.UniverseData = std::move(universeData);
  data_.UniverseStateData = std::move(universeState);
}

WorldManager::~WorldManager() = default;

Task<> WorldManager::Load(CancelToken token) {
  IWorldDataLoader& loader = loaders_.GetWorldDataLoader(WorldIdentifier());
  data_.EconomicData = must(co_await loader.GetEconomicData(token), "economy");
  data_.VisualData = must(co_await loader.GetVisualData(token), "looks");
  data_.MissionData = must(co_await loader.GetMissionData(token), "missions");
  data_.StateData = must(co_await loader.GetInitialData(token), "save to begin with");
  lastLogout_ = data_.StateData->stateTimeStamp;
  saver_ = makeSaver_(identifier_, data_.StateData, data_.UniverseStateData);
  OpenScene();
}

void WorldManager::OpenScene() {
  container_ = std::make_unique<Container>(&universe_);
  container_->bindInstance<IWorldManager>(*this);
  container_->bindValue("RegistratorGlobalIdentity", WorldIdentifier());

  Scene& scene = stage_.open(WorldIdentifier());
  scene_ = scene;
  scene.setInjector([container = container_.get()](Component& component) { container->inject(component); });
  auto wait = [](Object& root) { root.setActive(false); };
  Object& root = prefabs_.make("scenes/" + WorldIdentifier() + ".json", scene, nullptr, wait);
  for (SceneInstaller* installer : scene.getAll<SceneInstaller>()) container_->install(*installer);
  container_->start();
  root.setActive(true);
  scene.part<Ground>().grid().scan();
}

void WorldManager::Unload() {
  container_->dispose();
  stage_.close(*scene_);
}

void WorldManager::SetActive(bool value) {
  if (std::exchange(isActive_, value) != value) activeChanged_(value);
}

Subscription WorldManager::BindToWorldState(std::function<void(bool isActive)> callback) {
  callback(isActive_);
  return activeChanged_.add(std::move(callback));
}

}  // namespace ladle::universe
