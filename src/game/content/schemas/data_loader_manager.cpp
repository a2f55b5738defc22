#include "game/content/schemas/data_loader_manager.hpp"

#include "game/content/schemas/judgement.hpp"
#include "game/content/schemas/schemas.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"

namespace ladle::versions {

Task<DataRequestResult<UniverseData>> UniverseDataLoader::GetUniverseData(CancelToken token, bool applyOverrides) {
  return GetData<UniverseData>("un", std::move(token), [this, applyOverrides](UniverseData& data) {
    Judge(data);
    if (tests_ && applyOverrides) tests_->ApplyOverrides(data);
  });
}
Task<DataRequestResult<PersistentUniverseStateData>> UniverseDataLoader::GetUniverseInitialData(CancelToken token) {
  return GetData<PersistentUniverseStateData>("unin", std::move(token), [](auto& data) { Judge(data); });
}

template <class T>
Task<DataRequestResult<T>> WorldDataLoader::Get(const char* identity, CancelToken token) {
  return GetData<T>(identity, std::move(token), [this](T& data) {
    Judge(data);
    if (tests_) tests_->ApplyOverrides(BlockIdentifier(), data);
  });
}
Task<DataRequestResult<EconomicData>> WorldDataLoader::GetEconomicData(CancelToken token) {
  return Get<EconomicData>("ec", std::move(token));
}
Task<DataRequestResult<VisualData>> WorldDataLoader::GetVisualData(CancelToken token) {
  return Get<VisualData>("vi", std::move(token));
}
Task<DataRequestResult<PersistentStateData>> WorldDataLoader::GetInitialData(CancelToken token) {
  return Get<PersistentStateData>("in", std::move(token));
}
Task<DataRequestResult<MissionData>> WorldDataLoader::GetMissionData(CancelToken token) {
  return Get<MissionData>("mi", std::move(token));
}

DataLoaderManager::DataLoaderManager(zeph::ManifestedVersioningManager& blocks, const Schemas& schemas,
                                     ManifestErrorReporter& errors, IABOverrideSystem* tests, zeph::IZephLogger& logger)
    : services_{blocks, errors, logger},
      schemas_(schemas),
      tests_(tests),
      universe_(makeOwned<UniverseDataLoader>(
          DataLayout::universe, services_, [this] { return schemas_.UniverseSchema(bucketUri_); }, tests)) {}

WorldDataLoader& DataLoaderManager::GetWorldDataLoader(const std::string& worldIdentifier) {
  if (worldIdentifier == DataLayout::universe) throw std::invalid_argument("The universe is no world");
  for (auto& world : worlds_)
    if (world->BlockIdentifier() == worldIdentifier) return *world;
  auto getSchema = [this] { return schemas_.WorldSchema(bucketUri_); };
  return *worlds_.emplace_back(makeOwned<WorldDataLoader>(worldIdentifier, services_, getSchema, tests_));
}

std::vector<std::string> DataLoaderManager::GetAllWorldIdentifiers() {
  std::vector<std::string> identifiers;
  for (auto& world : worlds_)  // a loader is made for whatever is asked for
    if (world->IsVersionSet()) identifiers.push_back(world->BlockIdentifier());
  return identifiers;
}

void DataLoaderManager::ClearDataVersions() {
  universe_->ClearVersion();
  for (auto& world : worlds_) world->ClearVersion();
}

}  // namespace ladle::versions
