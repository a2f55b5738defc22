#pragma once
#include <string>
#include <utility>
#include <vector>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/boosts/shows/first_use_camera.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/service_sim/staff/arrival.hpp"
#include "game/service_sim/staff/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "kernel/injection/factory.hpp"

namespace ladle::world {

class BoostedCook;

/// Makes a cook, below its object, for each counter top that asks. The cook boost brings the boosted cook, and hurries
/// them all while it lasts.
class CookManager final : public Component, public universe::IWorldInitialLoader, public ICookBoostOfferListener {
 public:
  INJECT(CookManager, (WorkersContextAccessor & workers, Owned<zeph::ITrackableAssetProvider> assets,
                       RestaurantBoostOfferManager& offers, Named<Object&, "CookSpawnPoint"> spawnPoint,
                       universe::InitialLoaderRegistry& loaders, BoostContextAccessor& boosts,
                       Factory<FirstUseCamera> camera, zeph::IZephLogger& logger));

  std::string LoaderName() const override { return "CookManager"; }
  void Load() override;

  /// One who was just bought walks to it from the spawn point. Before the load, the request waits.
  void RequestNewCook(CounterTop& counterTop, Arrival arrival);

  void StateStarted(BoostStateEnum state, const CookBoostData& boostData) override;

 private:
  DESCRIBED(CookManager);
  void GetNewCook(CounterTop& counterTop, Arrival arrival);
  void Hurry(bool isActive);
  void LeadBoostedCook(BoostStateEnum state);

  std::string address_, boostedAddress_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  zeph::IZephLogger* logger_ = nullptr;
  Ref<Object> spawnPoint_;
  Owned<FirstUseCamera> camera_;

  zeph::Asset<Prefab> prefab_;
  bool isReady_ = false, boostActive_ = false;
  std::vector<std::pair<Ref<CounterTop>, Arrival>> waitList_;
  std::vector<Ref<Cook>> cooks_;
  Ref<BoostedCook> boostedCook_;
  Subscription listening_;
};

}  // namespace ladle::world
