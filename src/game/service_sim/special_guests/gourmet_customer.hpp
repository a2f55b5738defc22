#pragma once
#include "foundation/assets/asset_provider.hpp"
#include "game/service_sim/special_guests/special_guest.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/initial_loader_registry.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}
inline namespace systems {
class OfferOfferedStateDelayerSystem;
}

/// Walks in, tastes two dishes that could be better, and stays seated until the player has answered his offer.
class GourmetCustomer final : public SpecialGuest {
 public:
  INJECT(GourmetCustomer, (Named<std::vector<Object*>, "EntryPoints"> entry)) { spawnPlace_ = entry.value.at(0); }
  bool IsSolo() const override { return true; }
  Ref<Object> SpawnPlace() const { return spawnPlace_; }

  /// Begins a visit, also when he is still on his way home from the last.
  void Ready(Table& table);
  void GoBack() { readyToLeave_ = true; }
  bool GourmetReadyToLeave() const { return readyToLeave_; }

  Event<> GourmetArrived;
  /// With all that he has ordered, served or not, in the order of tasting.
  Event<FoodList> OfferProposed;

 private:
  DESCRIBED(GourmetCustomer);
  void OnAwake() override;

  Ref<Object> spawnPlace_;
  bool readyToLeave_ = false;
};

/// Holds the gourmet's offer back until he has tasted, and makes the upgrades of the chosen recipes cheaper while the
/// boost lasts.
class GourmetCustomerManager final : public Component,
                                     public universe::IWorldInitialLoader,
                                     public IGourmetBoostOfferListener,
                                     public IBoostOfferDelayer {
 public:
  INJECT(GourmetCustomerManager,
         (BoostContextAccessor & boosts, Owned<zeph::ITrackableAssetProvider> assets, RecipeContextAccessor& recipes,
          RestaurantBoostOfferManager& offers, OfferOfferedStateDelayerSystem& answers, const IVisualAccessor& visuals,
          SignalBus& signals, universe::InitialLoaderRegistry& loaders, zeph::IZephLogger& logger));

  /// Without one he does not come, and has nothing to offer.
  void SetCustomerTable(Table& table);

  std::string LoaderName() const override { return "GourmetCustomerManager"; }
  void Load() override;
  void StateStarted(BoostStateEnum state, const GourmetBoostData& boostData) override;
  void StateEnded(BoostStateEnum state, const GourmetBoostData& boostData) override;
  Task<> ReadyToContinue(int id, BoostStateEnum state) override;

 private:
  DESCRIBED(GourmetCustomerManager);
  void PrepareGourmet();
  void GourmetOffers();
  /// Who has tasted only what cannot get better has nothing to sell.
  bool HasNothingToSell() const;
  /// In the place of those before.
  void BoostRecipes(std::vector<std::string> identifiers);

  std::string address_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  RecipeContextAccessor* recipes_ = nullptr;
  RestaurantBoostOfferManager* offers_ = nullptr;
  OfferOfferedStateDelayerSystem* answers_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  SignalBus* signals_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;

  Ref<GourmetCustomer> gourmetCustomer_;
  Ref<Table> table_;
  bool isAwaited_ = false;
  FoodList offeredFoods_;
  std::vector<std::string> boostedRecipes_;
  Subscriptions listening_;
};

}  // namespace ladle::world
