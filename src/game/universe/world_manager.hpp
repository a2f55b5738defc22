#pragma once
#include <memory>
#include <optional>

#include "engine/forward.hpp"
#include "foundation/errors/crash_reporting.hpp"
#include "foundation/forward.hpp"
#include "game/universe/load_failure.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::inline data {
class ShopOffersData;
}

namespace ladle::inline startup {
class ILoadingUISystem;
}

namespace ladle::universe {

class ContainerScene;
class IShopOfferWorldManager;
class ITutorialToggle;
class SharedSaveUndo;
class ShopOffersLoading;
class WorldChangeClouds;
class WorldDataLoading;
class WorldDownload;
class WorldLoadProgress;

using DataSaverFactory = Factory<IWorldBoundDataSaver, WorldSessionIdentifier, std::shared_ptr<PersistentStateData>,
                                 std::shared_ptr<PersistentUniverseStateData>>;

/// Brings one world from nothing to playable, and takes it down again: its bundles, its data and save, its scene, its
/// initial loaders. Nothing of it is saved before all that has gone well.
class WorldManager final : public IWorldManager, public Lifetime {
 public:
  /// What the player looks at meanwhile.
  enum class Behind { LoadingScreen, Overlay };

  INJECTED(WorldManager,
           (int worldIndex, WorldSessionIdentifier identifier,
            std::shared_ptr<PersistentUniverseStateData> universeState, Named<glm::vec3, "WorldOffset"> worldOffset,
            Container& universe, WorldDownload& download, WorldDataLoading& dataLoading,
            ShopOffersLoading& offersLoading, IShopOfferWorldManager& offerBundles, DataSaverFactory makeSaver,
            WorldChangeClouds& clouds, ILoadingUISystem& loadingScreen, ITutorialToggle* tutorialToggle, Stage& stage,
            Prefabs& prefabs, SignalBus& signals, Named<zeph::ISpeedTester&, "World"> speedTester,
            zeph::IAnalyticsManager& analytics, zeph::ZephCrashReporting& crashKeys, zeph::IZephLogger& logger));
  ~WorldManager();

  /// False when it failed or was cancelled; then it must be unloaded. Whatever the failure was, Failure() has it, and
  /// nobody has been told. A load behind the overlay ends with the clouds closed.
  Task<bool> Load(CancelToken token, Behind behind);
  /// Absent when the load was cancelled.
  const std::optional<WorldUnavailable>& Failure() const { return failure_; }
  /// Ends a load that is under way.
  void Cancel() { cancellation_.cancel(); }
  /// The world stops at once, and is gone when this ends.
  Task<> Unload();
  /// After the unload, for the saves that are still on their way. Absent when the load did not come so far.
  Owned<IWorldBoundDataSaver> TakeSaver();

  Container& World();
  Scene& WorldScene();

  const WorldSessionIdentifier& Identifier() const override { return identifier_; }
  int WorldIndex() const override { return worldIndex_; }
  glm::vec3 GetGlobalWorldCenter() const override { return centre_; }
  bool LoadingComplete() const override { return isComplete_; }
  bool PortRequired() const override { return isPorted_; }
  const DataForWorld& Data() const override { return data_; }
  IWorldBoundDataSaver& DataSaver() override { return *saver_; }
  /// From the middle of its load on. What his last absence earned is paid by then.
  bool HasScene() const { return scene_ != nullptr; }
  bool IsActive() const override { return isActive_; }
  void SetActive(bool value) override;
  Subscription BindToWorldState(std::function<void(bool isActive)> callback) override;
  TimeStamp PreviousLoadLastLogOutTimeStamp() const override { return lastLogout_; }

 private:
  Task<> LoadSteps(WorldLoadProgress& progress, CancelToken token);
  Task<> LoadData(Behind behind, CancelToken token);
  Task<> Begin(WorldLoadProgress& progress, SharedSaveUndo& undo, CancelToken token);
  void OpenScene();
  Task<> RunInitialLoaders(CancelToken token);

  const int worldIndex_;
  const WorldSessionIdentifier identifier_;
  const glm::vec3 centre_;
  Container& universe_;
  WorldDownload& download_;
  WorldDataLoading& dataLoading_;
  ShopOffersLoading& offersLoading_;
  IShopOfferWorldManager& offerBundles_;
  DataSaverFactory makeSaver_;
  WorldChangeClouds& clouds_;
  ILoadingUISystem& loadingScreen_;
  ITutorialToggle* tutorialToggle_;
  Stage& stage_;
  Prefabs& prefabs_;
  SignalBus& signals_;
  zeph::ISpeedTester& speedTester_;
  zeph::IAnalyticsManager& analytics_;
  zeph::ZephCrashReporting& crashKeys_;
  zeph::IZephLogger& logger_;

  CancelSource cancellation_;
  std::optional<WorldUnavailable> failure_;
  DataForWorld data_;
  std::shared_ptr<const ShopOffersData> shopOffers_;
  TimeStamp lastLogout_;
  bool isActive_ = false, isComplete_ = false, isPorted_ = false;
  Event<bool> activeChanged_;
  Owned<IWorldBoundDataSaver> saver_;
  std::unique_ptr<ContainerScene> scene_;
};

}  // namespace ladle::universe
