/*
 * Declares the store of price overrides, which PurchaseController asks before it falls back to a
 * regular price; the overrides live in memory here, in a plain vector that is searched from the
 * front.
 */
#pragma once
#include <vector>

#include "game/world_core/interfaces/price_override_manager.hpp"

namespace ladle::world::inline systems {

class PriceOverrideManager final : public IPriceOverrideManager {
 public:
  const CurrencyValue* FindOverridenPrice(const PriceOverrideKey& key) const override;
  Subscription RegisterToChange(std::function<void(const PriceOverrideKey&)> callback) const override {
    return changed_.add(std::move(callback));
  }
  void AddOverridenPrice(const PriceOverrideData& priceOverrideData) override;
  void RemoveOverridenPrice(const PriceOverrideKey& priceOverrideKey) override;

 private:
  std::vector<PriceOverrideData> priceOverrideDatas_;  // never more than a few
  // Mutable because subscribing is const: those who may only read prices can still listen for
  // changes.
  mutable Event<const PriceOverrideKey&> changed_;
};

}  // namespace ladle::world::inline systems
