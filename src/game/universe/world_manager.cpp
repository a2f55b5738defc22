#include "game/universe/world_manager.hpp"

#include "engine/device/text_key.hpp"
#include "foundation/audio/audio_player.hpp"
#include "foundation/diagnostics/speed_tester.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/shop/offers/data/shop_offers_data.hpp"
#include "game/universe/container_scene.hpp"
#include "game/universe/shared_save_undo.hpp"
#include "game/universe/shop_offers_loading.hpp"
#include "game/universe/world_change_clouds.hpp"
#include "game/universe/world_data_loading.hpp"
#include "game/universe/world_download.hpp"
#include "game/universe/world_load_progress.hpp"
#include "game/world_core/events/universe_events.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/interfaces/shop_offer_world_manager.hpp"
#include "game/world_core/interfaces/tutorial_toggle.hpp"
#include "game/world_core/save_porting.hpp"
#include "game/world_core/world_order.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/analytics.hpp"

namespace ladle::universe {
namespace {

struct WorldBoundDataSaverException : zeph::ComponentException {
  WorldBoundDataSaverException(std::string_view message, int errorCode)
      : ComponentException("WorldBoundDataSaver", message, errorCode) {}
};

}  // namespace

WorldManager::WorldManager(int worldIndex, WorldSessionIdentifier identifier,
                           std::shared_ptr<PersistentUniverseStateData> universeState,
                           Named<glm::vec3, "WorldOffset"> worldOffset, Container& universe, WorldDownload& download,
                           WorldDataLoading& dataLoading, ShopOffersLoading& offersLoading,
                           IShopOfferWorldManager& offerBundles, DataSaverFactory makeSaver, WorldChangeClouds& clouds,
                           ILoadingUISystem& loadingScreen, ITutorialToggle* tutorialToggle, Stage& stage,
                           Prefabs& prefabs, SignalBus& signals, Named<zeph::ISpeedTester&, "World"> speedTester,
                           zeph::IAnalyticsManager& analytics, zeph::ZephCrashReporting& crashKeys,
                           zeph::IZephLogger& logger)
    : worldIndex_(worldIndex),
      identifier_(std::move(identifier)),
      centre_(worldOffset.value * float(worldIndex)),
      universe_(universe),
      download_(download),
      dataLoading_(dataLoading),
      offersLoading_(offersLoading),
      offerBundles_(offerBundles),
      makeSaver_(makeSaver),
      clouds_(clouds),
      loadingScreen_(loadingScreen),
      tutorialToggle_(tutorialToggle),
      stage_(stage),
      prefabs_(prefabs),
      signals_(signals),
      speedTester_(speedTester),
      analytics_(analytics),
      crashKeys_(crashKeys),
      logger_(logger) {
  data_.UniverseStateData = std::move(universeState);
}

WorldManager::~WorldManager() = default;

// Loading

Task<bool> WorldManager::Load(CancelToken token, Behind behind) {
  logger_.I("World Manager: Loading World");
  crashKeys_.SetOpeningState("WorldManager: Load() started");
  speedTester_.Reset();
  cancellation_ = CancelSource{token};
  try {
    WorldLoadProgress progress(WorldIdentifier(), signals_,
                               behind == Behind::LoadingScreen ? &loadingScreen_ : nullptr);
    co_await LoadSteps(progress, cancellation_.token());
    progress.Complete();
  } catch (const OperationCancelled&) {
    co_return false;
  } catch (const WorldUnavailable& failure) {
    if (!cancellation_.isCancelled()) failure_ = failure;
    co_return false;
  } catch (...) {
    if (!cancellation_.isCancelled())
      failure_.emplace(LoadFailure::Unexpected, "World Load Failed: " + WorldIdentifier(), WorldIdentifier(),
                       std::current_exception());
    co_return false;
  }

  isComplete_ = true;
  saver_->Unlock();
  signals_.fire(WorldSessionLoadedEvent{identifier_});
  saver_->AsyncSaveData({.forceToServer = true}).forget();
  analytics_.TrackCustomAnalyticsEvent("world_loaded", {"world_identifier", WorldIdentifier()});
  crashKeys_.SetOpeningState("WorldManager: Load() is over");
  logger_.I("WorldManager: Loading is over");
  if (std::string times = speedTester_.End(); !times.empty()) logger_.I(times);
  offerBundles_.Load(cancellation_.token(), WorldIdentifier()).forget();
  co_return true;
}

Task<> WorldManager::LoadSteps(WorldLoadProgress& progress, CancelToken token) {
  co_await download_.Bring(WorldIdentifier(), progress, token);
  progress.Log(10);

  progress.SetMessage("Loading user data");
  co_await LoadData(progress.IsSplash() ? Behind::LoadingScreen : Behind::Overlay, token);
  analytics_.SetWorldIdentifier(WorldIdentifier());
  crashKeys_.SetOpeningState("WorldManager: Applying ShopOffer AB Overrides");
  shopOffers_ = co_await offersLoading_.Load(data_.UniverseData, token);
  progress.Log(10);
  progress.Show(0.3f);
  if (tutorialToggle_) {
    crashKeys_.SetOpeningState("WorldManager: Started Tutorial Toggle UI");
    co_await tutorialToggle_->Begin(WorldIdentifier(), data_.EconomicData->tutorials.tutorialAddresses).endedBy(token);
  }
  token.throwIfCancelled();

  // A world takes what waits for it in the universe's save, such as rewards. One that fails must leave it there.
  SharedSaveUndo undo(*data_.UniverseStateData);
  std::exception_ptr failure;
  try {
    co_return co_await Begin(progress, undo, token);
  } catch (...) {  // also a cancellation
    failure = std::current_exception();
  }
  scene_->Close();
  undo.Run();
  std::rethrow_exception(failure);
}

Task<> WorldManager::LoadData(Behind behind, CancelToken token) {
  auto track = speedTester_.AutoTrack("LoadWorldData");
  using enum WorldDataLoading::InGaps;
  const auto inGaps = behind == Behind::Overlay ? TryAgain : GiveUp;
  auto loaded = co_await dataLoading_.LoadWorldData(identifier_, data_.UniverseStateData, inGaps, token);
  data_ = std::move(loaded.data);
  isPorted_ = loaded.isPorted;
  // Nothing is earned or missed in a restaurant that was only looked at.
  if (world::IsOpened(WorldIdentifier(), *data_.StateData, *data_.UniverseStateData))
    lastLogout_ = data_.StateData->stateTimeStamp;
  try {
    saver_ = makeSaver_(identifier_, data_.StateData, data_.UniverseStateData);
  } catch (const std::exception& failure) {
    logger_.I("Something went wrong during construction of DataSaver. {0}", {failure.what()});
    throw WorldBoundDataSaverException(std::string("DataSaver Creation Failed with error ") + failure.what(), 143);
  }
  saver_->Lock();
}

Task<> WorldManager::Begin(WorldLoadProgress& progress, SharedSaveUndo& undo, CancelToken token) {
  progress.SetMessage("Loading scene");
  OpenScene();
  undo.NoteChanges();
  progress.NextStatus();
  progress.Log(20);
  progress.Show(0.7f);

  std::optional<Task<>> closing;
  if (!progress.IsSplash()) closing.emplace(clouds_.Close());
  progress.SetMessage("Waiting for initial loaders");
  co_await RunInitialLoaders(token);
  progress.Log(10);
  progress.Show(1);
  if (closing) co_await std::move(*closing).endedBy(token);
}

void WorldManager::OpenScene() {
  auto track = speedTester_.AutoTrack("SceneLoading");
  crashKeys_.SetOpeningState("WorldManager: Loading Scene");
  const std::string& world = WorldIdentifier();
  scene_ = std::make_unique<ContainerScene>(universe_, stage_);
  try {
    Container& container = scene_->container();
    container.bindInstance<IWorldManager>(*this);
    container.bindInstance(identifier_);
    container.bindInstance(*shopOffers_);
    container.bindInstance(speedTester_);
    container.bindValue("RegistratorGlobalIdentity", world);
    container.bindValue({}, WorldTable::of(world));
    container.bind<InitialLoaderRegistry>();
    scene_->Install(prefabs_, world, "worlds/" + world + "/scene.json", centre_);
    MendSave(container);
    data_.InitialStateData = nullptr;
    scene_->Start();
  } catch (const std::exception&) {
    throw WorldUnavailable(LoadFailure::Scene, "Scene Failed to Load in World: " + world, world,
                           std::current_exception());
  }
}

Task<> WorldManager::RunInitialLoaders(CancelToken token) {
  co_await nextFrame(token);  // in which the components have their last first hooks
  auto track = speedTester_.AutoTrack("InitialLoaders");
  crashKeys_.SetOpeningState("WorldManager: Loading Loaders");
  try {
    co_await World().get<InitialLoaderRegistry>().Run(token);
  } catch (const InitialLoaderFailure& failure) {
    throw WorldUnavailable(
        LoadFailure::InitialLoader,
        "Initial Loaders failed to load: " + WorldIdentifier() + ". Loader Name: " + failure.loaderName,
        WorldIdentifier(), failure.cause);
  }
  token.throwIfCancelled();
}

// Afterwards

Task<> WorldManager::Unload() {
  SetActive(false);
  Cancel();
  if (auto* audio = isComplete_ ? World().find<zeph::IAudioPlayer>() : nullptr) audio->WorldClosing();
  if (scene_) scene_->Close();
  Loop::current().atFrameEnd([world = Ref(*this)] {  // its rules must not go on for a frame without the scene
    if (world) world->scene_ = nullptr;
  });
  if (data_.StateData) dataLoading_.Offload(WorldIdentifier());
  co_await nextFrame();
  if (isComplete_) signals_.fire(WorldSessionUnloadedEvent{});
}

Owned<IWorldBoundDataSaver> WorldManager::TakeSaver() {
  return std::move(saver_);
}

Container& WorldManager::World() {
  return scene_->container();
}

Scene& WorldManager::WorldScene() {
  return scene_->scene();
}

void WorldManager::SetActive(bool value) {
  if (std::exchange(isActive_, value) == value) return;
  if (scene_) scene_->SetShown(value);
  signals_.fire(WorldActiveStateChangedEvent{});
  activeChanged_(value);
}

Subscription WorldManager::BindToWorldState(std::function<void(bool isActive)> callback) {
  callback(isActive_);
  return activeChanged_.add(std::move(callback));
}

}  // namespace ladle::universe
