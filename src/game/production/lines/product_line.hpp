#pragma once
#include <string>
#include <vector>

#include "engine/motion/tween.hpp"
#include "foundation/assets/addressable_di_pool.hpp"
#include "foundation/scenes/registrator.hpp"
#include "game/economy/boosts/restaurant_boost_offer_manager.hpp"
#include "game/economy/forward.hpp"
#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/production/lines/cuttable_product.hpp"
#include "game/production/lines/forward.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "game/world_core/unlockable_holder.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

inline namespace ui {
class ProductlineWorldExclamation;
}

/// Where the products of one slot enter the belt.
struct ProductSpawnPointHolder {
  ProductlineBranchDirection direction = ProductlineBranchDirection::Left;
  bool isSingle = false;  // while the branch has one product
  int productIndex = 0;
  Ref<Object> spawnPoint;
  DESCRIBED(ProductSpawnPointHolder);
};

/// The conveyor of one family of products. For each unit that the rules produce it sends a piece along the belt, and
/// adds it to the stock when it has been cut. A tap opens its panel.
class ProductLine final : public ClickableUIOpener,
                          public IUnlockable,
                          public zeph::IRegistryIdentityProvider,
                          public ICutterBoostOfferListener,
                          public IProductSpeedRegistry {
 public:
  using ProductPool = zeph::AddressableDiPool<CuttableProduct>;
  INJECT(ProductLine,
         (zeph::IZephLogger & logger, ProductLineContextAccessor& lines, ProductContextAccessor& products,
          SignalBus& signals, ProductPool& pool, RestaurantBoostOfferManager& offers, CameraManager& camera,
          CanvasUIsAccessor& screens, IDecorationMode* decorations, Named<Object&, "ProductParent"> productParent));

  Task<> SetId(std::string id) override;
  void OnUnlocked() override;
  Task<std::string> GetIdentifier(CancelToken token) override;

  /// One at the end of each frame, whatever else is produced.
  Task<> BurstProducts(std::string identifier, int amount);
  /// What the rules produce from now on is lost.
  void StopNormalProduction() { normalProductionStopped_ = true; }

  float ProductSpeed() const { return isBoostActive_ ? productMoveSpeed_ : 1; }
  Subscription RegisterToProductSpeedChange(std::function<void(float)> callback, InstantCall instantCall) override;
  void StateStarted(BoostStateEnum state, const CutterBoostData& data) override;
  void StateEnded(BoostStateEnum state, const CutterBoostData& data) override;

 private:
  DESCRIBED(ProductLine);
  void created() override;
  void destroyed() override { listening_.clear(); }
  void OnObjectClicked() override;

  bool Produces(const std::string& productId) const;
  void ReceiveCutSignal(const std::string& productId);
  void ReceiveProductUnlockEvent(const std::string& productId);
  void CreatePool(const std::string& productId);
  Task<> SpawnNewProductToCut(std::string id);
  /// How long a piece waits in the hopper for room on the belt. The wait has a limit, so the belt never slows the
  /// rules.
  double TakeTurn();
  Object& GetSpawnPoint(ProductlineBranchDirection direction, int productCount, int idxAtBranch) const;
  void ProductCutCompleted(const std::string& id, CuttableProduct& product);

  void SetBoostActive(bool isActive);
  void RaisePin();
  void LowerPin();

  float productMoveSpeed_ = 2;
  std::vector<ProductSpawnPointHolder> spawnPointHolders_;
  Ref<ProductlineBranchGenerator> branchGenerator_;
  Ref<BeltDrive> drive_;
  Ref<ProductHeap> hopper_;
  Ref<ui::ProductlineWorldExclamation> news_;
  Ref<Object> pinTransform_, boostCameraLockPosition_;
  float boostDeactivatedPinAngle_ = 0, boostActivatedPinAngle_ = 90;
  float pinOscillationAmplitude_ = 10, pinOscillationPeriod_ = 0.1f, pinRiseDuration_ = 0.5f, pinFallDuration_ = 0.5f;
  Ease pinRiseEase_ = Ease::OutBack, pinFallEase_ = Ease::OutQuad;
  float boostCameraSpeed_ = 5, boostCameraZoom_ = 12;

  zeph::IZephLogger* logger_ = nullptr;
  ProductLineContextAccessor* lines_ = nullptr;
  ProductContextAccessor* products_ = nullptr;
  SignalBus* signals_ = nullptr;
  ProductPool* pool_ = nullptr;
  RestaurantBoostOfferManager* offers_ = nullptr;
  CameraManager* camera_ = nullptr;
  CanvasUIsAccessor* screens_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  Ref<Object> productParent_;

  ProductLineAccessor* accessor_ = nullptr;
  bool isBoostActive_ = false, normalProductionStopped_ = false;
  std::vector<Ref<CuttableProduct>> activeProducts_;
  double nextEntry_ = 0;  // game time
  Event<float> speedChanged_;
  Tween pin_;
  Subscriptions listening_;
};

/// Hands the taps on parts of a line to the line.
class ProductlineClickReceiver final : public ClickReceiverMono {
 public:
  void OnObjectClicked() override { pl_->OnClick(); }
  std::string ClickReceiverIdentifier() const override { return productLineClickeReceiverIdentifier_; }

 private:
  DESCRIBED(ProductlineClickReceiver);
  Ref<ProductLine> pl_;
  std::string productLineClickeReceiverIdentifier_;
};

}  // namespace ladle::world
