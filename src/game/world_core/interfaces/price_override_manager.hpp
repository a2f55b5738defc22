#pragma once
#include <functional>
#include <string>

#include "game/data/values/currency_value.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline systems {

enum class SpendType { Purchase, Upgrade };
ENUM(SpendType, Purchase, Upgrade)
enum class SpendableType { Recipe, Product };
ENUM(SpendableType, Recipe, Product)

struct PriceOverrideKey {
  world::SpendType SpendType{};
  world::SpendableType SpendableType{};
  std::string Identifier;
  int Level = -1;  // before the upgrade; purchases have none

  friend bool operator==(const PriceOverrideKey& a, const PriceOverrideKey& b) {
    return a.SpendType == b.SpendType && a.SpendableType == b.SpendableType && a.Identifier == b.Identifier &&
           (a.SpendType == world::SpendType::Purchase || a.Level == b.Level);
  }
};

struct PriceOverrideData {
  PriceOverrideKey Key;
  CurrencyValue Amount;
};

/// Prices that a tutorial sets for a while, in place of all that would make the price otherwise. Never saved.
class IPriceOverrideManager {
 public:
  virtual ~IPriceOverrideManager() = default;

  /// Absent where there is none.
  virtual const CurrencyValue* FindOverridenPrice(const PriceOverrideKey& key) const = 0;
  bool HasPriceOverride(const PriceOverrideKey& key) const { return FindOverridenPrice(key); }
  /// Calls back when one has begun or ended.
  virtual Subscription RegisterToChange(std::function<void(const PriceOverrideKey&)> callback) const = 0;

  /// Throws std::invalid_argument when there is one for the key already; that one stays.
  virtual void AddOverridenPrice(const PriceOverrideData& priceOverrideData) = 0;
  virtual void RemoveOverridenPrice(const PriceOverrideKey& priceOverrideKey) = 0;
};

}  // namespace ladle::world::inline systems
