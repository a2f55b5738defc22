#pragma once
#include <string>

#include "game/data/currency_value.hpp"

namespace ladle::world {

/// A fine or a reward as analytics wants it: "600e0-SC".
inline std::string AnalyticsText(const CurrencyValue& value) {
  return value.Amount().ToString() + "-" + value.Identifier();
}

}  // namespace ladle::world
