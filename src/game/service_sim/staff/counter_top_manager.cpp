/*
 * Keeps the number of counter tops up with the number of cooks owned. Load fetches the prefab,
 * lays those already owned, and then listens for changes; both paths go through CookCountUpdated,
 * and only the arrival differs.
 */
#include <string>
#include <vector>

#include "engine/prefab/prefab.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "game/agents/casting.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/staff_accessor.hpp"
#include "game/service_sim/staff/counter_top.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"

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
  // Counter tops laid so far, and so also the index of the next station.
  int currentCookCount_ = 0;
  Subscription listening_;
};

FIELDS(CounterTopManager)

void CounterTopManager::Inject(Named<std::vector<CookPoint*>, "CookPoints"> stations, WorkersContextAccessor& workers,
                               const IVisualAccessor& visuals, Owned<zeph::ITrackableAssetProvider> assets,
                               universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger) {
  stations_.assign(stations.value.begin(), stations.value.end());
  workers_ = &workers;
  assets_ = std::move(assets);
  logger_ = &logger;
  address_ = visuals.GetCookTableVisualData().prefabAddress;
  loaders.Add(*this);
}

Task<> CounterTopManager::Load(CancelToken token) {
  prefab_ = co_await assets_->LoadAsync<Prefab>(address_)->GetAwaiter(token);
  // A cancelled load lays nothing and does not begin to listen.
  if (token.isCancelled()) co_return;
  CookCountUpdated(Arrival::WithTheWorld);
  // Listening starts after the first round, so that the cooks owned from the start do not arrive
  // as just bought.
  listening_ = workers_->RegisterToDataChange([this] { CookCountUpdated(Arrival::JustBought); });
}

void CounterTopManager::CookCountUpdated(Arrival arrival) {
  // With 2 laid and 4 owned, stations 2 and 3 are filled. A change that leaves the count alone, or
  // lowers it, does nothing.
  for (; currentCookCount_ < workers_->GetOwnedCookCount(); ++currentCookCount_) {
    // The order of the injected list is the order of filling. It needs a station for each cook
    // owned, as at() throws beyond the end.
    CookPoint& station = *stations_.at(currentCookCount_);
    auto* counterTop = MakeActor<CounterTop>(prefab_, address_, object(), *logger_);
    // The count has not moved yet, so the next change of data tries this same station again.
    if (!counterTop) return;
    counterTop->Occupy(station, arrival);
  }
}

}  // namespace ladle::world
