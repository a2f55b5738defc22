#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/production/lines/belt_route.hpp"
#include "game/production/lines/forward.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// Tells how many times as fast as usual the belts run.
class IProductSpeedRegistry {
 public:
  virtual ~IProductSpeedRegistry() = default;
  virtual Subscription RegisterToProductSpeedChange(std::function<void(float)> callback, InstantCall instantCall) = 0;
};

/// A branch, as the place where a product is to go.
class IProductAnimPointProvider {
 public:
  virtual ~IProductAnimPointProvider() = default;
  virtual Object& AnimPoint() const = 0;
  virtual Object& RotationPivot() const = 0;
  virtual ProductlineBranchDirection Direction() const = 0;
  virtual int ProductCount() const = 0;
};

/// A branch, as what a product hears from and reports to.
class IProductlineBranchRegistry {
 public:
  using PreviewListener = std::function<void(bool previewIsActive, int connectedBranchCountForward)>;
  virtual ~IProductlineBranchRegistry() = default;
  /// Calls back at once too.
  virtual Subscription RegisterToPreviewStateChange(PreviewListener callback) = 0;
  virtual Subscription RegisterToProductCountChange(std::function<void(int count)> callback) = 0;
  virtual void OnProductCut(const std::string& productIdentifier) = 0;
};

/// Stands beside a product's animator, and hands the events of its clip to the product.
class ProductAnimationManager final : public Component {
 public:
  void CutProduct();
  void CutEnd();
  void AnimationStopped();

  void PauseAnimation() { SetSpeed(0); }
  void SetSpeed(float speed);

 private:
  DESCRIBED(ProductAnimationManager);
  Ref<CuttableProduct> product_;
  Ref<Animator> animator_;
};

/// One piece on its way: it rides to the end of its branch and plays its clip there, whose last event hands it back to
/// its line. It comes from a pool; being switched on is what rewinds the clip. Hidden, it goes on all the same.
class CuttableProduct final : public Component {
 public:
  /// Branch and line outlast the trip, or end with the product's scene.
  struct Trip {
    std::string productId;
    Object& spawnPoint;
    IProductAnimPointProvider& points;
    IProductlineBranchRegistry& branch;
    IProductSpeedRegistry& speed;
    std::function<void(const std::string& productId, CuttableProduct& product)> ended;
    Object* futureSpawnPoint = nullptr;  // of the lane that it changes to when the branch gains a second product
  };
  void Initiate(Trip trip);
  const std::string& ProductId() const { return productId_; }

  void SetProductVisibility(bool visible);

  // What its clip tells
  void ReadyToCut();
  void CutEnded() { cutEnded_ = true; }
  void StopAnimation();

 private:
  DESCRIBED(CuttableProduct);
  void lateUpdate() override;
  void FollowPreview();
  void Arrive();
  bool IsDecorating() const { return decorations_ && decorations_->Visibility(); }
  Task<> ShowParticle();

  Ref<ProductAnimationManager> productAnimationManager_;
  Ref<Object> cutParticle_;
  float particleDelay_ = 0;

  const IDecorationMode* decorations_ = nullptr;
  std::string productId_;
  IProductlineBranchRegistry* branch_ = nullptr;  // while it is on a trip
  std::function<void(const std::string&, CuttableProduct&)> ended_;
  BeltRoute route_;  // in its parent's space
  float travelled_ = 0, animSpeed_ = 1;
  float previewFrom_ = 0;  // from here on, a ghost may stand in the place of its belt
  bool isRiding_ = false, followsPreview_ = false, cutEnded_ = false, modelIsVisible_ = true;
  Subscriptions onTrip_;
  WANTS(CuttableProduct, maybe(decorations_));
};

}  // namespace ladle::world
