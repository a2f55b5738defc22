#pragma once
#include <memory>
#include <string>

#include "foundation/forward.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/agents/agent.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/production/signs/forward.hpp"
#include "game/service_sim/kitchen/order_table.hpp"
#include "game/service_sim/orders/service.hpp"
#include "game/service_sim/staff/forward.hpp"

namespace ladle::world {

inline namespace accessors {
class BoostContextAccessor;
}
class WaiterBehaviour;

enum class Jukebox { Silent, Playing };

/// Does one job at a time: takes a table's order, or carries a tray from the pass to its table. This is what he holds
/// and shows; his WaiterBehaviour has the order in which he does it. While the jukebox plays he is faster, and dances
/// when he is free.
class Waiter final : public SingleAgent,
                     public IOrderTaker,
                     public ITrayCarrier,
                     public IJukeboxBoostOfferListener,
                     public zeph::IRegistryIdentityProvider {
 public:
  INJECT(Waiter, (WaiterTable & waiterTable, WaiterDispatcher& dispatcher, OrderTable& orderTable, OrderManager& orders,
                  WorkersContextAccessor& workers, BoostContextAccessor& boosts, SignalBus& signals,
                  RestaurantBoostOfferManager& offers, zeph::IZephLogger& logger));
  /// Right after he is made: puts him on his spawn point.
  void SetWaiter(int id, Jukebox jukebox);
  int WaiterId() const { return id_; }
  Task<std::string> GetIdentifier(CancelToken) override { co_return std::to_string(id_); }

  // Jobs. One for a waiter who has one is refused and logged.
  bool IsAvailable() const override;
  void AssignNewTable(Table& table);
  void AssignNewOrderDelivery(OrderPoint& orderPoint) override;
  Table* CurrentTable() const;
  OrderPoint* CurrentOrderPoint() const { return currentOrderPoint_.get(); }
  /// Trays come before tables.
  void AskForNewJob();

  // Taking an order, step by step
  void WalkWithOrder();
  void TakeOrder();
  float OrderTime() const override;
  void AssignOrder(std::shared_ptr<Order> order) override { orderToKitchen_ = std::move(order); }
  void GiveOrder();

  // Carrying one
  /// Where it must go. Without a tray there is no such place, and his job is over.
  Object* PickOrderUp();
  void ServeOrderToTable();

  void Dance();
  void StateStarted(BoostStateEnum state, const JukeboxBoostData& boostData) override;

 private:
  DESCRIBED(Waiter);
  void started() override;
  void destroyed() override;
  void SetToEmpty();
  void SetJukebox(Jukebox jukebox);

  Ref<CircleProgressUIView> sign_;
  Ref<Object> platePoint_, orderObject_, pen_, notepad_;
  std::string speedParameter_;
  float speedChangeLerpTime_ = 1;  // at least 1, or the speed that he starts with would have the last word

  Ref<WaiterTable> waiterTable_;
  WaiterDispatcher* dispatcher_ = nullptr;
  Ref<OrderTable> orderTable_;
  Ref<OrderManager> orders_;
  WorkersContextAccessor* workers_ = nullptr;
  BoostContextAccessor* boosts_ = nullptr;
  SignalBus* signals_ = nullptr;
  RestaurantBoostOfferManager* offers_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;

  int id_ = 0;
  Jukebox jukebox_ = Jukebox::Silent;
  std::shared_ptr<WaiterBehaviour> behaviour_;
  Ref<Table> currentTable_;
  Ref<OrderPoint> currentOrderPoint_;
  std::shared_ptr<Order> orderToKitchen_;
  Ref<OrderMono> orderMono_;
  Subscription listening_;
};

}  // namespace ladle::world
