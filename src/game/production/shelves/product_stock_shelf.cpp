/*
 * Lays out one product's stock over the baskets of a shelf. SetProduct waits for the unlock,
 * ProductIsUnlocked prepares the baskets, and from then on data changes lead to UpdateStocks,
 * which opens baskets and then fills them.
 */
#include "game/production/shelves/product_stock_shelf.hpp"

#include <algorithm>

#include "engine/paint/sprite_atlas.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_accessor.hpp"

namespace ladle::world {

FIELDS(ProductStockShelf, baskets_, stockPerHole_, productImage_)

void ProductStockShelf::SetProduct(const std::string& identifier) {
  product_ = &products_->Get(identifier);
  productImage_->SetIcon(product_->IconAddress());
  listening_ += product_->RegisterToUnlock([this] { ProductIsUnlocked().forget(); });
}

Task<> ProductStockShelf::ProductIsUnlocked() {
  std::string picture = product_->StockPrefabAddress();
  if (picture.ends_with(']'))  // of an atlas, which has to be loaded
    if (auto sprite = co_await assets_->LoadIcon(picture, token())) picture = sprite->name;
  // Has to come before the subscription below: until a basket knows its stockPerHole_, its
  // GetStockCount is 0 and UpdateStocks could place nothing.
  for (auto& basket : baskets_) basket->GenerateStockModels(picture, stockPerHole_);
  listening_ += product_->RegisterToDataChange([this](const std::string&) { UpdateStocks(); });
}

int ProductStockShelf::OpenBaskets(int most) {
  int remaining = most;
  for (std::size_t i = 0; i < baskets_.size(); ++i) {
    // Warns once per shelf, when a basket follows one that was not needed in full.
    if (remaining < 0 && !std::exchange(mismatchErrorGiven_, true)) {
      logger_->W(
          "ProductStockShelf: Mismatch between baskets and maximum stock count. {0}th basket has {1} extra slots.",
          {int(i) - 1, -remaining});
    }
    if (remaining <= 0) break;
    baskets_[i]->SetSelfActive(true);
    baskets_[i]->SetOpenHolesCount(remaining);
    // With baskets of 10 and a most of 25, remaining goes to 15, 5 and -5; a fourth basket is then
    // left untouched.
    remaining -= baskets_[i]->GetStockCount();
  }
  return remaining;
}

void ProductStockShelf::UpdateStocks() {
  const int most = product_->GetCurrentMaxStock(), remaining = OpenBaskets(most);
  int owned = product_->OwnedAmount();
  for (auto& basket : baskets_) {
    basket->SetProductCount(std::clamp(owned, 0, basket->GetStockCount()));
    owned -= basket->GetStockCount();
  }
  // With a most of 25 and two baskets of 10, 5 are left over, and 25 - 5 = 20 is reported as the
  // room there is.
  if (remaining <= 0) return;
  throw InvalidProductStockAmountException("There are not enough stock holder visuals. Current max stock is " +
                                           std::to_string(most) + " while this shelf can take " +
                                           std::to_string(most - remaining) + " products");
}

}  // namespace ladle::world
