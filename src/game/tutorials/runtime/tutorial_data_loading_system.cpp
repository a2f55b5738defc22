/*
 * Maps the address of each incomplete tutorial to its data, which stays null until loaded.
 * Initialize fills in the addresses and has to run before Load, which does nothing while the map
 * is empty. Load fetches the canvas first and then the tutorials together. Each completion signal
 * removes an entry and releases its asset, and the last one releases the canvas as well.
 */
#include "game/tutorials/runtime/tutorial_data_loading_system.hpp"

#include <algorithm>

#include "engine/prefab/prefab.hpp"
#include "engine/scene/scene.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "foundation/logging/logger.hpp"
#include "game/tutorials/framework/tutorial_data.hpp"
#include "game/tutorials/runtime/autocomplete.hpp"
#include "game/tutorials/tutorial_accessor.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/completion.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

TutorialDataLoadingSystem::TutorialDataLoadingSystem(Ref<Scene> scene, Owned<zeph::ITrackableAssetProvider> assets,
                                                     TutorialContextAccessor& tutorials, ITutorialDataAccess& marks,
                                                     universe::InitialLoaderRegistry& loaders, SignalBus& signals,
                                                     zeph::IZephLogger& logger)
    : scene_(std::move(scene)),
      assets_(std::move(assets)),
      tutorials_(tutorials),
      marks_(marks),
      signals_(signals),
      logger_(logger) {
  loaders.Add(*this);
}

TutorialDataLoadingSystem::~TutorialDataLoadingSystem() = default;

void TutorialDataLoadingSystem::Initialize() {
  for (auto& address : tutorials_.GetAllUncompleteTutorialAddresses()) incomplete_[address] = nullptr;
  completions_ = signals_.on<TutorialCompleteEvent>(
      [this](const TutorialCompleteEvent& event) { TutorialCompleted(event.TutorialIdentifier); });
}

void TutorialDataLoadingSystem::Dispose() {
  // Cancelled first, so that loads still under way are told before their provider is disposed of.
  disposal_.cancel();
  completions_ = {};
  assets_->Dispose();
}

Task<> TutorialDataLoadingSystem::Load(CancelToken token) {
  if (incomplete_.empty()) {
    logger_.I("No incomplete tutorials found. Will not load tutorial canvas or tutorial scriptable objects.");
    co_return;
  }
  logger_.I("Incomplete tutorials found. Loading tutorial canvas and tutorial scriptable objects.");
  // Either the caller's token or Dispose can stop the loading.
  CancelSource either{token, disposal_.token()};
  canvas_ = co_await LoadAsset<Prefab>(tutorials_.CanvasAddress(), either.token());
  if (either.isCancelled()) co_return;

  std::vector<Task<>> loads;
  for (auto& address : tutorials_.GetAllUncompleteTutorialAddresses())
    loads.push_back(LoadTutorial(address, either.token()));
  logger_.I("TutorialDataLoadingSystem: Waiting For IncompleteTutorials to Load");
  co_await whenAll(*this, std::move(loads));
  logger_.I("TutorialDataLoadingSystem: IncompleteTutorials loaded");
}

/// None where that fails.
template <class T>
Task<std::shared_ptr<const T>> TutorialDataLoadingSystem::LoadAsset(std::string address, CancelToken token) {
  try {
    auto loading = assets_->LoadAsync<T>(address);
    // Awaited inside the try, so that a failure during the load is caught as well as one at its
    // start.
    co_return co_await loading->GetAwaiter(token);
  } catch (const std::exception&) {
    logger_.E("TutorialDataLoadingSystem: {0} cannot be read", {address}, std::current_exception());
    co_return nullptr;
  }
}

Task<> TutorialDataLoadingSystem::LoadTutorial(std::string address, CancelToken token) {
  std::shared_ptr<const TutorialData> data;
  // Without a canvas no tutorial can be shown, so data stays null and each one takes the failure
  // path below.
  if (canvas_) data = co_await LoadAsset<TutorialData>(address, token);
  // A cancelled load also comes back null, and without this check it would mark the tutorial
  // complete. The entry may have gone during the wait too, and the assignment below would put it
  // back.
  if (token.isCancelled() || !incomplete_.contains(address)) co_return;
  incomplete_[address] = data;
  if (data) co_return;
  logger_.E("TutorialDataLoadingSystem: {0} or its canvas did not load, and is left out", {address});
  AutocompleteTutorial(address, marks_, signals_);
}

std::shared_ptr<const TutorialData> TutorialDataLoadingSystem::GetTutorial(const std::string& address) const {
  // Null means either an unknown address or data that is not there; callers cannot tell which.
  auto found = incomplete_.find(address);
  return found == incomplete_.end() ? nullptr : found->second;
}

bool TutorialDataLoadingSystem::AllIncompleteTutorialsLoaded() const {
  // True for an empty map, so requests are not held up when there is nothing to load. One null
  // entry makes it false.
  return std::ranges::all_of(incomplete_, [](auto& entry) { return bool(entry.second); });
}

Object& TutorialDataLoadingSystem::CreateAndGetCanvas() {
  if (!canvas_) throw std::logic_error("The tutorial canvas is not loaded");
  return canvas_->make(*scene_);
}

void TutorialDataLoadingSystem::TutorialCompleted(const std::string& address) {
  // The entry doubles as a guard: a second completion of the same address is logged and returns,
  // so its asset is not released twice.
  if (!incomplete_.erase(address)) {
    logger_.E("TutorialDataLoadingManager : TutorialCompleted was called with invalid tutorial address/identifier.");
    return;
  }
  logger_.I("Offloading tutorial : {0}", {address});
  assets_->ReleaseAsset(address);
  if (!incomplete_.empty()) return;
  logger_.I("Offloading tutorial canvas");
  // The system's own hold on the prefab goes before the asset is released.
  canvas_ = nullptr;
  assets_->ReleaseAsset(tutorials_.CanvasAddress());
}

}  // namespace ladle::world
