#pragma once
#include <vector>

#include "game/world_core/interfaces/price_override_manager.hpp"

namespace ladle::world::inline systems {

class PriceOverrideManager final : public IPriceOverrideManager {
 public:
  const CurrencyValue* FindOverridenPrice(const PriceOverrideKey& key) const override;
  void AddOverridenPrice(const PriceOverrideData& priceOverrideData) override;
  void RemoveOverridenPrice(const PriceOverrideKey& priceOverrideKey) override;

 private:
  std::vector<PriceOverrideData> priceOverrideDatas_;  // never more than a few
};

}  // namespace ladle::world::inline systems
