#pragma once
#include <string>
#include <vector>

#include "foundation/assets/asset_icon.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/production/shelves/product_basket.hpp"

namespace ladle::world {

/// Shows one product's stock piece by piece, in as many open holes as the most of it needs. Until the product is
/// unlocked it shows only what will be there.
class ProductStockShelf final : public Component {
 public:
  void SetProduct(const std::string& identifier);
  /// Throws InvalidProductStockAmountException, after showing what fits, when the shelf is too small.
  void UpdateStocks();

 private:
  DESCRIBED(ProductStockShelf);
  void destroyed() override { listening_.clear(); }
  Task<> ProductIsUnlocked();
  /// Answers what found no room.
  int OpenBaskets(int most);

  std::vector<Ref<ProductBasket>> baskets_;
  int stockPerHole_ = 1;
  Ref<zeph::AssetIcon> productImage_;

  Owned<zeph::ITrackableAssetProvider> assets_;
  ProductContextAccessor* products_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  ProductAccessor* product_ = nullptr;
  bool mismatchErrorGiven_ = false;
  Subscriptions listening_;
  WANTS(ProductStockShelf, assets_, products_, logger_);
};

}  // namespace ladle::world
