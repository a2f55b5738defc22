/*
 * Ties one product's stock to what a basket shows. SetProduct looks up the product, hands its icon
 * and prefab to the heap and the signs, and subscribes to stock changes; each change then runs
 * Refresh, which sets the heap, the light and the increase animation. Setup calls Refresh too, so
 * it needs the product to be set. The shape depends on the number of boxes and on the direction,
 * so Setup also has to come before the visuals of a pair.
 */
#include "game/production/lines/pieces/stock_basket.hpp"

#include <stdexcept>

#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/production/lines/pieces/branch_items.hpp"
#include "game/production/lines/pieces/product_heap.hpp"
#include "game/production/signs/stock_bubbles.hpp"

namespace ladle::world {

FIELDS(StockBoxShape, model, previewModel, goodsPoint, uiPoint)
FIELDS(ProductStockBasket, modelsParent_, previewsParent_, small_, left_, right_, aStarCollider_, clickAnimPlayer_,
       unlockTweener_, productIncreaseTweener_, upgradeParticleSystem_, heap_, stockUI_, signTransform_,
       productSpriteRenderer_, lightMeshRenderer_, lowColor_, midColor_, highColor_, registrator_, madeUI_)

constexpr int lightBands = 3;
constexpr float bubbleHeight = 1.1f;

void ProductStockBasket::SetProduct(const std::string& identifier) {
  product_ = &products_->Get(identifier);
  object().setName(identifier);
  heap_->SetProduct(product_->PrefabAddress()).forget();
  stockUI_->Setup(identifier);
  productSpriteRenderer_->SetIcon(product_->IconAddress());
  madeUI_->SetIconAddress(product_->IconAddress());
  // Stored here so that goods already owned do not count as an increase in the first Refresh.
  currentStockAmount_ = product_->OwnedAmount();
  listening_ = product_->RegisterToStockChange([this](const std::string&) { Refresh(); });
}

Task<std::string> ProductStockBasket::GetIdentifier(CancelToken) {
  co_return product_ ? product_->Identifier() : "";
}

void ProductStockBasket::Setup(ProductlineBranchDirection direction, int branchIndex) {
  direction_ = direction;
  // Of the baskets on a branch, only the one with index 0 keeps its registrator.
  if (branchIndex > 0 && registrator_) registrator_->destroy();
  Refresh();
}

void ProductStockBasket::started() {
  UpdateGroundUnder(*aStarCollider_);
}

void ProductStockBasket::Refresh() {
  const int owned = product_->OwnedAmount(), most = product_->GetCurrentMaxStock();
  // The exchange stores the new amount and yields the old one, so a rise from 4 to 5 plays once
  // and a sale plays nothing.
  if (owned > std::exchange(currentStockAmount_, owned)) {
    PlayProductIncreaseAnim();
    madeUI_->ShowIcon();
  }
  if (most <= 0 && owned > 0) return;
  heap_->SetShare(owned ? float(owned) / float(most) : 0);
  // Integer division picks the colour. With a maximum of 30, 9 gives band 0 (low), 10 gives 1
  // (mid), 20 gives 2 and 30 gives 3 (both high).
  const int band = owned ? owned * lightBands / most : 0;
  if (band <= lightBands) lightMeshRenderer_->setTints({band == 0 ? lowColor_ : band == 1 ? midColor_ : highColor_});
}

// Shapes

const StockBoxShape& ProductStockBasket::ShapeFor(int boxCount, int boxIdx) const {
  if (boxCount == 1) return small_;
  // Facing Right, box 0 is the left one and box 1 the right one; facing Left, they swap.
  if (boxCount == 2) return (boxIdx == 0) == (direction_ == ProductlineBranchDirection::Right) ? left_ : right_;
  throw std::invalid_argument("ProductStockBasket.SetBoxModels: invalid boxCount: " + std::to_string(boxCount));
}

void ProductStockBasket::SetBoxVisualsWithState(int boxCount, int boxIdx) {
  const StockBoxShape& shape = ShapeFor(boxCount, boxIdx);
  // Comparing addresses works because ShapeFor returns a reference to one of these three members.
  for (auto* each : {&small_, &left_, &right_}) each->model->setActive(each == &shape);
  heap_->object().setLocalPosition(shape.goodsPoint->localPosition());
  stockUI_->object().setLocalPosition(shape.goodsPoint->localPosition() + glm::vec3(0, bubbleHeight, 0));
  madeUI_->object().parent()->setLocalPosition(shape.goodsPoint->localPosition());
  signTransform_->setLocalPosition(shape.uiPoint->localPosition());
  signTransform_->setLocalEuler({0, direction_ == ProductlineBranchDirection::Left ? 180 : 0, 0});
}

void ProductStockBasket::SetPreviewModelAccordingToBoxCount(int boxCount, int boxIdx) {
  const StockBoxShape& shape = ShapeFor(boxCount, boxIdx);
  for (auto* each : {&small_, &left_, &right_}) each->previewModel->setActive(each == &shape);
}

void ProductStockBasket::Unlock() {
  hasUnlocked_ = true;
  modelsParent_->setActive(true);
}

void ProductStockBasket::OnPLBranchPreviewStateChanged(bool previewIsActive) {
  // The end of a preview brings the models back only if Unlock has run, which is why hasUnlocked_
  // is kept.
  modelsParent_->setActive(!previewIsActive && hasUnlocked_);
  previewsParent_->setActive(previewIsActive);
}

void ProductStockBasket::PlayUpgradeParticle() {
  upgradeParticleSystem_->play();
}

void ProductStockBasket::OnObjectClicked() {
  stockUI_->ShowUI();
  clickAnimPlayer_->PlayButtonClick();
}

}  // namespace ladle::world
