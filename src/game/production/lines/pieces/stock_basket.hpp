#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/world/box_collider.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/economy/forward.hpp"
#include "game/production/lines/pieces/basket_tweens.hpp"
#include "game/production/lines/pieces/branch_data.hpp"
#include "game/production/lines/pieces/forward.hpp"
#include "game/production/signs/forward.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/colour.hpp"

namespace ladle::world {

/// One of the shapes that a basket takes. Its collider lies below its model.
struct StockBoxShape {
  Ref<Object> model, previewModel;
  Ref<Object> goodsPoint, uiPoint;
  DESCRIBED(StockBoxShape);
};

/// The box at the end of a branch that stands for one product's stock: by the heap in it, and by its sign, whose rim is
/// a light of three colours. It looks back along its branch: alone it stands in the middle, else left or right.
class ProductStockBasket final : public ClickReceiverMono, public zeph::IRegistryIdentityProvider {
 public:
  /// Once, before all else.
  void SetProduct(const std::string& identifier);
  void Setup(ProductlineBranchDirection direction, int branchIndex);
  /// Both throw std::invalid_argument unless there are 1 or 2 boxes.
  void SetBoxVisualsWithState(int boxCount, int boxIdx);
  void SetPreviewModelAccordingToBoxCount(int boxCount, int boxIdx);

  void Unlock();
  void OnPLBranchPreviewStateChanged(bool previewIsActive);

  Completion<> PlayUnlockAnim() { return unlockTweener_->PlayAnim(); }
  Completion<> PlayProductIncreaseAnim() { return productIncreaseTweener_->PlayAnim(); }
  void PlayUpgradeParticle();
  void OnObjectClicked() override;
  Task<std::string> GetIdentifier(CancelToken token) override;

 private:
  DESCRIBED(ProductStockBasket);
  void started() override;
  const StockBoxShape& ShapeFor(int boxCount, int boxIdx) const;
  void Refresh();

  Ref<Object> modelsParent_, previewsParent_;
  StockBoxShape small_, left_, right_;
  Ref<BoxCollider> aStarCollider_;
  Ref<ProductStockIconButtonTween> clickAnimPlayer_;
  Ref<ProductlineBranchItemUnlockTween> unlockTweener_, productIncreaseTweener_;
  Ref<ParticleView> upgradeParticleSystem_;
  Ref<ProductHeap> heap_;
  Ref<ProductStockUIShowerView> stockUI_;
  Ref<ProductCutUI> madeUI_;
  Ref<Object> signTransform_;
  Ref<zeph::AssetIcon> productSpriteRenderer_;
  Ref<MeshView> lightMeshRenderer_;
  Colour lowColor_, midColor_, highColor_;
  Ref<zeph::Registrator> registrator_;

  ProductContextAccessor* products_ = nullptr;
  ProductAccessor* product_ = nullptr;
  ProductlineBranchDirection direction_ = ProductlineBranchDirection::Left;
  int currentStockAmount_ = 0;
  bool hasUnlocked_ = false;
  Subscription listening_;
  WANTS(ProductStockBasket, products_);
};

}  // namespace ladle::world
