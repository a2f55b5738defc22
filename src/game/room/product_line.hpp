#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "kernel/describe.hpp"
#include "kernel/pool.hpp"
#include "kernel/task.hpp"

namespace ladle::room {

class ProductLine;

/// Shows how much it holds. The pieces are its children, the lowest first.
class Basket final : public Component {
 public:
  void Fill(const std::string& mesh);
  bool isFull() const;
  void Add();
  void Empty();

 private:
  DESCRIBED(Basket);
  std::size_t count_ = 0;
};

/// One piece on its way. Its animation tells when the knife comes down, and when the piece lies in the basket.
class Product final : public Component {
 public:
  Task<> Ride(ProductLine& line);
  void Cut();
  void Land();

 private:
  DESCRIBED(Product);
  ProductLine* line_ = nullptr;
};

/// A belt that carries products to the cutter, from where they fall into the baskets.
class ProductLine final : public Component {
 public:
  INJECT(ProductLine, (Owned<zeph::ITrackableAssetProvider> assets));

  static constexpr float speed = 0.7565820217f;  // units a second
  Object& from() const { return *from_; }
  Object& to() const { return *to_; }
  void Chop();
  void Collect(Product& product);

 private:
  DESCRIBED(ProductLine);
  void created() override;
  void started() override;
  void lateUpdate() override;
  Task<> Run();

  std::string product_;  // "bun" is meshes/products/bun.json
  float pause_ = 2;      // seconds between two
  Ref<Object> from_, to_;
  Ref<Animator> cutter_;
  std::vector<Ref<Basket>> baskets_;

  Owned<zeph::ITrackableAssetProvider> assets_;
  std::unique_ptr<Pool<Product>> products_;
  std::vector<MeshView*> belts_;
  float travelled_ = 0;
};

}  // namespace ladle::room
