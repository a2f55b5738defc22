#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <vector>

#include "engine/scene/object.hpp"
#include "game/service_sim/forward.hpp"
#include "game/service_sim/kitchen/forward.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// A waiter as the pass sees him.
class ITrayCarrier {
 public:
  virtual ~ITrayCarrier() = default;
  virtual bool IsAvailable() const = 0;
  virtual void AssignNewOrderDelivery(OrderPoint& orderPoint) = 0;
};

/// The pass between cooks and waiters. Its order points limit how many orders are cooked at once; what is finished goes
/// to the first free waiter, the oldest first.
class OrderTable final : public Component {
 public:
  INJECT(OrderTable, (OrderManager & orders));

  void RegisterNewOrderPoint(OrderPoint& orderPoint);
  void RegisterWaiter(ITrayCarrier& waiter) { waiters_.emplace_back(waiter); }
  /// Called whenever a point is free. It replaces the one before.
  void RegisterEmptiedCallback(std::function<void()> callback) { emptied_ = std::move(callback); }

  /// False when all points are taken.
  bool TryCreateNewTray(const std::shared_ptr<Order>& order);
  void OrderReady(OrderPoint& orderPoint);
  /// Whether he was given a tray to fetch.
  bool AskForWaitingService(ITrayCarrier& waiter);
  void OrderPointEmptied();

 private:
  DESCRIBED(OrderTable);

  std::vector<Ref<OrderPoint>> orderPoints_;
  std::deque<Ref<OrderPoint>> completedOrderPoints_;
  std::vector<Ref<ITrayCarrier>> waiters_;
  std::function<void()> emptied_;
};

/// The place of one order on the pass. A delivery needs no waiter: its pack rises and is cashed.
class OrderPoint final : public Component {
 public:
  INJECT(OrderPoint, (OrderTable & orderTable, Cashier& cashier, OrderManager& orders, OrderMonoPool& trays,
                      SignalBus& signals, Named<Object&, "DeliveryPoint"> deliveryPoint));

  Object& WaiterPoint() const { return *waiterPoint_; }
  bool IsOccupied() const;

  void PutOrder(const std::shared_ptr<Order>& order);
  /// None when there is none.
  OrderMono* PickUpOrder();
  void ClearPoint();

 private:
  DESCRIBED(OrderPoint);
  void OrderUpdated();
  Task<> HandOutDelivery();

  Ref<Object> orderPoint_, waiterPoint_;

  Ref<OrderTable> orderTable_;
  Ref<Cashier> cashier_;
  Ref<OrderManager> orders_;
  Ref<OrderMonoPool> trays_;
  SignalBus* signals_ = nullptr;
  Ref<Object> deliveryPoint_;
  Ref<OrderMono> orderMono_;
};

}  // namespace ladle::world
