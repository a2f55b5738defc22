#pragma once
#include <string>
#include <vector>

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

}  // namespace ladle::world
