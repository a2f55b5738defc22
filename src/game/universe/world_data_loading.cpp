#include "game/universe/world_data_loading.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/universe/load_failure.hpp"
#include "kernel/text.hpp"

namespace ladle::universe {

Task<WorldDataLoading::Loaded> WorldDataLoading::LoadWorldData(
    WorldSessionIdentifier world, std::shared_ptr<PersistentUniverseStateData> universeState, CancelToken token) {
  const std::string& id = world.worldIdentifier;
  IWorldDataLoader& loader = loaders_.GetWorldDataLoader(id);
  const DataHold hold = loader.Hold();
  if (!loader.ManifestLoaded()) co_await FetchManifest(id, token);

  logger_.I("World Manager ({0}):  LoadAsync started", {id});
  DataForWorld data;
  data.UniverseData = co_await Take("universe", loaders_.GetUniverseDataLoader().GetUniverseData(token, true));
  data.EconomicData = co_await Take("economic", loader.GetEconomicData(token));
  data.VisualData = co_await Take("visual", loader.GetVisualData(token));
  data.MissionData = co_await Take("mission", loader.GetMissionData(token));
  data.InitialStateData = co_await Take("initial", loader.GetInitialData(token));
  token.throwIfCancelled();

  crashKeys_.SetOpeningState("WorldManager: Requested PersistentData");
  data.UniverseStateData = std::move(universeState);
  if (!data.UniverseStateData) throw UniverseException(*this, "Couldn't find the universe's state");
  auto saved = savedStates_({world.userIdentifier, id, IsSavedWith(*data.UniverseStateData, id)});
  data.StateData = co_await saved->LoadPersistentDataAsync(token, WithOverrides::Yes);
  if (!data.StateData) throw UniverseException(*this, "Couldn't find the player's state");
  crashKeys_.SetLevelKey(toText(data.StateData->level));
  DropUnreadable(data.StateData->persistentUnlockTimeData);
  DropUnreadable(data.UniverseStateData->persistentUnlockTimeData);
  co_return Loaded{std::move(data), saved->PortRequired()};
}

void WorldDataLoading::Offload(const std::string& world) {
  logger_.I("World Manager: Offloading World Data: " + world);
  loaders_.GetWorldDataLoader(world).OffloadData();
}

Task<> WorldDataLoading::FetchManifest(std::string world, CancelToken token) {
  ManifestFetchResult result;
  for (int tryCounter = 0; tryCounter < manifestMaxTryCount; ++tryCounter) {
    result = co_await loaders_.GetWorldDataLoader(world).FetchManifest(token, ManifestFailure::Quietly);
    token.throwIfCancelled();
    if (result.Success) co_return;
  }
  throw std::runtime_error("Failed to get " + world + " data manifest from source " +
                           std::string(enumName(result.Source)) + " ");
}

template <class T>
Task<std::shared_ptr<T>> WorldDataLoading::Take(std::string block, Task<DataRequestResult<T>> request) {
  crashKeys_.SetOpeningState("WorldManager: Requested " + block + " data");
  DataRequestResult<T> result = co_await std::move(request);
  if (!result.Success) throw UniverseException(*this, "Couldn't find " + block + " data");
  logger_.I("{0} data: <b>{1}</b>", {block, std::string(enumName(result.Source))});
  co_return std::move(result.Data);
}

/// Such a timer would never end, and keep its item from being bought.
void WorldDataLoading::DropUnreadable(std::vector<UnlockTimeData>& timers) {
  std::erase_if(timers, [this](const UnlockTimeData& timer) {
    try {
      timer.startTime.DateTime();
      timer.completionTime.DateTime();
      return false;
    } catch (const std::invalid_argument& failure) {
      logger_.W("The timer {0} is left out: {1}", {timer.identifier, failure.what()});
      return true;
    }
  });
}

}  // namespace ladle::universe
