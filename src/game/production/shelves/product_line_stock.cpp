/*
 * Hands the lines' identifiers to the stocks in the room and shows a stock once its line is
 * unlocked. ProductStockManager pairs the two lists by index at the start and calls SetId, which
 * hides the stock and, for a valid identifier, subscribes to the unlock. The callback then
 * switches the stock on and gives its shelves their products.
 */
#include <string>
#include <vector>

#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "game/production/shelves/product_stock_shelf.hpp"

namespace ladle::world {

/// The shelves of one line, one for each of its products. They come with the line.
class ProductLineStock final : public Component {
 public:
  void SetId(const std::string& productLineId);

 private:
  DESCRIBED(ProductLineStock);
  void ProductLineIsUnlocked(const ProductLineAccessor& line);

  std::vector<Ref<ProductStockShelf>> productStockShelves_;
  ProductLineContextAccessor* lines_ = nullptr;
  Subscription listening_;
  WANTS(ProductLineStock, lines_);
};

/// Gives the shelves in the room to the lines, in the order of both.
class ProductStockManager final : public Component {
  DESCRIBED(ProductStockManager);
  void started() override;

  std::vector<Ref<ProductLineStock>> productLineStocks_;
  ProductLineContextAccessor* lines_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  WANTS(ProductStockManager, lines_, logger_);
};

FIELDS(ProductLineStock, productStockShelves_)
FIELDS(ProductStockManager, productLineStocks_)

void ProductLineStock::SetId(const std::string& productLineId) {
  // Hidden first, so that a stock with an invalid identifier or a locked line stays out of sight.
  object().setActive(false);
  if (!lines_->IsProductLineIdentifierValid(productLineId)) return;
  ProductLineAccessor& line = lines_->Get(productLineId);
  // isNew is fixed at registration, not when the callback runs, so the shelves drop in only for a
  // line that was still locked when SetId was called.
  listening_ = line.RegisterToUnlock([this, &line, isNew = !line.IsUnlocked()] {
    ProductLineIsUnlocked(line);
    if (isNew) FallingModel::PlayAllBelow(object());
  });
}

void ProductLineStock::ProductLineIsUnlocked(const ProductLineAccessor& line) {
  object().setActive(true);
  auto& products = line.ProducedProducts();
  for (std::size_t i = 0; i < productStockShelves_.size(); ++i) {
    // With 3 shelves and 2 products, the third shelf is switched off and gets no product.
    productStockShelves_[i]->object().setActive(i < products.size());
    if (i < products.size()) productStockShelves_[i]->SetProduct(products[i]);
  }
}

void ProductStockManager::started() {
  auto& lines = lines_->GetAllProductLineIdentifiers();
  // A mismatch is logged and no more, as the loop below copes with it: surplus stocks are
  // destroyed, and surplus lines go without one.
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
