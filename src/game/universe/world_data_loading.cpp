#include "game/universe/world_data_loading.hpp"

#include "engine/device/device.hpp"
#include "foundation/logging/logger.hpp"
#include "game/content/schemas/judgement.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/universe/load_failure.hpp"
#include "game/universe/network_gap.hpp"
#include "kernel/text.hpp"

namespace ladle::universe {

/// The code is that of whatever else is wrong with a world.
static WorldUnavailable missing(const std::string& world, std::exception_ptr cause) {
  return {LoadFailure::Unexpected, "World Load Failed: " + world, world, std::move(cause)};
}

Task<WorldDataLoading::Loaded> WorldDataLoading::LoadWorldData(
    WorldSessionIdentifier world, std::shared_ptr<PersistentUniverseStateData> universeState, InGaps inGaps,
    CancelToken token) {
  const std::string& id = world.worldIdentifier;
  IWorldDataLoader& loader = loaders_.GetWorldDataLoader(id);
  const DataHold hold = loader.Hold();
  if (!loader.ManifestLoaded()) co_await FetchManifest(id, inGaps, token);

  logger_.I("World Manager ({0}):  LoadAsync started", {id});
  DataForWorld data;
  auto& universe = loaders_.GetUniverseDataLoader();
  data.UniverseData =
      co_await Take<UniverseData>(id, "universe", [&] { return universe.GetUniverseData(token, true); }, inGaps, token);
  data.EconomicData =
      co_await Take<EconomicData>(id, "economic", [&] { return loader.GetEconomicData(token); }, inGaps, token);
  data.VisualData = co_await Take<VisualData>(id, "visual", [&] { return loader.GetVisualData(token); }, inGaps, token);
  data.MissionData =
      co_await Take<MissionData>(id, "mission", [&] { return loader.GetMissionData(token); }, inGaps, token);
  data.InitialStateData =
      co_await Take<PersistentStateData>(id, "initial", [&] { return loader.GetInitialData(token); }, inGaps, token);
  token.throwIfCancelled();
  if (!versions::FitTogether(*data.EconomicData, *data.VisualData, *data.InitialStateData))
    throw missing(id, std::make_exception_ptr(UniverseException(*this, "Its data don't fit together")));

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

template <class Result>
Task<Result> WorldDataLoading::Ask(std::function<Task<Result>()> request, int tries, InGaps inGaps, CancelToken token) {
  for (;;) {
    Result result = co_await request();
    token.throwIfCancelled();
    if (result.Success || --tries == 0) co_return result;
    if (inGaps == InGaps::TryAgain && !co_await NetworkReturns(*this, device_, token)) co_return result;
  }
}

Task<> WorldDataLoading::FetchManifest(std::string world, InGaps inGaps, CancelToken token) {
  auto request = [&] { return loaders_.GetWorldDataLoader(world).FetchManifest(token, ManifestFailure::Quietly); };
  const auto result = co_await Ask<ManifestFetchResult>(request, manifestMaxTryCount, inGaps, token);
  if (!result.Success)
    throw missing(world,
                  std::make_exception_ptr(std::runtime_error("Failed to get " + world + " data manifest from source " +
                                                             std::string(enumName(result.Source)) + " ")));
}

template <class T>
Task<std::shared_ptr<T>> WorldDataLoading::Take(std::string world, std::string block,
                                                std::function<Task<DataRequestResult<T>>()> request, InGaps inGaps,
                                                CancelToken token) {
  crashKeys_.SetOpeningState("WorldManager: Requested " + block + " data");
  const int tries = inGaps == InGaps::TryAgain ? 3 : 1;
  DataRequestResult<T> result = co_await Ask<DataRequestResult<T>>(std::move(request), tries, inGaps, token);
  if (!result.Success)
    throw missing(world, std::make_exception_ptr(UniverseException(*this, "Couldn't find " + block + " data")));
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
