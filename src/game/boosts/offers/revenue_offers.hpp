#pragma once
#include <functional>
#include <string>

#include "kernel/event.hpp"

namespace ladle::world::inline boosts {

/// The shop's offers that bring double revenue.
class IRevenueOffers {
 public:
  virtual ~IRevenueOffers() = default;
  /// Calls back when one becomes active, or is so already, and when it has ended.
  virtual Subscription RegisterToActiveOffer(std::function<void(const std::string& identifier, bool isActive)>) = 0;
  /// Hours; 0 for one that is not there.
  virtual float OfferActivationDuration(const std::string& identifier) const = 0;
};

}  // namespace ladle::world::inline boosts
