#pragma once
#include <map>
#include <string>
#include <vector>

#include "foundation/assets/asset_provider.hpp"
#include "foundation/forward.hpp"
#include "game/economy/forward.hpp"
#include "game/production/lines/pieces/branch_data.hpp"
#include "game/production/lines/pieces/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// Loads the prefabs that the branches of all lines are made of, and hands out pieces, each below the anchor that is
/// named. Ghosts are lent, and kept for the next preview. Until it is ready, asking for a piece throws.
class ProductlineBranchItemProvider final : public Lifetime, public IInitializable, public IDisposable {
 public:
  INJECTED(ProductlineBranchItemProvider, (zeph::IZephLogger & logger, Owned<zeph::ITrackableAssetProvider> assets,
                                           ProductLineContextAccessor& lines, Named<Object&, "ProductParent"> store));
  void Initialize() override { InitializeAsync().forget(); }
  void Dispose() override;
  bool ProviderReady() const { return providerReady_; }
  /// Once this is false, it is ready or never will be.
  bool IsLoading() const { return isLoading_; }

  // Switched off
  ProductlineBranchJoint& GetProductlineBranchJoint(ProductlineBranchDirection direction, Object& anchor);
  ProductlineBranchCutPoint& GetProductlineBranchCutPoint(ProductlineBranchDirection direction, Object& anchor);
  // Switched on
  ProductlineBranchJoint& GetProductlineBranchJointPreview(ProductlineBranchDirection direction, Object& anchor);
  ProductlineBranchCutPoint& GetProductlineBranchCutPointPreview(ProductlineBranchDirection direction, Object& anchor);
  void ReturnPreview(ProductlineBranchItemBase& ghost);
  ProductStockBasket& GetStockObject(const std::string& productIdentifier, Object& anchor);

 private:
  /// The prefabs of one kind of piece, by side.
  using Templates = std::map<ProductlineBranchDirection, zeph::Asset<Prefab>>;

  Task<> InitializeAsync();
  template <class Piece>
  Task<Templates> Load(std::vector<std::string> addresses);
  template <class Piece>
  Piece& Make(const Templates& templates, ProductlineBranchDirection direction, Object& anchor);
  template <class Piece>
  Piece& Lend(const Templates& templates, ProductlineBranchDirection direction, Object& anchor);
  void RequireReady() const;

  zeph::IZephLogger& logger_;
  Owned<zeph::ITrackableAssetProvider> assets_;
  ProductLineContextAccessor& lines_;
  Ref<Object> store_;
  Templates joints_, cutPoints_, jointPreviews_, cutPointPreviews_;
  zeph::Asset<Prefab> stockBox_;
  std::vector<Ref<ProductlineBranchItemBase>> idleGhosts_;
  bool providerReady_ = false, isLoading_ = false;
  CancelSource disposal_;
};

}  // namespace ladle::world
