/*
 * Gets an event world's bundles, data and page loaded, and keeps the outcome for each world in
 * ensured_. State changes start EnsureUnasked, a loop that waits for a free line and retries while
 * bytes keep coming; screens call TryEnsureEventWorld, which waits for a running fetch or starts
 * its own. Both end in EnsureEventWorld, whose EnsuringWorldBundles flag keeps two fetches of one
 * world apart. A failed fetch is logged and answered with false instead of an exception.
 */
#include "game/events/world/event_world_bundle_ensurer_system.hpp"

#include "engine/device/device.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/logging/logger.hpp"
#include "game/content/world/bundle_loader_system.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/world_map/world_info_loader_accessor.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline systems {
namespace {

struct EventWorldWorldEnsurerException : zeph::ComponentException {
  explicit EventWorldWorldEnsurerException(std::string_view message)
      : ComponentException("EventWorldBundleEnsurerSystem", message, 148) {}
};

// Relies on the order of the enum: a state placed between these bounds would count as one to
// prepare for.
bool WillBeOpen(EventWorldState state) {
  return state >= EventWorldState::SilentTimer && state < EventWorldState::CollectRewards;
}

}  // namespace

EventWorldBundleEnsurerSystem::EventWorldBundleEnsurerSystem(const EventWorldContextAccessor& worlds,
                                                             BundleLoaderSystem& bundles,
                                                             WorldInfoLoaderAccessor& worldInfo, Lazy<UILoader> screens,
                                                             zeph::IAssetProvider& assets,
                                                             const universe::IWorldManager& world, const Device& device,
                                                             zeph::IZephLogger& logger)
    : worlds_(worlds),
      bundles_(bundles),
      worldInfo_(worldInfo),
      screens_(screens),
      assets_(assets),
      world_(world),
      device_(device),
      logger_(logger) {}

void EventWorldBundleEnsurerSystem::OnEventWorldStateChanged(const std::string& worldId, EventWorldState state) {
  // One unasked loop for a world is enough, as it looks at the state by itself; later changes find
  // the flag set and return.
  if (!WillBeOpen(state) || worlds_.IsEventWorld(world_.WorldIdentifier()) || GetData(worldId).EnsuringUnasked) return;
  EnsureUnasked(worldId).forget();
}

Task<> EventWorldBundleEnsurerSystem::EnsureUnasked(std::string worldId) {
  // The reference lasts through the waits below, since a std::map leaves its entries in place when
  // others are added.
  EnsuredBundlesData& data = ensured_[worldId];
  While ensuring(data.EnsuringUnasked);
  const CancelToken token = living_.token();
  co_await when([this] { return world_.LoadingComplete(); }, token);
  const bool isOnDevice = IsOnDevice(worldId);
  auto arrived = [&] { return assets_.GetDownloadInformationOfBundleGroup(worldId).downloadedBytes; };
  // True also once a screen's fetch has succeeded, so that the loop wakes without Wi-Fi and ends
  // at the check below.
  auto isFree = [&] { return isOnDevice || data.EnsuredWorldBundles || device_.reachability() == Reachability::Wifi; };
  for (;;) {
    co_await when([&] { return isFree() && !data.EnsuringWorldBundles; }, token);
    // The cycle may have ended during the wait.
    if (data.EnsuredWorldBundles || !WillBeOpen(worlds_.Get(worldId).State())) co_return;
    const auto had = arrived();
    // A source of its own for each attempt, so that losing Wi-Fi stops the attempt and not the
    // loop.
    CancelSource wifi{token};
    Task<bool> fetching = EnsureEventWorld(worldId, wifi.token());
    co_await when([&] { return fetching.isDone() || !isFree(); }, token);
    // An attempt that brought nothing new ends the loop: with 10 MB before and 10 after it gives
    // up, with 14 it goes round again. After a success that next round leaves at the check for
    // ensured bundles.
    if (!fetching.isDone())
      wifi.cancel();  // and anew when it is back
    else if (arrived() <= had)
      co_return;
    else
      co_await seconds(1, TimeKind::Real, token);  // a slow line brings the rest, once a screen has had its turn
  }
}

bool EventWorldBundleEnsurerSystem::IsOnDevice(const std::string& worldId) const {
  const bool isListCurrent = !assets_.IsUsingLocalManifest() || !device_.isOnline();  // or as good as there is
  return isListCurrent && assets_.BundleGroupIsLoadedOrDownloaded(worldId);
}

Task<bool> EventWorldBundleEnsurerSystem::TryEnsureEventWorld(std::string worldId, CancelToken token) {
  assets_.PutBundleGroupFirst(worldId);
  const EnsuredBundlesData& data = GetData(worldId);
  if (!co_await when([&data] { return !data.EnsuringWorldBundles; }, token).quietly()) co_return false;
  // The fetch that was waited for may have failed; then this call makes its own attempt.
  if (data.EnsuredWorldBundles) co_return true;
  // The system's token and not the caller's, so a screen that closes does not break off a fetch
  // that others can use.
  co_return co_await EnsureEventWorld(worldId, living_.token());
}

Task<bool> EventWorldBundleEnsurerSystem::EnsureEventWorld(std::string worldId, CancelToken token) {
  EnsuredBundlesData& data = ensured_[worldId];
  While ensuring(data.EnsuringWorldBundles);
  try {
    data.worldData = co_await Fetch(worldId, token);
    data.EnsuredWorldBundles = data.worldData != nullptr;
  } catch (const std::exception& failure) {
    const std::string text =
        std::string("Exception at EventWorldBundleEnsurerSystem.EnsureWorldBundles: ") + failure.what();
    logger_.E(text, {}, std::make_exception_ptr(EventWorldWorldEnsurerException(text)));
  } catch (const OperationCancelled&) {
  }
  logger_.I("EventWorldBundleEnsurerSystem: {0} is ensured: {1}", {worldId, data.EnsuredWorldBundles});
  co_return data.EnsuredWorldBundles;
}

Task<const universe::DataForWorld*> EventWorldBundleEnsurerSystem::Fetch(std::string worldId, CancelToken token) {
  co_await when([this] { return world_.LoadingComplete(); }, token);
  if (!co_await LoadBundles(worldId, token)) co_return nullptr;
  const universe::DataForWorld* data = co_await worldInfo_.GetWorldDatas(worldId);
  // GetWorldDatas takes no token, so a cancellation during it is noticed here.
  token.throwIfCancelled();
  if (!data || !data->StateData) co_return nullptr;
  const std::string& page = worlds_.Get(worldId).FullscreenUIAddress();
  if (!screens_->IsUILoadedBefore(page)) co_await screens_->LoadUIIdentifierAsPrefabAddress(token, page);
  co_return data;
}

Task<bool> EventWorldBundleEnsurerSystem::LoadBundles(std::string worldId, CancelToken token) {
  return IsOnDevice(worldId) && !device_.isOnline() ? bundles_.EnsureBundle(worldId, token)
                                                    : bundles_.EnsureWorld(worldId, token);
}

}  // namespace ladle::world::inline systems
