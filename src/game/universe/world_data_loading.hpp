#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/forward.hpp"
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

  /// What becomes of a block that does not come: tried again when there is a network, or left at once.
  enum class InGaps { TryAgain, GiveUp };

  INJECTED(WorldDataLoading, (IDataLoaderManager & loaders, PersistentWorldDataLoaderFactory savedStates,
                              const Device& device, zeph::ZephCrashReporting& crashKeys, zeph::IZephLogger& logger))
      : loaders_(loaders), savedStates_(savedStates), device_(device), crashKeys_(crashKeys), logger_(logger) {}

  /// Throws when any of it cannot be had, or doesn't fit together.
  Task<Loaded> LoadWorldData(WorldSessionIdentifier world, std::shared_ptr<PersistentUniverseStateData> universeState,
                             InGaps inGaps, CancelToken token);
  /// What was handed out stays.
  void Offload(const std::string& world);

 private:
  /// Again and again until it succeeds, so many times at most.
  template <class Result>
  Task<Result> Ask(std::function<Task<Result>()> request, int tries, InGaps inGaps, CancelToken token);
  Task<> FetchManifest(std::string world, InGaps inGaps, CancelToken token);
  template <class T>
  Task<std::shared_ptr<T>> Take(std::string world, std::string block,
                                std::function<Task<DataRequestResult<T>>()> request, InGaps inGaps, CancelToken token);
  void DropUnreadable(std::vector<UnlockTimeData>& timers);

  IDataLoaderManager& loaders_;
  PersistentWorldDataLoaderFactory savedStates_;
  const Device& device_;
  zeph::ZephCrashReporting& crashKeys_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::universe
