#pragma once
#include <string>
#include <vector>

#include "game/content/schemas/base_data_loader.hpp"
#include "game/data/ab_override_system.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::versions {

class Schemas;

/// A loader as the game knows it, which lays the player's tests over what it has read.
template <class Interface>
class DataLoader : public BaseDataLoader, public Interface {
 public:
  DataLoader(std::string identifier, Services services, std::function<zeph::ManifestSchema()> getSchema,
             IABOverrideSystem* tests)
      : BaseDataLoader(std::move(identifier), services, std::move(getSchema)), tests_(tests) {}

  bool ManifestLoaded() const override { return HasManifest(); }
  Task<ManifestFetchResult> FetchManifest(CancelToken token, ManifestFailure failure) override {
    return Fetch(std::move(token), failure);
  }
  DataHold Hold() override { return HoldBlock(); }
  void OffloadData() override { OffloadUnlessHeld(); }

 protected:
  IABOverrideSystem* tests_;
};

class UniverseDataLoader final : public DataLoader<IUniverseDataLoader> {
 public:
  using DataLoader::DataLoader;
  Task<DataRequestResult<UniverseData>> GetUniverseData(CancelToken token, bool applyOverrides) override;
  Task<DataRequestResult<PersistentUniverseStateData>> GetUniverseInitialData(CancelToken token) override;
};

class WorldDataLoader final : public DataLoader<IWorldDataLoader> {
 public:
  using DataLoader::DataLoader;
  Task<DataRequestResult<EconomicData>> GetEconomicData(CancelToken token) override;
  Task<DataRequestResult<VisualData>> GetVisualData(CancelToken token) override;
  Task<DataRequestResult<PersistentStateData>> GetInitialData(CancelToken token) override;
  Task<DataRequestResult<MissionData>> GetMissionData(CancelToken token) override;

 private:
  template <class T>
  Task<DataRequestResult<T>> Get(const char* identity, CancelToken token);
};

/// Has a loader for each block, made when it is first asked for and kept for the whole run. They lose their versions
/// between two sessions, and get new ones from the next start.
class DataLoaderManager final : public IDataLoaderManager {
 public:
  INJECTED(DataLoaderManager, (zeph::ManifestedVersioningManager & blocks, const Schemas& schemas,
                               ManifestErrorReporter& errors, IABOverrideSystem* tests, zeph::IZephLogger& logger));

  UniverseDataLoader& GetUniverseDataLoader() override { return *universe_; }
  /// Throws for the universe's name.
  WorldDataLoader& GetWorldDataLoader(const std::string& worldIdentifier) override;
  /// In the order in which they were first asked for.
  std::vector<std::string> GetAllWorldIdentifiers() override;

  /// For the versions that are set from now on.
  void SetBucketURI(std::string bucketURI) { bucketUri_ = std::move(bucketURI); }
  void ClearDataVersions();

 private:
  BaseDataLoader::Services services_;
  const Schemas& schemas_;
  IABOverrideSystem* tests_;
  std::string bucketUri_;
  Owned<UniverseDataLoader> universe_;
  std::vector<Owned<WorldDataLoader>> worlds_;
};

}  // namespace ladle::versions
