#pragma once
#include <memory>

#include "engine/forward.hpp"
#include "game/service_sim/orders/order.hpp"

/// What a table knows of those who serve it.
namespace ladle::world {

class IWaiterDispatcher {
 public:
  virtual ~IWaiterDispatcher() = default;
  /// Sooner or later a waiter comes and calls the table's GetOrder.
  virtual void RequestWaiter(Table& table) = 0;
};

/// A waiter at a table.
class IOrderTaker {
 public:
  virtual ~IOrderTaker() = default;
  /// Seconds.
  virtual float OrderTime() const = 0;
  /// None when the party found nothing to order: he has nothing to bring to the kitchen then.
  virtual void AssignOrder(std::shared_ptr<Order> order) = 0;
};

/// The dishes that a waiter brings. It is a component, whose object the table takes.
class IServedOrder {
 public:
  virtual ~IServedOrder() = default;
  virtual Object& GetObject() const = 0;
  virtual FoodList GetPreparedFoods() const = 0;
  virtual void PlaceFoodsOnTable(Object& platePoint1, Object& platePoint2) = 0;
  /// The eating begins.
  virtual void BreakPlate() = 0;
  /// The table is cleared.
  virtual void Destroy() = 0;
};

}  // namespace ladle::world
