#pragma once
#include <string>
#include <vector>

#include "game/data/values/currency_value.hpp"

namespace ladle::world::inline ui {

/// A purchase that is pending, which the screen's claim grants. Without a product: what the player has got already.
struct ShopPurchasedItemsUIData {
  std::string productId{};
  bool isOffer = false;
  std::vector<CurrencyValue> currenciesToClaim{};
};

}  // namespace ladle::world::inline ui
