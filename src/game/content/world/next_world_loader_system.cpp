#include "game/content/world/next_world_loader_system.hpp"

#include "game/content/world/world_download_steps.hpp"
#include "game/data/universe_data.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

constexpr int LAST_MISSION_COUNT_THRESHOLD_TO_LOAD_NEXT_WORLD = 3;

NextWorldLoaderSystem::NextWorldLoaderSystem(Lazy<WorldDownloadSteps> steps, const universe::IWorldManager& world,
                                             const MissionSystemAccessor& missions, SignalBus& signals)
    : steps_(steps), world_(world), missions_(missions), signals_(signals) {}

void NextWorldLoaderSystem::Initialize() {
  if (IsNearTheEnd()) return DownloadNextWorld().forget();
  listening_ = signals_.on<MissionCompleted>([this](const MissionCompleted&) {
    if (!IsNearTheEnd()) return;
    DownloadNextWorld().forget();
    listening_ = {};
  });
}

void NextWorldLoaderSystem::Dispose() {
  listening_ = {};
  disposal_.cancel();
}

bool NextWorldLoaderSystem::IsNearTheEnd() const {
  return missions_.RemainingWorldMissionCount() <= LAST_MISSION_COUNT_THRESHOLD_TO_LOAD_NEXT_WORLD;
}

Task<> NextWorldLoaderSystem::DownloadNextWorld() {
  const CancelToken token = disposal_.token();
  const WorldInfo* following = WorldAfter(*world_.Data().UniverseData, world_.WorldIdentifier());
  if (!steps_->Begin() || !following) co_return;
  const std::string next = following->identifier;
  if (!co_await steps_->SignIn(token)) co_return;
  co_await steps_->FetchData(next, token);
  if (token.isCancelled() || !co_await steps_->AskForRemoteManifest(token)) co_return;
  if (steps_->HasRemoteManifest()) co_await steps_->FetchBundles(next, WorldDownloadSteps::Goal::OnDevice, token);
}

}  // namespace ladle::world
