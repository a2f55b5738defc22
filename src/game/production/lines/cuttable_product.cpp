/*
 * Carries a piece along its route and then lets its clip run. Initiate() lays out the trip,
 * lateUpdate() moves the piece until Arrive() gives the paused clip its speed, and the events of
 * the clip come back through ProductAnimationManager to report the cut and end the trip. branch_
 * marks a trip under way, and StopAnimation() clears it before the line gets the piece back.
 */
#include "game/production/lines/cuttable_product.hpp"

#include <glm/gtc/quaternion.hpp>

#include "engine/motion/animator.hpp"
#include "game/production/lines/belt_drive.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(ProductAnimationManager, product_, animator_)
METHODS(ProductAnimationManager, CutProduct, CutEnd, AnimationStopped)
FIELDS(CuttableProduct, productAnimationManager_, cutParticle_, particleDelay_)

void ProductAnimationManager::CutProduct() {
  product_->ReadyToCut();
}
void ProductAnimationManager::CutEnd() {
  product_->CutEnded();
}
void ProductAnimationManager::AnimationStopped() {
  product_->StopAnimation();
}
void ProductAnimationManager::SetSpeed(float speed) {
  animator_->setSpeed(speed);
}

// Riding

void CuttableProduct::Initiate(Trip trip) {
  productId_ = std::move(trip.productId);
  branch_ = &trip.branch;
  ended_ = std::move(trip.ended);
  travelled_ = 0;
  isRiding_ = true;
  followsPreview_ = cutEnded_ = false;

  const Object& parent = *object().parent();
  const ProductlineBranchDirection direction = trip.points.Direction();
  object().setPosition(trip.spawnPoint.position());
  object().setRotation(trip.spawnPoint.rotation());
  // The object was put at the spawn point just above, so its local pose is now the start of the
  // route in the parent's space.
  route_ = BeltRoute(object().localPose(), parent.toLocal(trip.points.RotationPivot().position()), direction,
                     parent.toLocal(trip.points.AnimPoint().position()));
  previewFrom_ = direction == ProductlineBranchDirection::Right ? route_.TurnBegins() : route_.TurnEnds();
  productAnimationManager_->PauseAnimation();
  SetProductVisibility(!IsDecorating());

  onTrip_.clear();
  onTrip_ += trip.speed.RegisterToProductSpeedChange(
      [this](float factor) {
        animSpeed_ = factor;
        // During the ride the factor is merely stored, so the call that the registration makes at
        // once cannot start the paused clip.
        if (!isRiding_) productAnimationManager_->SetSpeed(factor);
      },
      InstantCall::Yes);
  if (!trip.futureSpawnPoint) return;
  const float lane = glm::distance(trip.spawnPoint.position(), trip.futureSpawnPoint->position());
  onTrip_ += branch_->RegisterToProductCountChange([this, lane](int count) {
    if (count < 2) return;
    route_.ChangeLane(lane);
    // Placed here too, since lateUpdate() no longer moves a piece that has arrived.
    object().setLocalPose(route_.At(travelled_));
  });
}

void CuttableProduct::lateUpdate() {
  if (!isRiding_) return;
  travelled_ += BeltDrive::beltSpeed * animSpeed_ * float(Loop::current().clock().delta());
  object().setLocalPose(route_.At(travelled_));
  if (!followsPreview_ && travelled_ >= previewFrom_) FollowPreview();
  if (travelled_ >= route_.Length()) Arrive();
}

void CuttableProduct::FollowPreview() {
  followsPreview_ = true;
  onTrip_ += branch_->RegisterToPreviewStateChange([this](bool previewIsActive, int connectedBranchCountForward) {
    // With a branch connected ahead the ghost replaces just the joint, and the piece stays as
    // visible as it was.
    if (connectedBranchCountForward == 0) SetProductVisibility(!previewIsActive && !IsDecorating());
  });
}

void CuttableProduct::SetProductVisibility(bool visible) {
  if (visible == std::exchange(modelIsVisible_, visible)) return;
  for (auto& model : productAnimationManager_->object().children()) model->setActive(visible);
  if (!visible && cutParticle_) cutParticle_->setActive(false);
}

// Being cut

void CuttableProduct::Arrive() {
  isRiding_ = false;
  productAnimationManager_->SetSpeed(animSpeed_);
}

void CuttableProduct::ReadyToCut() {
  if (!branch_) return;
  branch_->OnProductCut(productId_);
  if (cutParticle_) ShowParticle().forget();
}

Task<> CuttableProduct::ShowParticle() {
  co_await seconds(particleDelay_);
  // Asked after the delay, when the trip may be over, a new one begun or the piece hidden.
  if (branch_ && !isRiding_ && !cutEnded_ && modelIsVisible_) cutParticle_->setActive(true);
}

void CuttableProduct::StopAnimation() {
  // A repeated event finds no branch and does nothing.
  if (!std::exchange(branch_, nullptr)) return;
  if (cutParticle_) cutParticle_->setActive(false);
  onTrip_.clear();
  // ended_ is emptied and the id copied before the call, so the callback may send this same piece
  // on a new trip.
  std::exchange(ended_, {})(std::string(productId_), *this);
}

}  // namespace ladle::world
