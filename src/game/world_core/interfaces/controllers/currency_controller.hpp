#pragma once
#include "game/data/values/currency_value.hpp"

namespace ladle::world::inline controllers {

/// Changes what the player has of each currency. It alone does that.
class ICurrencyController {
 public:
  virtual ~ICurrencyController() = default;
  /// The sign of the amount does not count.
  virtual bool CanAffordPurchase(const CurrencyValue& currencyValue) const = 0;
  /// Adds what is positive. What is negative is spent and saved at once, or ignored when there is not enough.
  virtual void ChangeCurrency(const CurrencyValue& currencyValue) = 0;
};

}  // namespace ladle::world::inline controllers
