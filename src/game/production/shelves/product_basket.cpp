/*
 * Spreads a product count over the holes of a basket and, in each hole, over its pictures.
 * GenerateStockModels has to run first, since until then a hole's capacity is 0 and no product
 * fits.
 */
#include "game/production/shelves/product_basket.hpp"

#include <algorithm>

namespace ladle::world {

FIELDS(ProductStockItem, ProductSprites)
FIELDS(ProductBasketHole, basketCover_, productStockItem_)
FIELDS(ProductBasket, productHoles_, selfModel_)

void ProductStockItem::SetSprite(const std::string& icon) {
  for (auto& sprite : ProductSprites) sprite->setIcon(icon);
}

void ProductStockItem::SetProductAmount(int amount) {
  if (amount < 0 || amount > stockPerHole_) {
    throw InvalidProductStockAmountException(
        "ProductStockItem.ChangeProductAmount: Unexpected product amount. Single product item can hold 0-" +
        std::to_string(stockPerHole_) + " items.");
  }
  for (std::size_t i = 0; i < ProductSprites.size(); ++i) ProductSprites[i]->object().setActive(int(i) < amount);
}

void ProductBasketHole::SetProductStockItem(int stockPerHole, const std::string& icon) {
  productStockItem_->SetStockPerHole(stockPerHole);
  productStockItem_->SetSprite(icon);
}

void ProductBasketHole::SetFillable(bool isFillable) {
  basketCover_->setActive(!isFillable);
  if (!isFillable) SetProductAmount(0);
}

void ProductBasket::GenerateStockModels(const std::string& icon, int stockPerHole) {
  stockPerHole_ = stockPerHole;
  lastCount_ = 0;
  for (auto& hole : productHoles_) hole->SetProductStockItem(stockPerHole, icon);
}

void ProductBasket::SetOpenHolesCount(int stockCount) {
  for (auto& hole : productHoles_) {
    // With 4 to a hole and a stock of 6, the values tested are 6, 2 and -2: two holes open and the
    // third is covered.
    hole->SetFillable(stockCount > 0);
    stockCount -= stockPerHole_;
  }
}

void ProductBasket::SetProductCount(int count) {
  if (count == std::exchange(lastCount_, count)) return;
  for (auto& hole : productHoles_) {
    // With 4 to a hole, a count of 6 gives 4, 2 and 0; the clamp keeps to the range that
    // SetProductAmount accepts.
    hole->SetProductAmount(std::clamp(count, 0, stockPerHole_));
    count -= stockPerHole_;
  }
}

}  // namespace ladle::world
