#include "game/universe/universe_manager.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/errors/errors.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "kernel/waits.hpp"
#include "services/online/player_id.hpp"

namespace ladle::universe {

UniverseManager::UniverseManager(IDataLoaderManager& loaders, PersistentUniverseDataLoaderFactory savedStates,
                                 WorldManagerFactory makeWorld, const zeph::IZephIDManager& player,
                                 zeph::IErrorHandler& errors)
    : loaders_(loaders), savedStates_(savedStates), makeWorld_(makeWorld), player_(player), errors_(errors) {}

UniverseManager::~UniverseManager() = default;

void UniverseManager::Initialize() {
  Begin().forget();
}

Task<> UniverseManager::Begin() {
  try {
    co_await OpenLatestWorld();
  } catch (const OperationCancelled&) {
    throw;
  } catch (...) {
    errors_.FromException(std::current_exception(),
                          {.crashMessage = "Opening the latest world failed", .errorCode = 129, .forceQuit = true});
  }
}

Task<> UniverseManager::OpenLatestWorld() {
  data_ = (co_await loaders_.GetUniverseDataLoader().GetUniverseData({}, true)).Data;
  auto saved = savedStates_({player_.ZephID()});
  state_ = co_await saved->LoadPersistentDataAsync({}, WithOverrides::Yes);
  if (!data_ || !state_) throw std::runtime_error("The universe has no data");
  bool isNew = state_->latestWorld.empty();
  WorldManager* world = co_await LoadWorld(isNew ? data_->allWorldIdentifiers.front().identifier : state_->latestWorld);
  world->SetActive(true);
}

Task<WorldManager*> UniverseManager::LoadWorld(std::string worldIdentifier) {
  int index = 0;  // the first that is free, since a world may have gone from between others
  while (std::ranges::any_of(worlds_, [&](auto& one) { return one->WorldIndex() == index; })) ++index;
  auto& world =
      worlds_.emplace_back(makeWorld_(index, WorldSessionIdentifier{worldIdentifier, player_.ZephID()}, data_, state_));
  WorldManager* loading = world.get();
  co_await loading->Load();
  co_return loading;
}

Task<> UniverseManager::UnloadWorld(WorldManager& world) {
  world.Unload();
  co_await nextFrame();
  std::erase_if(worlds_, [&](auto& one) { return one.get() == &world; });
}

WorldManager* UniverseManager::ActiveWorld() const {
  for (auto& world : worlds_)
    if (world->IsActive()) return world.get();
  return nullptr;
}

}  // namespace ladle::universe
