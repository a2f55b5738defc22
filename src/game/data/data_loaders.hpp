#pragma once
#include <memory>
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::inline data {

enum class LoadSource { Local, LocalBuild, Remote, External, Unknown };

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

/// Content that all worlds share.
class IUniverseDataLoader {
 public:
  virtual ~IUniverseDataLoader() = default;
  /// The block "un", with the player's test overrides if so wanted.
  virtual Task<DataRequestResult<UniverseData>> GetUniverseData(CancelToken token, bool applyOverrides) = 0;
  /// The block "unin": the save that a new player begins with.
  virtual Task<DataRequestResult<PersistentUniverseStateData>> GetUniverseInitialData(CancelToken token) = 0;
};

/// The content of one world, for play: the blocks "ec", "vi", "in" and "mi".
class IWorldDataLoader {
 public:
  virtual ~IWorldDataLoader() = default;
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
