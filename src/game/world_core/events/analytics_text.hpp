#pragma once
#include <string>

#include "game/data/values/currency_value.hpp"

namespace ladle::world {

/// What was paid or won, as analytics is told it: "600e0-SC".
inline std::string AnalyticsText(const CurrencyValue& value) {
  return value.Amount().ToString() + "-" + value.Identifier();
}

}  // namespace ladle::world
