#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/manifests/load_source.hpp"
#include "game/data/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::inline data {

using zeph::LoadSource;

/// The answer to whoever asked for a block of content.
template <class T>
struct DataRequestResult {
  bool Success = false;
  LoadSource Source = LoadSource::Unknown;
  std::shared_ptr<T> Data;  // everybody's own; absent without success

  static DataRequestResult Succeed(LoadSource source, std::shared_ptr<T> data) {
    return {true, source, std::move(data)};
  }
  static DataRequestResult Fail() { return {}; }
};

struct ManifestFetchResult {
  bool Success = false;
  LoadSource Source = LoadSource::Unknown;
};

/// A manifest that cannot be had is reported with the code 147. Quietly: whoever asks has another way, so the player
/// sees no dialog.
enum class ManifestFailure { Fatal, Quietly };

/// Keeps what a loader has read, for as long as it lives.
using DataHold = std::shared_ptr<const void>;

/// The data of one world or of the universe, in the release that the start has settled on. Its manifest comes first:
/// asking for data without one throws.
///
/// All worlds share the loaders, and one that ends offloads what it has read. So whoever reads takes a hold first:
///
///   const DataHold hold = loader.Hold();
///   if (!loader.ManifestLoaded()) co_await loader.FetchManifest(token);
///   auto economy = co_await loader.GetEconomicData(token);
class IDataLoader {
 public:
  virtual ~IDataLoader() = default;
  virtual bool ManifestLoaded() const = 0;
  /// Throws where the release has no such world.
  virtual Task<ManifestFetchResult> FetchManifest(CancelToken token,
                                                  ManifestFailure failure = ManifestFailure::Fatal) = 0;
  virtual DataHold Hold() = 0;
  /// Forgets the manifest and all texts, and ends what is being fetched; if somebody holds them, when he lets go.
  /// Records that were handed out stay.
  virtual void OffloadData() = 0;
};

/// Content that all worlds share.
class IUniverseDataLoader : public IDataLoader {
 public:
  /// The block "un", with the player's test overrides if so wanted.
  virtual Task<DataRequestResult<UniverseData>> GetUniverseData(CancelToken token, bool applyOverrides) = 0;
  /// The block "unin": the save that a new player begins with.
  virtual Task<DataRequestResult<PersistentUniverseStateData>> GetUniverseInitialData(CancelToken token) = 0;
};

/// The content of one world, for play: the blocks "ec", "vi", "in" and "mi".
class IWorldDataLoader : public IDataLoader {
 public:
  virtual Task<DataRequestResult<EconomicData>> GetEconomicData(CancelToken token) = 0;
  virtual Task<DataRequestResult<VisualData>> GetVisualData(CancelToken token) = 0;
  /// The save that a new player begins with.
  virtual Task<DataRequestResult<PersistentStateData>> GetInitialData(CancelToken token) = 0;
  virtual Task<DataRequestResult<MissionData>> GetMissionData(CancelToken token) = 0;
};

class IDataLoaderManager {
 public:
  virtual ~IDataLoaderManager() = default;
  // The loaders live as long as the manager.
  virtual IUniverseDataLoader& GetUniverseDataLoader() = 0;
  virtual IWorldDataLoader& GetWorldDataLoader(const std::string& worldIdentifier) = 0;
  virtual std::vector<std::string> GetAllWorldIdentifiers() = 0;
};

}  // namespace ladle::inline data
