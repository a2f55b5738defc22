#pragma once
#include <string>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/service_sim/staff/waiter.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"

namespace ladle::world {

/// Makes the waiters that the player owns, below its object: with the world, and one more at each purchase.
class WaiterManager final : public Component,
                            public universe::IWorldInitialLoader,
                            public IJukeboxBoostOfferListener,
                            public zeph::IRegistryIdentityProvider {
 public:
  INJECT(WaiterManager,
         (WorkersContextAccessor & workers, Owned<zeph::ITrackableAssetProvider> assets,
          RestaurantBoostOfferManager& offers, universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger));

  std::string LoaderName() const override { return "WaiterManager"; }
  void Load() override;
  /// "W1" while the player has one waiter.
  Task<std::string> GetIdentifier(CancelToken token) override;
  void StateStarted(BoostStateEnum state, const JukeboxBoostData& boostData) override;

 private:
  DESCRIBED(WaiterManager);
  void WaiterCountUpdated();
  bool CreateNewWaiter();

  WorkersContextAccessor* workers_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  RestaurantBoostOfferManager* offers_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;

  zeph::Asset<Prefab> prefab_;
  int currentWaiterCount_ = 0;
  bool instantiated_ = false;  // those that were owned at the start
  Jukebox jukebox_ = Jukebox::Silent;
  Subscriptions listening_;
};

}  // namespace ladle::world
