#pragma once
#include <string>

#include "kernel/colour.hpp"

namespace ladle::world::inline ui {

/// How a currency is shown where it is sold or won.
struct CurrencyLooks {
  std::string hoard;
  Colour plate, glow;
  std::string aboutKey{};  // for those that need explaining

  /// From 1, one piece, to 6, a cart.
  std::string Hoard(int size) const;
  /// Any that it does not know looks like coins.
  static const CurrencyLooks& Of(const std::string& currencyId);
};

}  // namespace ladle::world::inline ui
