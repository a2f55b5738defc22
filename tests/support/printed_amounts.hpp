#pragma once
#include <ostream>

#include "game/data/values/currency_value.hpp"

/// A failing test shows amounts as data writes them, "1.5e3", and not their bytes.
namespace ladle::zeph::inline util {
inline void PrintTo(BigNum amount, std::ostream* out) {
  *out << amount.text();
}
}  // namespace ladle::zeph::inline util

namespace ladle::inline data {
inline void PrintTo(const CurrencyValue& value, std::ostream* out) {
  *out << value.Amount().text() << " " << value.Identifier();
}
}  // namespace ladle::inline data
