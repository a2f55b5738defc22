#include "game/service_sim/kitchen/order_table.hpp"

#include "engine/motion/object_tweens.hpp"
#include "game/service_sim/guests/cashier.hpp"
#include "game/service_sim/kitchen/order_manager.hpp"
#include "game/service_sim/kitchen/order_mono.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

FIELDS(OrderTable)
FIELDS(OrderPoint, orderPoint_, waiterPoint_)

// The pass

void OrderTable::Inject(OrderManager& orders) {
  orders.SetOrderTable(*this);
}

void OrderTable::RegisterNewOrderPoint(OrderPoint& orderPoint) {
  orderPoints_.emplace_back(orderPoint);
  OrderPointEmptied();
}

void OrderTable::OrderPointEmptied() {
  if (emptied_) emptied_();
}

bool OrderTable::TryCreateNewTray(const std::shared_ptr<Order>& order) {
  for (auto& point : orderPoints_) {
    if (!point || point->IsOccupied()) continue;
    point->PutOrder(order);
    return true;
  }
  return false;
}

void OrderTable::OrderReady(OrderPoint& orderPoint) {
  if (contains(completedOrderPoints_, Ref(orderPoint))) return;
  completedOrderPoints_.emplace_back(orderPoint);
  for (auto& waiter : waiters_)
    if (waiter && AskForWaitingService(*waiter)) return;
}

bool OrderTable::AskForWaitingService(ITrayCarrier& waiter) {
  if (completedOrderPoints_.empty() || !waiter.IsAvailable()) return false;
  Ref<OrderPoint> oldest = completedOrderPoints_.front();
  completedOrderPoints_.pop_front();
  waiter.AssignNewOrderDelivery(*oldest);
  return true;
}

// A place on it

void OrderPoint::Inject(OrderTable& orderTable, Cashier& cashier, OrderManager& orders, OrderMonoPool& trays,
                        SignalBus& signals, Named<Object&, "DeliveryPoint"> deliveryPoint) {
  orderTable_ = orderTable;
  cashier_ = cashier;
  orders_ = orders;
  trays_ = trays;
  signals_ = &signals;
  deliveryPoint_ = deliveryPoint.value;
  orderTable.RegisterNewOrderPoint(*this);
}

bool OrderPoint::IsOccupied() const {
  return bool(orderMono_);
}

void OrderPoint::PutOrder(const std::shared_ptr<Order>& order) {
  order->HasTray = true;
  orderMono_ = trays_->Spawn(order, [self = Ref(*this)] {
    if (self) self->OrderUpdated();
  });
  Object& tray = orderMono_->object();
  tray.setParent(orderPoint_.get(), Object::Keep::LocalPose);
  tray.setLocalPose({});
  if (order->IsDelivery) tray.setPosition(deliveryPoint_->position());
}

void OrderPoint::OrderUpdated() {
  if (!orderMono_) return;
  orderMono_->Order()->FireOrderUpdateEvent(*signals_);
  if (!orderMono_->IsCompleted()) return;
  orderMono_->IsDelivery() ? HandOutDelivery().forget() : orderTable_->OrderReady(*this);
}

Task<> OrderPoint::HandOutDelivery() {
  Object& pack = orderMono_->object();
  co_await moveTo(pack, pack.position() + glm::vec3(0, 0.5f, 0), 0.5).ease(Ease::Linear).ended();
  auto order = orderMono_->Order();
  cashier_->CashOrder(order->GetPreparedFoods(), &pack);
  order->Status = OrderStatus::Delivered;
  orders_->OrderOnDelivery(order);
  orderMono_->Destroy();
  ClearPoint();
}

OrderMono* OrderPoint::PickUpOrder() {
  OrderMono* tray = orderMono_.get();
  if (!tray) return nullptr;
  orders_->OrderOnDelivery(tray->Order());
  ClearPoint();
  return tray;
}

void OrderPoint::ClearPoint() {
  orderMono_ = nullptr;
  orderTable_->OrderPointEmptied();
}

}  // namespace ladle::world
