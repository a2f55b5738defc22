#pragma once
#include <string>
#include <vector>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/service_sim/staff/counter_top.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"

namespace ladle::world {

/// Lays a counter top on one station for each cook that the player owns: with the world, and one more at each purchase.
class CounterTopManager final : public Component, public universe::IWorldAsyncInitialLoader {
 public:
  INJECT(CounterTopManager, (Named<std::vector<CookPoint*>, "CookPoints"> stations, WorkersContextAccessor& workers,
                             const IVisualAccessor& visuals, Owned<zeph::ITrackableAssetProvider> assets,
                             universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger));

  std::string LoaderName() const override { return "CounterTopManager"; }
  Task<> Load(CancelToken token) override;

 private:
  DESCRIBED(CounterTopManager);
  void CookCountUpdated(Arrival arrival);

  std::vector<Ref<CookPoint>> stations_;
  WorkersContextAccessor* workers_ = nullptr;
  Owned<zeph::ITrackableAssetProvider> assets_;
  zeph::IZephLogger* logger_ = nullptr;

  std::string address_;
  zeph::Asset<Prefab> prefab_;
  int currentCookCount_ = 0;
  Subscription listening_;
};

}  // namespace ladle::world
