#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/service_sim/forward.hpp"
#include "game/world_core/events/order_ui_data.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/lifetime.hpp"

/// Orders and their foods are shared by the guests, the waiter, the kitchen and the cashier.
namespace ladle::world {

enum class FoodStatus { InQueue, Cooking, Canceled, Completed };
ENUM(FoodStatus, InQueue, Cooking, Canceled, Completed)
enum class OrderStatus { InQueue, InProgress, Cooking, Ready, Canceled, Delivered };
ENUM(OrderStatus, InQueue, InProgress, Cooking, Ready, Canceled, Delivered)

/// One dish of one recipe.
class Food {
 public:
  explicit Food(std::string id, FoodStatus status = FoodStatus::InQueue) : Identifier(std::move(id)), status_(status) {}

  const std::string Identifier;
  /// The player has paid for it: no shortage cancels it.
  bool IsPromised = false;
  FoodStatus Status() const { return status_; }
  BixOrderStatus GetUIStatus() const;

  void StartedCooking() { Become(FoodStatus::Cooking); }
  void CompletedSuccessfully() { Become(FoodStatus::Completed); }
  /// An ingredient was short.
  void Canceled() { Become(FoodStatus::Canceled); }
  /// Called inside each of these three. There is one callback: it replaces the one before.
  void RegisterToFoodStatus(std::function<void()> callback) { foodStatusUpdated_ = std::move(callback); }

 private:
  void Become(FoodStatus status);

  FoodStatus status_;
  std::function<void()> foodStatusUpdated_;
};

using FoodList = std::vector<std::shared_ptr<Food>>;

/// What a party or a delivery asks of the kitchen.
struct Order {
  static constexpr int deliveryID = -1;

  int ID = 0;
  FoodList Foods{};
  bool IsDelivery = false;
  OrderStatus Status = OrderStatus::InQueue;
  Ref<world::Table> Table{};  // from when the waiter has it; never of a delivery
  bool HasTray = false;       // it got its place on the pass

  /// Sets the status by those of the foods, and answers IsCompleted().
  bool DeriveStatus();
  /// The player has paid for it.
  bool IsPromised() const;
  /// Ready or canceled: nothing is left to cook.
  bool IsCompleted() const { return Status == OrderStatus::Ready || Status == OrderStatus::Canceled; }
  /// An entry for each food: itself when it was cooked, else none.
  FoodList GetPreparedFoods() const;

  BixOrderStatus GetUIStatus() const;
  /// Fires an OrderUpdateEvent. A second food that it lacks is told as waiting.
  void FireOrderUpdateEvent(SignalBus& bus) const;
};

}  // namespace ladle::world
