/*
 * Holds prices that replace the regular ones, at most one for a key, and tells subscribers which
 * key changed once the list is up to date.
 */
#include "game/economy/price_override_manager.hpp"

#include <algorithm>
#include <stdexcept>

namespace ladle::world {

const CurrencyValue* PriceOverrideManager::FindOverridenPrice(const PriceOverrideKey& key) const {
  for (auto& data : priceOverrideDatas_)
    if (data.Key == key) return &data.Amount;
  return nullptr;
}

void PriceOverrideManager::AddOverridenPrice(const PriceOverrideData& priceOverrideData) {
  if (HasPriceOverride(priceOverrideData.Key))
    throw std::invalid_argument("The price of " + priceOverrideData.Key.Identifier + " is overridden already");
  priceOverrideDatas_.push_back(priceOverrideData);
  changed_(priceOverrideData.Key);
}

void PriceOverrideManager::RemoveOverridenPrice(const PriceOverrideKey& priceOverrideKey) {
  // The number of erased entries serves as the condition: removing a key that has no override is
  // allowed and notifies nobody.
  if (std::erase_if(priceOverrideDatas_, [&](const PriceOverrideData& data) { return data.Key == priceOverrideKey; }))
    changed_(priceOverrideKey);
}

}  // namespace ladle::world
