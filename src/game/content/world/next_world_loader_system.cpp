/*
 * Waits until few missions are left, then downloads the following world, starting again each time
 * Wi-Fi is lost on the way. Initialize either starts at once or listens for completed missions
 * until the threshold is met. Disposal cancels the token from which that of each attempt is
 * derived, so it ends the waiting and the fetching alike.
 */
#include "game/content/world/next_world_loader_system.hpp"

#include "engine/device/device.hpp"
#include "game/content/world/world_download_steps.hpp"
#include "game/data/universe_data.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

constexpr int LAST_MISSION_COUNT_THRESHOLD_TO_LOAD_NEXT_WORLD = 3;

NextWorldLoaderSystem::NextWorldLoaderSystem(Lazy<WorldDownloadSteps> steps, const universe::IWorldManager& world,
                                             const MissionSystemAccessor& missions, const Device& device,
                                             SignalBus& signals)
    : steps_(steps), world_(world), missions_(missions), device_(device), signals_(signals) {}

void NextWorldLoaderSystem::Initialize() {
  // A session can begin with three missions or fewer left, and then it need not wait for another
  // to be completed. With four left, the next completed one starts the download.
  if (IsNearTheEnd()) return DownloadNextWorld().forget();
  listening_ = signals_.on<MissionCompleted>([this](const MissionCompleted&) {
    if (!IsNearTheEnd()) return;
    DownloadNextWorld().forget();
    // Ends the listening, so that the missions completed after this one do not start a second
    // download.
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

bool NextWorldLoaderSystem::IsOnWifi() const {
  return device_.reachability() == Reachability::Wifi;
}

Task<> NextWorldLoaderSystem::DownloadNextWorld() {
  const CancelToken token = disposal_.token();
  const WorldInfo* following = WorldAfter(*world_.Data().UniverseData, world_.WorldIdentifier());
  if (!following) co_return;
  // A copy, as the loop can wait for long and should not depend on the universe's record staying
  // where it is.
  const std::string next = following->identifier;
  for (bool isOver = false; !isOver;) {
    co_await when([this] { return IsOnWifi(); }, token);
    // Each attempt has its own source, so that losing Wi-Fi cancels the attempt but not the loop.
    CancelSource wifi{token};
    Task<> fetching = Fetch(next, wifi.token());
    co_await when([&] { return fetching.isDone() || !IsOnWifi(); }, token);
    // Done means ended, not succeeded: an attempt that fails while Wi-Fi holds is not repeated.
    isOver = fetching.isDone();
    if (!isOver) wifi.cancel();  // and anew when it is back
  }
}

Task<> NextWorldLoaderSystem::Fetch(std::string next, CancelToken token) {
  if (!steps_->Begin() || !co_await steps_->SignIn(token)) co_return;
  co_await steps_->FetchData(next, token);
  if (token.isCancelled() || !co_await steps_->AskForRemoteManifest(token)) co_return;
  if (steps_->HasRemoteManifest()) co_await steps_->FetchBundles(next, WorldDownloadSteps::Goal::OnDevice, token);
}

}  // namespace ladle::world
