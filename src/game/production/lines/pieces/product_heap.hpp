#pragma once
#include <string>

#include "engine/scene/component.hpp"
#include "foundation/assets/asset_provider.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Goods that lie in a basket or a hopper. Its children are the pieces, the lowest first.
class ProductHeap final : public Component {
 public:
  /// They look like the first mesh of that prefab.
  Task<> SetProduct(std::string prefabAddress);
  /// From 0 to 1. Only an empty heap shows nothing.
  void SetShare(float share);

 private:
  DESCRIBED(ProductHeap);
  Owned<zeph::ITrackableAssetProvider> assets_;
  WANTS(ProductHeap, assets_);
};

}  // namespace ladle::world
