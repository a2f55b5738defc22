#pragma once
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

struct InvalidProductStockAmountException : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// The few pictures of a product that lie in one hole. They begin hidden.
class ProductStockItem final : public Component {
 public:
  void SetStockPerHole(int stockPerHole) { stockPerHole_ = stockPerHole; }
  void SetSprite(const std::string& icon);
  /// Throws for more than a hole takes.
  void SetProductAmount(int amount);

 private:
  DESCRIBED(ProductStockItem);
  std::vector<Ref<SpriteView>> ProductSprites;
  int stockPerHole_ = 0;
};

/// A compartment of a basket. It is covered until the product's stock may grow that far.
class ProductBasketHole final : public Component {
 public:
  void SetProductStockItem(int stockPerHole, const std::string& icon);
  void SetFillable(bool isFillable);
  void SetProductAmount(int amount) { productStockItem_->SetProductAmount(amount); }

 private:
  DESCRIBED(ProductBasketHole);
  Ref<Object> basketCover_;
  Ref<ProductStockItem> productStockItem_;
};

/// A part of a shelf, whose holes are opened and filled in order.
class ProductBasket final : public Component {
 public:
  void GenerateStockModels(const std::string& icon, int stockPerHole);
  void DisposeStockModels() { SetProductCount(0); }
  int GetStockCount() const { return stockPerHole_ * int(productHoles_.size()); }
  /// As many as that stock needs.
  void SetOpenHolesCount(int stockCount);
  void SetProductCount(int count);
  void SetSelfActive(bool isActive) { selfModel_->setActive(isActive); }

 private:
  DESCRIBED(ProductBasket);
  std::vector<Ref<ProductBasketHole>> productHoles_;
  Ref<Object> selfModel_;
  int stockPerHole_ = 0, lastCount_ = 0;
};

}  // namespace ladle::world
