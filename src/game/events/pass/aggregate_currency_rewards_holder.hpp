#pragma once
#include <algorithm>
#include <vector>

#include "game/data/values/currency_value.hpp"

namespace ladle::world::inline ui {

/// Sums rewards by currency, in the order in which each currency first came.
class AggregateCurrencyRewardsHolder {
 public:
  void Add(const CurrencyValue& value) {
    auto same = std::ranges::find(sums_, value.Identifier(), &CurrencyValue::Identifier);
    if (same == sums_.end())
      sums_.push_back(value);
    else
      *same = *same + value;
  }
  const std::vector<CurrencyValue>& Get() const { return sums_; }
  void Clear() { sums_.clear(); }

 private:
  std::vector<CurrencyValue> sums_;
};

}  // namespace ladle::world::inline ui
