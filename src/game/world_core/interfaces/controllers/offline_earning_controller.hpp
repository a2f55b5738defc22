#pragma once
#include "game/data/values/currency_value.hpp"

namespace ladle::world::inline controllers {

/// Pays what the truck has earned while the game was closed.
class IOfflineEarningController {
 public:
  virtual ~IOfflineEarningController() = default;
  /// So many times the earnings come once more for an advertisement.
  virtual int AdWatchedCoeff() const = 0;
  virtual void IncrementAccumulatedIncomeAmount(const CurrencyValue& amount) = 0;
  virtual void SetAccumulatedIncomeAmount(const CurrencyValue& amount) = 0;
  virtual void SetManagerExtraHours(float hours) = 0;
  virtual void NoThanksClicked() = 0;
  virtual void CollectIncome(bool adIsWatched, const CurrencyValue& earnedAmount) = 0;
};

}  // namespace ladle::world::inline controllers
