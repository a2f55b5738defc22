#include "game/production/shelves/product_line_stock.hpp"

#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/presentation/effects/drop_in.hpp"

namespace ladle::world {

FIELDS(ProductLineStock, productStockShelves_)
FIELDS(ProductStockManager, productLineStocks_)

void ProductLineStock::SetId(const std::string& productLineId) {
  object().setActive(false);
  if (!lines_->IsProductLineIdentifierValid(productLineId)) return;
  ProductLineAccessor& line = lines_->Get(productLineId);
  listening_ = line.RegisterToUnlock([this, &line, isNew = !line.IsUnlocked()] {
    ProductLineIsUnlocked(line);
    if (isNew) FallingModel::PlayAllBelow(object());
  });
}

void ProductLineStock::ProductLineIsUnlocked(const ProductLineAccessor& line) {
  object().setActive(true);
  auto& products = line.ProducedProducts();
  for (std::size_t i = 0; i < productStockShelves_.size(); ++i) {
    productStockShelves_[i]->object().setActive(i < products.size());
    if (i < products.size()) productStockShelves_[i]->SetProduct(products[i]);
  }
}

void ProductStockManager::started() {
  auto& lines = lines_->GetAllProductLineIdentifiers();
  if (lines.size() != productLineStocks_.size()) {
    logger_->W(
        "ProductStockManager: Product line stock visual length does not match product line amount. Respectively: "
        "{0}-{1}",
        {int(productLineStocks_.size()), int(lines.size())});
  }
  for (std::size_t i = 0; i < productLineStocks_.size(); ++i) {
    if (i < lines.size())
      productLineStocks_[i]->SetId(lines[i]);
    else
      productLineStocks_[i]->object().destroy();
  }
}

}  // namespace ladle::world
