/*
 * Assembles the data of a world beside the running one. LoadWorldDataAsync takes the universe's
 * part from the running game, makes sure of the manifest, and then fetches the content blocks and
 * the state one after another. A block that fails is logged and the rest still load, while a
 * missing manifest ends the load. Each world has one cancel source in loads_, through which a
 * newer load or an unload stops the one under way.
 */
#include "game/world_map/world_data_accessor.hpp"

#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

WorldDataAccessor::WorldDataAccessor(IDataLoaderManager& loaders, const universe::IWorldManager& world,
                                     PersistentWorldDataLoaderFactory savedStates, zeph::IZephLogger& logger)
    : loaders_(loaders), world_(world), savedStates_(savedStates), logger_(logger) {}

bool WorldDataAccessor::HasContent(const std::string& worldIdentifier) const {
  return contains(loaders_.GetAllWorldIdentifiers(), worldIdentifier);
}

Task<universe::DataForWorld> WorldDataAccessor::LoadWorldDataAsync(std::string worldIdentifier, CancelToken token) {
  const std::string& id = worldIdentifier;
  // Cancel before replacing: once the source is overwritten, the older load could no longer be
  // reached. The new one is tied both to the caller's token and to this object's lifetime, so
  // either can end the load.
  loads_[id].cancel();
  loads_[id] = CancelSource{token, lifetime_.token()};
  token = loads_[id].token();
  // Kept as a local of the coroutine, so the hold lasts across all the awaits below and ends when
  // the load returns or throws.
  const DataHold hold = loaders_.GetWorldDataLoader(id).Hold();
  logger_.I("WorldDataAccessor Starting Load For: " + id);

  universe::DataForWorld data;
  data.UniverseData = world_.Data().UniverseData;
  data.UniverseStateData = world_.Data().UniverseStateData;
  co_await EnsureManifest(id, token);
  data.EconomicData = co_await Take("economic", id, &IWorldDataLoader::GetEconomicData, token);
  data.VisualData = co_await Take("visual", id, &IWorldDataLoader::GetVisualData, token);
  data.MissionData = co_await Take("mission", id, &IWorldDataLoader::GetMissionData, token);
  data.StateData = co_await LoadState(id, token);
  co_return data;
}

Task<> WorldDataAccessor::EnsureManifest(std::string world, CancelToken token) {
  IWorldDataLoader& loader = loaders_.GetWorldDataLoader(world);
  if (loader.ManifestLoaded()) co_return;
  logger_.I("WorldDataAccessor Fetching Manifest For: " + world);
  const ManifestFetchResult manifest = co_await loader.FetchManifest(token, ManifestFailure::Quietly);
  // Checked before the result, so that a cancelled fetch ends as a cancellation and not as a
  // failed manifest.
  token.throwIfCancelled();
  if (!manifest.Success) throw std::runtime_error("Failed to get manifest");
}

// The request is a pointer to a loader method, which lets the economic, visual, mission and
// initial data share the same cancel check and logging.
template <class T>
Task<std::shared_ptr<T>> WorldDataAccessor::Take(std::string block, std::string world, Request<T> request,
                                                 CancelToken token) {
  DataRequestResult<T> result = co_await (loaders_.GetWorldDataLoader(world).*request)(token);
  token.throwIfCancelled();
  if (!result.Success) logger_.E("WorldDataAccessor: Couldn't load " + block + " data for " + world);
  co_return std::move(result.Data);
}

// An existing save wins; without one the world's initial data is used, and an exception from
// either is logged and gives null.
Task<std::shared_ptr<PersistentStateData>> WorldDataAccessor::LoadState(std::string world, CancelToken token) {
  try {
    auto saves = savedStates_({world_.UserIdentifier(), world, IsSavedWith(*world_.Data().UniverseStateData, world)});
    auto state = co_await saves->LoadPersistentDataAsync(token, WithOverrides::No);
    token.throwIfCancelled();
    if (state) co_return state;
    co_return co_await Take("initial", world, &IWorldDataLoader::GetInitialData, token);
  } catch (const std::exception& failure) {
    logger_.E("WorldDataAccessor: Couldn't load persistent state data for {0}: {1}", {world, failure.what()},
              std::current_exception());
  }
  co_return nullptr;
}

void WorldDataAccessor::UnloadWorldData(const std::string& worldIdentifier) {
  // Uses find, not the index operator, so that unloading a world that was never loaded adds no
  // entry. The load is cancelled before the data is dropped, or it could go on asking the loader
  // for blocks.
  if (auto load = loads_.find(worldIdentifier); load != loads_.end()) load->second.cancel();
  loaders_.GetWorldDataLoader(worldIdentifier).OffloadData();
}

}  // namespace ladle::world
