#pragma once
#include <string>

#include "game/economy/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline boosts {

struct IBoostData;

/// Chooses what a delivery asks for: the dearest dish, two for each cook and five at least.
class DeliveryBoostDataProvider final {
 public:
  INJECTED(DeliveryBoostDataProvider, (const WorkersContextAccessor& workers, RecipeContextAccessor& recipes))
      : workers_(workers), recipes_(recipes) {}

  /// Throws when no recipe is unlocked.
  void SetDeliveryVariables();
  /// The same, into the record of a delivery; that of any other boost stays as it is.
  void Fill(IBoostData& data);
  int DeliveryAmount() const { return deliveryAmount_; }
  const std::string& DeliveryId() const { return currentDeliveryId_; }

 private:
  static constexpr int MinDeliveryAmount = 5;

  const WorkersContextAccessor& workers_;
  RecipeContextAccessor& recipes_;
  int deliveryAmount_ = 0;
  std::string currentDeliveryId_ = "R1";
};

}  // namespace ladle::world::inline boosts
