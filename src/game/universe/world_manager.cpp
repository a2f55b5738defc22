#include "game/universe/world_manager.hpp"

#include <stdexcept>

#include "engine/device/text_key.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/scene_installer.hpp"
#include "engine/scene/stage.hpp"
#include "engine/world/path_walker.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/save_porting.hpp"
#include "kernel/container.hpp"
#include "kernel/waits.hpp"

namespace ladle::universe {

template <class T>
static std::shared_ptr<T> must(DataRequestResult<T> result, const char* what) {
  if (!result.Success) throw std::runtime_error("The world has no " + std::string(what));
  return std::move(result.Data);
}

WorldManager::WorldManager(int worldIndex, WorldSessionIdentifier identifier,
                           std::shared_ptr<const ladle::UniverseData> universeData,
                           std::shared_ptr<PersistentUniverseStateData> universeState, Container& universe,
                           IDataLoaderManager& loaders, PersistentWorldDataLoaderFactory savedStates,
                           DataSaverFactory makeSaver, Stage& stage, Prefabs& prefabs)
    : worldIndex_(worldIndex),
      identifier_(std::move(identifier)),
      universe_(universe),
      loaders_(loaders),
      savedStates_(savedStates),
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
  auto saved = savedStates_({UserIdentifier(), WorldIdentifier()});
  data_.StateData = co_await saved->LoadPersistentDataAsync(token, WithOverrides::Yes);
  if (!data_.StateData) throw std::runtime_error("The world has no state to begin in");
  lastLogout_ = data_.StateData->stateTimeStamp;
  saver_ = makeSaver_(identifier_, data_.StateData, data_.UniverseStateData);
  data_.InitialStateData = (co_await loader.GetInitialData(token)).Data;
  try {
    isPorted_ = saved->PortRequired();
    OpenScene();
    co_await nextFrame(token);
    co_await container_->get<InitialLoaderRegistry>().Run(
        token, [](const std::string&, std::exception_ptr failure) { std::rethrow_exception(failure); });
    isComplete_ = true;
  } catch (...) {
    Unload();
    throw;
  }
  data_.InitialStateData = nullptr;
}

void WorldManager::OpenScene() {
  container_ = std::make_unique<Container>(&universe_);
  container_->bindInstance<IWorldManager>(*this);
  container_->bind<InitialLoaderRegistry>();
  container_->bindValue("RegistratorGlobalIdentity", WorldIdentifier());
  container_->bindValue({}, WorldTable::of(WorldIdentifier()));

  Scene& scene = stage_.open(WorldIdentifier());
  scene_ = scene;
  scene.setInjector([container = container_.get()](Component& component) { container->inject(component); });
  auto wait = [](Object& root) { root.setActive(false); };
  Object& root = prefabs_.make("worlds/" + WorldIdentifier() + "/scene.json", scene, nullptr, wait);
  for (SceneInstaller* installer : scene.getAll<SceneInstaller>()) container_->install(*installer);
  MendSave(*container_);
  container_->start();
  root.setActive(true);
  scene.part<Ground>().grid().scan();
}

void WorldManager::Unload() {
  container_->dispose();
  if (scene_) stage_.close(*scene_);
}

void WorldManager::SetActive(bool value) {
  if (std::exchange(isActive_, value) != value) activeChanged_(value);
}

Subscription WorldManager::BindToWorldState(std::function<void(bool isActive)> callback) {
  callback(isActive_);
  return activeChanged_.add(std::move(callback));
}

}  // namespace ladle::universe
