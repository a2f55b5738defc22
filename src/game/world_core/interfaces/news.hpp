#pragma once
#include <functional>

#include "kernel/event.hpp"

/// What the badges of the head-up display want to know. Each calls back at once, and whenever it changes.
namespace ladle::world {

class INewDecorationSpots {
 public:
  virtual ~INewDecorationSpots() = default;
  virtual Subscription RegisterToNewDecorationSpot(std::function<void(bool anySheens)> callback) = 0;
};

class IFreeShopItems {
 public:
  virtual ~IFreeShopItems() = default;
  virtual Subscription RegisterToFreeClaimExists(std::function<void(bool exists)> callback) = 0;
};

}  // namespace ladle::world
