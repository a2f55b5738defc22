#pragma once
#include <map>
#include <string>

#include "foundation/forward.hpp"
#include "game/data/data_loaders.hpp"
#include "game/data/saves/persistent_data_loader.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {

/// Reads another world's content and the player's save of it, without its bundles and its scene. It only looks: the
/// save is taken as it was written, and whatever is to be settled with the cloud waits until that world is entered.
class WorldDataAccessor final : public Lifetime, public IDisposable {
 public:
  INJECTED(WorldDataAccessor, (IDataLoaderManager & loaders, const universe::IWorldManager& world,
                               PersistentWorldDataLoaderFactory savedStates, zeph::IZephLogger& logger));

  /// A save may name a world that only a later version has.
  bool HasContent(const std::string& worldIdentifier) const;
  /// A copy of its own, but for what is the universe's. A block or save that cannot be had is logged and absent; throws
  /// when the world's manifest cannot. Cancels a load of the same world that is still under way.
  Task<universe::DataForWorld> LoadWorldDataAsync(std::string worldIdentifier, CancelToken token);
  /// What was handed out stays.
  void UnloadWorldData(const std::string& worldIdentifier);
  void Dispose() override { lifetime_.cancel(); }

 private:
  template <class T>
  using Request = Task<DataRequestResult<T>> (IWorldDataLoader::*)(CancelToken);
  template <class T>
  Task<std::shared_ptr<T>> Take(std::string block, std::string world, Request<T> request, CancelToken token);
  Task<> EnsureManifest(std::string world, CancelToken token);
  Task<std::shared_ptr<PersistentStateData>> LoadState(std::string world, CancelToken token);

  IDataLoaderManager& loaders_;
  const universe::IWorldManager& world_;
  PersistentWorldDataLoaderFactory savedStates_;
  zeph::IZephLogger& logger_;
  CancelSource lifetime_;
  std::map<std::string, CancelSource> loads_;  // the latest of each world
};

}  // namespace ladle::world::inline accessors
