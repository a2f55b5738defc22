#pragma once
#include <string>
#include <vector>

#include "game/economy/forward.hpp"
#include "game/production/shelves/product_basket.hpp"
#include "game/production/signs/stock_bubbles.hpp"

namespace ladle::world {

/// The crate with what a boost has brought of one product. It goes when that is used up.
class ProductStockBoostedShelf final : public Component {
 public:
  void SetData(const std::string& identifier);
  void Dispose();

 private:
  DESCRIBED(ProductStockBoostedShelf);
  void Refresh(const ProductAccessor& product);

  std::vector<Ref<ProductBasket>> baskets_;
  Ref<BoostedStockUIShowerView> ui_;
  Ref<Object> crateModel_;

  ProductContextAccessor* products_ = nullptr;
  Subscription listening_;
  WANTS(ProductStockBoostedShelf, products_);
};

}  // namespace ladle::world
