#pragma once
#include <string>
#include <vector>

#include "game/production/shelves/product_stock_shelf.hpp"

namespace ladle::world {

/// The shelves of one line, one for each of its products. They come with the line.
class ProductLineStock final : public Component {
 public:
  INJECT(ProductLineStock, (ProductLineContextAccessor & lines)) { lines_ = &lines; }
  void SetId(const std::string& productLineId);

 private:
  DESCRIBED(ProductLineStock);
  void ProductLineIsUnlocked(const ProductLineAccessor& line);

  std::vector<Ref<ProductStockShelf>> productStockShelves_;
  ProductLineContextAccessor* lines_ = nullptr;
  Subscription listening_;
};

/// Gives the shelves in the room to the lines, in the order of both.
class ProductStockManager final : public Component {
 public:
  INJECT(ProductStockManager, (ProductLineContextAccessor & lines, zeph::IZephLogger& logger));

 private:
  DESCRIBED(ProductStockManager);
  void started() override;

  std::vector<Ref<ProductLineStock>> productLineStocks_;
  ProductLineContextAccessor* lines_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
};

}  // namespace ladle::world
