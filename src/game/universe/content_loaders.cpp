#include "game/universe/content_loaders.hpp"

#include "engine/content/content.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"

namespace ladle::universe {

template <class T>
static DataRequestResult<T> read(Content& content, const std::string& address) {
  const JsonNode* document = content.document(address);
  if (!document) return DataRequestResult<T>::Fail();
  auto record = std::make_shared<T>();
  for (auto& problem : fromJson(*record, *document)) content.complain(problem);
  return DataRequestResult<T>::Succeed(LoadSource::LocalBuild, record);
}

class ContentLoaders::Universe final : public IUniverseDataLoader, public Lifetime {
 public:
  explicit Universe(Content& content) : content_(content) {}
  bool ManifestLoaded() const override { return true; }
  Task<ManifestFetchResult> FetchManifest(CancelToken, ManifestFailure) override {
    co_return ManifestFetchResult{true, LoadSource::LocalBuild};
  }
  void OffloadData() override {}
  Task<DataRequestResult<UniverseData>> GetUniverseData(CancelToken, bool) override {
    co_return read<UniverseData>(content_, "data/Universe/un.json");
  }
  Task<DataRequestResult<PersistentUniverseStateData>> GetUniverseInitialData(CancelToken) override {
    co_return read<PersistentUniverseStateData>(content_, "data/Universe/unin.json");
  }

 private:
  Content& content_;
};

class ContentLoaders::World final : public IWorldDataLoader, public Lifetime {
 public:
  World(Content& content, const std::string& world) : content_(content), folder_("data/" + world + "/") {}
  bool ManifestLoaded() const override { return true; }
  Task<ManifestFetchResult> FetchManifest(CancelToken, ManifestFailure) override {
    co_return ManifestFetchResult{true, LoadSource::LocalBuild};
  }
  void OffloadData() override {}
  Task<DataRequestResult<EconomicData>> GetEconomicData(CancelToken) override {
    co_return read<EconomicData>(content_, folder_ + "ec.json");
  }
  Task<DataRequestResult<VisualData>> GetVisualData(CancelToken) override {
    co_return read<VisualData>(content_, folder_ + "vi.json");
  }
  Task<DataRequestResult<PersistentStateData>> GetInitialData(CancelToken) override {
    co_return read<PersistentStateData>(content_, folder_ + "in.json");
  }
  Task<DataRequestResult<MissionData>> GetMissionData(CancelToken) override {
    co_return read<MissionData>(content_, folder_ + "mi.json");
  }

 private:
  Content& content_;
  std::string folder_;
};

ContentLoaders::ContentLoaders(Content& content) : content_(content), universe_(makeOwned<Universe>(content)) {}
ContentLoaders::~ContentLoaders() = default;

IUniverseDataLoader& ContentLoaders::GetUniverseDataLoader() {
  return *universe_;
}
IWorldDataLoader& ContentLoaders::GetWorldDataLoader(const std::string& worldIdentifier) {
  auto& world = worlds_[worldIdentifier];
  if (!world) world = makeOwned<World>(content_, worldIdentifier);
  return *world;
}
std::vector<std::string> ContentLoaders::GetAllWorldIdentifiers() {
  std::vector<std::string> worlds;
  for (auto& address : content_.list("data", "/ec.json"))
    worlds.push_back(address.substr(5, address.size() - 5 - std::string_view("/ec.json").size()));
  return worlds;
}

}  // namespace ladle::universe
