#include "game/service_sim/orders/order.hpp"

#include <algorithm>

#include "game/world_core/events/service_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

void Food::Become(FoodStatus status) {
  status_ = status;
  if (auto callback = foodStatusUpdated_) callback();  // a copy: it may replace itself
}

BixOrderStatus Food::GetUIStatus() const {
  switch (status_) {
    case FoodStatus::InQueue:
      break;
    case FoodStatus::Cooking:
      return BixOrderStatus::Cooking;
    case FoodStatus::Canceled:
      return BixOrderStatus::Canceled;
    case FoodStatus::Completed:
      return BixOrderStatus::Completed;
  }
  return BixOrderStatus::InQueue;
}

bool Order::DeriveStatus() {
  auto count = [this](FoodStatus status) { return std::size_t(std::ranges::count(Foods, status, &Food::Status)); };
  std::size_t waiting = count(FoodStatus::InQueue);
  if (waiting == Foods.size())
    Status = OrderStatus::InQueue;
  else if (count(FoodStatus::Cooking) > 0)
    Status = waiting > 0 ? OrderStatus::InProgress : OrderStatus::Cooking;
  else if (waiting == 0)
    Status = count(FoodStatus::Completed) > 0 ? OrderStatus::Ready : OrderStatus::Canceled;
  return IsCompleted();
}

bool Order::IsPromised() const {
  return std::ranges::any_of(Foods, [](auto& food) { return food->IsPromised; });
}

FoodList Order::GetPreparedFoods() const {
  FoodList prepared;
  for (auto& food : Foods) prepared.push_back(food->Status() == FoodStatus::Completed ? food : nullptr);
  return prepared;
}

BixOrderStatus Order::GetUIStatus() const {
  switch (Status) {
    case OrderStatus::InQueue:
      break;
    case OrderStatus::InProgress:
    case OrderStatus::Cooking:
      return BixOrderStatus::Cooking;
    case OrderStatus::Ready:
      return BixOrderStatus::Ready;
    case OrderStatus::Canceled:
      return BixOrderStatus::Canceled;
    case OrderStatus::Delivered:
      return BixOrderStatus::Delivered;
  }
  return BixOrderStatus::InQueue;
}

void Order::FireOrderUpdateEvent(SignalBus& bus) const {
  auto shown = [this](std::size_t i) { return i < Foods.size() ? Foods[i]->GetUIStatus() : BixOrderStatus::InQueue; };
  auto recipe = [this](std::size_t i) { return i < Foods.size() ? Foods[i]->Identifier : std::string(); };
  OrderUIData data{.ID = ID,
                   .Status = GetUIStatus(),
                   .Food1Status = shown(0),
                   .Food2Status = shown(1),
                   .Food1 = recipe(0),
                   .Food2 = recipe(1)};
  bus.fire(OrderUpdateEvent{&data});
}

}  // namespace ladle::world
