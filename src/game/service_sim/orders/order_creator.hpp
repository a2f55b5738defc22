#pragma once
#include <memory>

#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/service_sim/orders/order.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace systems {
class RecipeLoaderSystem;
}

/// Decides what a party orders of the menu, and numbers the orders from 1. With an empty menu there is no order.
class OrderCreator final {
 public:
  INJECTED(OrderCreator,
           (const RecipeLoaderSystem& menu, RecipeContextAccessor& recipes, Random& random, zeph::IZephLogger& logger));

  /// Any recipes, also the same twice. A delivery does not use up its number.
  std::shared_ptr<Order> GetNewOrder(int foodCount, bool delivery = false);
  /// The dearest two.
  std::shared_ptr<Order> GetNewVIPOrder(int foodCount);
  /// Different ones that can still be upgraded; any, when the menu has too few of these.
  std::shared_ptr<Order> GetNewGourmetOrder(int foodCount);

  std::shared_ptr<Food> GetRandomRecipe();
  FoodList GetMostExpensiveRecipes() const;

 private:
  std::shared_ptr<Order> Make(FoodList foods, bool delivery = false);

  const RecipeLoaderSystem& menu_;
  RecipeContextAccessor& recipes_;
  Random& random_;
  zeph::IZephLogger& logger_;
  int orderCounter_ = 1;
};

}  // namespace ladle::world
