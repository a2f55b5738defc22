/*
 * Hands out today's number of watched rewarded ads. It holds the controller as const, so its users
 * can read the count but not raise it.
 */
#pragma once

#include "game/online/restaurant_ads_controller.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class RestaurantAdsAccessor final {
 public:
  INJECTED(RestaurantAdsAccessor, (const RestaurantAdsController& controller)) : controller_(controller) {}
  int GetWatchedRewardedAdCount() const { return controller_.GetWatchedRewardedAdCount(); }

 private:
  const RestaurantAdsController& controller_;
};

}  // namespace ladle::world::inline accessors
