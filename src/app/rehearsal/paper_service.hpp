#pragma once
#include <string>

#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline accessors {
class CashierAccessor;
}  // namespace ladle::world::inline accessors

namespace ladle::rehearsal {

/// Serves the guests of a world on paper: it lets time pass where people would walk, cook and eat, and moves the same
/// stock and money through the same accessors and signals. So the economy plays without a room, and much faster.
class PaperService final : public Lifetime {
 public:
  /// Seconds for what people do, as it is in the room on the average.
  static constexpr double toTable = 3, takingOrder = 4.2, delivering = 4.6, betweenDishes = 0.3, beingAngry = 2;
  static constexpr int dishes = 2, placesInLine = 6;

  /// Guests come from now on. The world must last longer.
  explicit PaperService(Container& world);
  ~PaperService();

 private:
  Task<> Serve();
  Task<bool> Cook(world::RecipeAccessor& recipe);
  world::RecipeAccessor& AnyDish();
  void Pay(const world::RecipeAccessor& recipe);

  SignalBus& signals_;
  Random& random_;
  const world::CashierAccessor& cashier_;
  world::EconomyContextAccessor& economy_;
  const world::MenuDeckAccessor& menu_;
  world::ProductContextAccessor& products_;
  world::RecipeContextAccessor& recipes_;
  const world::TablesContextAccessor& tables_;
  const world::WorkersContextAccessor& workers_;
  world::CustomerSpawnLoopSystem& guests_;

  int inLine_ = 0, tablesInUse_ = 0, busyWaiters_ = 0, busyCooks_ = 0;
  Subscriptions listening_;
};

}  // namespace ladle::rehearsal
