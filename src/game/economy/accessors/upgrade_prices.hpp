#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/world_core/interfaces/price_override_manager.hpp"

namespace ladle::world::inline accessors {

/// What a function of the content gives at each level. Each value is worked out once, when it is first asked for.
class PriceCurve {
 public:
  explicit PriceCurve(const ExponentialFunction& function) : function_(function) {}
  zeph::BigNum At(int level) const;

 private:
  const ExponentialFunction& function_;
  mutable std::vector<zeph::BigNum> values_;
};

/// What the upgrades of one item cost: what the content says, times the factor of a boost, unless a tutorial has set a
/// price. A tutorial may begin and end at any time, so it is asked each time.
class UpgradePrices {
 public:
  UpgradePrices(SpendableType type, std::string identifier, std::string currency, const ExponentialFunction& function,
                const IPriceOverrideManager& overrides);

  /// Of the step from this level to the next one.
  CurrencyValue At(int level, float factor) const;
  zeph::BigNum AmountAt(int level, float factor) const;
  const std::string& Currency() const { return currency_; }
  /// What unlocking the item costs.
  CurrencyValue ToUnlock(const CurrencyValue& usualPrice) const;
  /// Calls back when a tutorial has set one of these prices, or taken it back.
  Subscription RegisterToOverride(std::function<void()> callback) const;

 private:
  const CurrencyValue* FindOverride(SpendType spendType, int level) const;

  SpendableType type_;
  std::string identifier_, currency_;
  PriceCurve curve_;
  const IPriceOverrideManager& overrides_;
};

}  // namespace ladle::world::inline accessors
