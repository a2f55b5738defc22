#pragma once
#include <memory>
#include <string>

#include "foundation/errors/crash_reporting.hpp"
#include "foundation/forward.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::universe {

/// The second step of a world's load: its blocks of content and the player's save. It writes nothing.
class WorldDataLoading final : public Lifetime {
 public:
  static constexpr int manifestMaxTryCount = 10;
  struct Loaded {
    DataForWorld data;
    bool isPorted = false;
  };

  INJECTED(WorldDataLoading, (IDataLoaderManager & loaders, PersistentWorldDataLoaderFactory savedStates,
                              zeph::ZephCrashReporting& crashKeys, zeph::IZephLogger& logger))
      : loaders_(loaders), savedStates_(savedStates), crashKeys_(crashKeys), logger_(logger) {}

  /// Throws when any of it cannot be had.
  Task<Loaded> LoadWorldData(WorldSessionIdentifier world, std::shared_ptr<PersistentUniverseStateData> universeState,
                             CancelToken token);
  /// What was handed out stays.
  void Offload(const std::string& world);

 private:
  Task<> FetchManifest(std::string world, CancelToken token);
  template <class T>
  Task<std::shared_ptr<T>> Take(std::string block, Task<DataRequestResult<T>> request);
  void DropUnreadable(std::vector<UnlockTimeData>& timers);

  IDataLoaderManager& loaders_;
  PersistentWorldDataLoaderFactory savedStates_;
  zeph::ZephCrashReporting& crashKeys_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::universe
