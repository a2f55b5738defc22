#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/economy/forward.hpp"
#include "game/production/lines/cuttable_product.hpp"
#include "game/production/lines/forward.hpp"
#include "game/production/lines/pieces/branch_data.hpp"
#include "kernel/colour.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// One branch of a line, for up to two products: a joint, a cut point and a basket for each. It is made hidden, and
/// shows from Setup() on. While ghosts preview what comes next, whatever is bought is owed, and shown when they go.
class ProductlineBranch final : public Lifetime, public IProductAnimPointProvider, public IProductlineBranchRegistry {
 public:
  static constexpr int capacity = 2;

  INJECTED(ProductlineBranch,
           (ProductlineBranchData data, ProductlineBranchItemProvider& provider, ProductLineContextAccessor& lines,
            ProductContextAccessor& products, CutterManager& cutters));

  /// Once, when its first product is unlocked.
  void Setup(float unlockVisualDelay);
  bool IsCreated() const { return isCreated_; }
  /// Its pieces fall into the room when they are first seen.
  void DropIn();
  void ChangeBranchModels(int productCount, int connectedBranchCountForward);

  void StartPreview(int productCount, int connectedBranchCountForward, bool isLastBranch);
  /// After a purchase it first gives the camera time to come. A change or a preview meanwhile takes over what is owed.
  Task<> EndPreview();

  /// Of joint and cut point.
  std::vector<Ref<MeshView>> GetRenderers() const;
  /// Its line's, which its cutter wears too.
  void SetColour(const Colour& colour);
  const Colour& GetColour() const { return colour_; }

  Object& CutterPoint() const;
  Object& CutterUnpackPoint() const;
  Object& CenterCameraPoint() const;
  Object& PreviewCameraPoint() const;
  Subscription RegisterToProductCutEvent(std::function<void(const ProductAccessor&)> callback) {
    return productCut_.add(std::move(callback));
  }

  // For products
  Object& AnimPoint() const override;
  Object& RotationPivot() const override;
  ProductlineBranchDirection Direction() const override { return data_.direction; }
  int ProductCount() const override { return currentProductCount_; }
  Subscription RegisterToPreviewStateChange(PreviewListener callback) override;
  Subscription RegisterToProductCountChange(std::function<void(int)> callback) override {
    return productCountChanged_.add(std::move(callback));
  }
  void OnProductCut(const std::string& productIdentifier) override;

 private:
  ProductStockBasket& BasketAt(int slot);
  void ReturnGhosts();
  void ShowRealPieces();
  void Celebrate();
  void PunchBaskets();
  void OnProductUpgrade();

  ProductlineBranchData data_;
  ProductlineBranchItemProvider& provider_;
  ProductContextAccessor& products_;
  CutterManager& cutters_;
  std::vector<std::string> relatedProducts_;
  bool isUnpack_ = false;
  Colour colour_;

  Ref<ProductlineBranchJoint> joint_, jointPreview_;
  Ref<ProductlineBranchCutPoint> cutPoint_, cutPointPreview_;
  std::vector<Ref<ProductStockBasket>> baskets_;  // by slot; a preview may have made more than there are products

  bool isCreated_ = false;
  int currentProductCount_ = 0;
  float unlockVisualDelay_ = 0;
  bool previewIsActive_ = false, isPreviewEnding_ = false;
  int previewConnectedCount_ = 0;
  bool willWaitForCamera_ = false, willPlayCutPointAnim_ = false;
  CancelSource previewEnd_;

  Event<const ProductAccessor&> productCut_;
  Event<bool, int> previewStateChanged_;
  Event<int> productCountChanged_;
  Subscriptions listening_;
};

}  // namespace ladle::world
