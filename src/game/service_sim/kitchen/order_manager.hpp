#pragma once
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "foundation/forward.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/service_sim/forward.hpp"
#include "game/service_sim/kitchen/forward.hpp"
#include "kernel/completion.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

/// The kitchen's queue. Cooks get one food at a time, of the oldest order that has a place on the pass or can get one.
/// An order stays until its tray is picked up, and the delivery boost lasts until its order is cashed. A delivery is
/// paid for: its foods wait for their ingredients, while later orders go on.
class OrderManager final : public Lifetime,
                           public IInitializable,
                           public IDisposable,
                           public IDeliveryBoostOfferListener,
                           public IBoostOfferDelayer {
 public:
  INJECTED(OrderManager, (SignalBus & signals, zeph::IZephLogger& logger, RestaurantBoostOfferManager& offers,
                          RecipeContextAccessor& recipes, ProductContextAccessor& products));
  void Initialize() override;
  void Dispose() override { listening_.clear(); }

  void SetOrderTable(OrderTable& orderTable);
  /// Called whenever a cook might find something to do. It replaces the one before.
  void SetNewFoodAvailableCallback(std::function<void()> callback) { newFoodAvailable_ = std::move(callback); }

  void AddNewOrder(std::shared_ptr<Order> order);
  /// None when nothing can be cooked now. Whoever gets one starts it at once, or the next cook gets the same.
  std::shared_ptr<Food> GetNextFoodToCook();
  /// The order leaves the kitchen.
  void OrderOnDelivery(const std::shared_ptr<Order>& order);
  const std::vector<std::shared_ptr<Order>>& Orders() const { return orders_; }

  // The delivery boost
  void StateStarted(BoostStateEnum state, const DeliveryBoostData& boostData) override;
  Task<> ReadyToContinue(int id, BoostStateEnum state) override;
  void DeliveryFinished() { deliveryFinished_.set(); }

 private:
  bool EnsureTray(const std::shared_ptr<Order>& order);
  void OfferFood();
  bool CanBeCooked(const Food& food, const std::map<std::string, int>& kept) const;

  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  RestaurantBoostOfferManager& offers_;
  RecipeContextAccessor& recipes_;
  ProductContextAccessor& products_;
  Ref<OrderTable> orderTable_;
  std::vector<std::shared_ptr<Order>> orders_;  // the oldest first
  std::function<void()> newFoodAvailable_;
  Completion<> deliveryFinished_;
  Subscriptions listening_;
};

}  // namespace ladle::world
