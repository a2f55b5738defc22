/*
 * Shows the crate of a boosted product from SetData until its amount reaches zero, when Refresh
 * calls Dispose.
 */
#include "game/production/shelves/boosted_shelf.hpp"

#include "game/economy/accessors/product_accessor.hpp"

namespace ladle::world {

FIELDS(ProductStockBoostedShelf, baskets_, ui_, crateModel_)

void ProductStockBoostedShelf::SetData(const std::string& identifier) {
  ProductAccessor& product = products_->Get(identifier);
  crateModel_->setActive(true);
  object().setActive(true);
  ui_->ShowUI(identifier);
  // Has to come before Refresh: with an amount of 0 that calls Dispose, which returns at once
  // unless listening_ is active, and the empty crate would stay in view.
  listening_ = product.RegisterToBoostedStockChange([this, &product](const std::string&) { Refresh(product); });
  Refresh(product);
}

void ProductStockBoostedShelf::Refresh(const ProductAccessor& product) {
  if (const int amount = product.GetBoostedProductAmount())
    ui_->SetProductCount(amount);
  else
    Dispose();
}

void ProductStockBoostedShelf::Dispose() {
  if (!listening_.isActive()) return;
  listening_.end();
  ui_->HideUI();
  for (auto& basket : baskets_) basket->DisposeStockModels();
  crateModel_->setActive(false);
  object().setActive(false);
}

}  // namespace ladle::world
