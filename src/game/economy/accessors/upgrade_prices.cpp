/*
 * Works out upgrade prices by looking for an override first and falling back on the cached curve
 * times the boost's factor.
 */
#include "game/economy/accessors/upgrade_prices.hpp"

#include "game/world_core/formula_generator.hpp"

namespace ladle::world {

// Fills the cache in level order, so that the index is the level: with 2 values stored, level 4
// adds levels 2, 3 and 4. A negative level has no index and is calculated anew each time.
zeph::BigNum PriceCurve::At(int level) const {
  if (level < 0) return FormulaGenerator::CalculateGenericUpdateCost(function_, float(level));
  auto index = std::size_t(level);
  while (values_.size() <= index)
    values_.push_back(FormulaGenerator::CalculateGenericUpdateCost(function_, float(values_.size())));
  return values_[index];
}

UpgradePrices::UpgradePrices(SpendableType type, std::string identifier, std::string currency,
                             const ExponentialFunction& function, const IPriceOverrideManager& overrides)
    : type_(type),
      identifier_(std::move(identifier)),
      currency_(std::move(currency)),
      curve_(function),
      overrides_(overrides) {}

const CurrencyValue* UpgradePrices::FindOverride(SpendType spendType, int level) const {
  return overrides_.FindOverridenPrice({spendType, type_, identifier_, level});
}

// An override replaces the whole price, currency included, and the factor is not applied to it: a
// curve value of 100 with factor 2 gives 200, but an override of 30 stays 30.
CurrencyValue UpgradePrices::At(int level, float factor) const {
  if (auto* price = FindOverride(SpendType::Upgrade, level)) return *price;
  return {currency_, curve_.At(level) * factor};
}
zeph::BigNum UpgradePrices::AmountAt(int level, float factor) const {
  if (auto* price = FindOverride(SpendType::Upgrade, level)) return price->Amount();
  return curve_.At(level) * factor;
}
CurrencyValue UpgradePrices::ToUnlock(const CurrencyValue& usualPrice) const {
  auto* price = FindOverride(SpendType::Purchase, -1);
  return price ? *price : usualPrice;
}

// The level and spend type of the key are not compared, so a callback may concern another level of
// the same item. The lambda captures this, so the object must not move or die while subscribed.
Subscription UpgradePrices::RegisterToOverride(std::function<void()> callback) const {
  return overrides_.RegisterToChange([this, callback = std::move(callback)](const PriceOverrideKey& key) {
    if (key.SpendableType == type_ && key.Identifier == identifier_) callback();
  });
}

}  // namespace ladle::world
