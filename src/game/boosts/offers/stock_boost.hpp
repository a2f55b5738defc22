#pragma once
#include <string>

#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}

inline namespace systems {

/// Keeps the stock boost back until something has run out or a delivery is offered, and chooses what it brings.
/// Products that still have boosted stock are never chosen.
class StockBoostConditionSystem final : public IInitializable,
                                        public IDisposable,
                                        public IBoostOfferDelayer,
                                        public IStockBoostOfferListener,
                                        public IDeliveryBoostOfferListener,
                                        public Lifetime {
 public:
  INJECTED(StockBoostConditionSystem,
           (RestaurantBoostOfferManager & offers, const BoostContextAccessor& boosts, RecipeContextAccessor& recipes,
            ProductContextAccessor& products, SignalBus& signals));

  void Initialize() override;
  void Dispose() override;

  Task<> ReadyToContinue(int id, BoostStateEnum state) override;
  void StateStarted(BoostStateEnum state, const StockBoostData& boostData) override;
  void StateEnded(BoostStateEnum state, const StockBoostData& boostData) override;
  void StateStarted(BoostStateEnum state, const DeliveryBoostData& boostData) override;
  void StateEnded(BoostStateEnum, const DeliveryBoostData&) override {}

 private:
  // None when there is none
  const ProductAccessor* NeededProduct() const;
  const ProductAccessor* ScarcestForDelivery() const;
  const ProductAccessor* LastEmptyProduct() const;
  int GetAmountForProduct(const ProductAccessor& product) const;

  RestaurantBoostOfferManager& offers_;
  const BoostContextAccessor& boosts_;
  RecipeContextAccessor& recipes_;
  ProductContextAccessor& products_;
  SignalBus& signals_;
  bool stockIsEmpty_ = false;
  std::string delivery_;  // its recipe, while one is offered or under way
  Subscriptions registered_;
  Subscription shortages_;
};

/// Puts what the stock boost brings into the save.
class StockBoostStockSystem final : public IInitializable, public IDisposable, public IStockBoostOfferListener {
 public:
  INJECTED(StockBoostStockSystem, (RestaurantBoostOfferManager & offers, IStockBoostStockController& stock))
      : offers_(offers), stock_(stock) {}

  void Initialize() override { registered_ = offers_.RegisterToStockBoost(*this, {BoostStateEnum::BoostActive}); }
  void Dispose() override { registered_.end(); }
  void StateStarted(BoostStateEnum state, const StockBoostData& boostData) override;

 private:
  RestaurantBoostOfferManager& offers_;
  IStockBoostStockController& stock_;
  Subscription registered_;
};

}  // namespace systems

}  // namespace ladle::world
