/*
 * Keeps the pieces of a branch in step with what is owned, and lends their place to ghosts while a
 * preview runs. ChangeBranchModels() updates the real pieces straight away, but puts off showing
 * them while a preview covers them; EndPreview() then shows them after a delay. ShowRealPieces()
 * is the one way out of a preview: it calls off a pending wait, returns the ghosts and tells the
 * listeners.
 */
#include "game/production/lines/branch.hpp"

#include "engine/view/mesh_view.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/presentation/effects/drop_in.hpp"
#include "game/production/lines/cutter_manager.hpp"
#include "game/production/lines/pieces/branch_item_provider.hpp"
#include "game/production/lines/pieces/branch_items.hpp"
#include "game/production/lines/pieces/stock_basket.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

ProductlineBranch::ProductlineBranch(ProductlineBranchData data, ProductlineBranchItemProvider& provider,
                                     ProductLineContextAccessor& lines, ProductContextAccessor& products,
                                     CutterManager& cutters)
    : data_(std::move(data)), provider_(provider), products_(products), cutters_(cutters) {
  auto& produced = lines.Get(data_.productlineIdentifier).ProducedProducts();
  // Two products belong to a branch, so branch 3 takes those at 6 and 7. The first must exist, or
  // at() throws; the second is left out when the line makes just 7.
  const auto first = std::size_t(data_.branchIndex * capacity);
  relatedProducts_.push_back(produced.at(first));
  if (first + 1 < produced.size()) relatedProducts_.push_back(produced[first + 1]);
  isUnpack_ = products_.Get(relatedProducts_[0]).IsUnpack();

  joint_ = provider_.GetProductlineBranchJoint(data_.direction, *data_.jointPosition);
  cutPoint_ = provider_.GetProductlineBranchCutPoint(data_.direction, *data_.branchCutPointPosition);
  cutPoint_->SetIsUnpack(isUnpack_);
}

void ProductlineBranch::Setup(float unlockVisualDelay) {
  unlockVisualDelay_ = unlockVisualDelay;
  // Set before the models change, since ShowRealPieces() switches the joint and the cut point on
  // or off by this flag.
  isCreated_ = true;
  ChangeBranchModels(1, 0);
  joint_->BakeForAStar().forget();
  cutPoint_->BakeForAStar().forget();
  cutters_.RequestNewCutter(*this, isUnpack_);
  for (auto& product : relatedProducts_)
    listening_ += products_.Get(product).RegisterToUpgrade([this](const std::string&) { OnProductUpgrade(); });
}

void ProductlineBranch::DropIn() {
  FallingModel::PlayAllBelow(joint_->object());
  FallingModel::PlayAllBelow(*data_.branchCutPointPosition);
}

ProductStockBasket& ProductlineBranch::BasketAt(int slot) {
  // Makes the baskets in order up to this slot, so the number of baskets so far is the index of
  // the next product. A slot that has no product makes at() throw.
  while (int(baskets_.size()) <= slot) {
    // Beside the cut point and not below it, since they stay while a ghost takes its place.
    auto& basket = provider_.GetStockObject(relatedProducts_.at(baskets_.size()), *data_.branchCutPointPosition);
    basket.object().setPosition(cutPoint_->GetStockPoint().position());
    basket.object().setRotation(cutPoint_->GetStockPoint().rotation());
    basket.Setup(data_.direction, data_.branchIndex);
    baskets_.emplace_back(basket);
  }
  return *baskets_[std::size_t(slot)];
}

// What is there

void ProductlineBranch::ChangeBranchModels(int productCount, int connectedBranchCountForward) {
  joint_->ChangeModel(connectedBranchCountForward);
  const bool isAnother = productCount != currentProductCount_;
  if (isAnother) {
    cutPoint_->ChangeModel(productCount);
    willPlayCutPointAnim_ = true;
    currentProductCount_ = productCount;
    productCountChanged_(productCount);
  }
  for (int slot = 0; slot < productCount; ++slot) BasketAt(slot).SetBoxVisualsWithState(productCount, slot);

  // A preview that has not begun to end still covers the pieces, so the change is owed. Once
  // EndPreview() is waiting, a further change is shown at once and takes the place of that wait.
  willWaitForCamera_ = previewIsActive_ && !isPreviewEnding_;
  if (willWaitForCamera_) return;
  ShowRealPieces();
  if (!isAnother) PunchBaskets();  // they greet the next branch
}

void ProductlineBranch::ShowRealPieces() {
  // An EndPreview() that is still waiting finds its token cancelled and leaves without showing the
  // pieces a second time.
  std::exchange(previewEnd_, {}).cancel();
  isPreviewEnding_ = willWaitForCamera_ = false;
  ReturnGhosts();
  for (int slot = 0; slot < int(baskets_.size()); ++slot) {
    if (slot < currentProductCount_) BasketAt(slot).Unlock();
    BasketAt(slot).OnPLBranchPreviewStateChanged(false);
  }
  // A branch that was only previewed is not created yet, so its real pieces are switched off here.
  joint_->object().setActive(isCreated_);
  cutPoint_->object().setActive(isCreated_);
  if (std::exchange(willPlayCutPointAnim_, false)) Celebrate();
  // The listeners get the count with which the preview began, as products decide by it whether the
  // preview concerned them.
  if (std::exchange(previewIsActive_, false)) previewStateChanged_(false, previewConnectedCount_);
}

void ProductlineBranch::Celebrate() {
  cutPoint_->PlayParticle();
  PunchBaskets();
}

void ProductlineBranch::PunchBaskets() {
  for (auto& basket : baskets_) basket->PlayUnlockAnim();
}

void ProductlineBranch::OnProductUpgrade() {
  PunchBaskets();
  baskets_.front()->PlayUpgradeParticle();
}

// What may come

void ProductlineBranch::StartPreview(int productCount, int connectedBranchCountForward, bool isLastBranch) {
  if (previewIsActive_) ShowRealPieces();

  const bool growsRight = isLastBranch && data_.direction == ProductlineBranchDirection::Right;
  // With a branch connected ahead, only the joint gets a ghost. With none ahead the cut point gets
  // one, and the joint too if this is the last branch and turns right.
  if (connectedBranchCountForward > 0 || growsRight) {
    jointPreview_ = provider_.GetProductlineBranchJointPreview(data_.direction, *data_.jointPosition);
    jointPreview_->ChangeModel(connectedBranchCountForward);
    joint_->object().setActive(false);
  }
  if (connectedBranchCountForward == 0) {
    cutPointPreview_ = provider_.GetProductlineBranchCutPointPreview(data_.direction, *data_.branchCutPointPosition);
    cutPointPreview_->SetIsUnpack(isUnpack_);
    cutPointPreview_->ChangeModel(productCount);
    cutPoint_->object().setActive(false);
    for (int slot = 0; slot < productCount; ++slot) {
      BasketAt(slot).SetPreviewModelAccordingToBoxCount(productCount, slot);
      BasketAt(slot).OnPLBranchPreviewStateChanged(true);
    }
  }
  previewIsActive_ = true;
  previewConnectedCount_ = connectedBranchCountForward;
  previewStateChanged_(true, connectedBranchCountForward);
}

Task<> ProductlineBranch::EndPreview() {
  // The second test also marks the end as begun, so a repeated call returns while the first one
  // waits. Without an active preview the mark stays untouched.
  if (!previewIsActive_ || std::exchange(isPreviewEnding_, true)) co_return;
  // Only a change made during the preview is worth the wait; otherwise the ghosts go at once.
  if (willWaitForCamera_) {
    if (!co_await seconds(unlockVisualDelay_, previewEnd_.token()).quietly()) co_return;
  }
  ShowRealPieces();
}

void ProductlineBranch::ReturnGhosts() {
  if (auto ghost = std::exchange(jointPreview_, {})) provider_.ReturnPreview(*ghost);
  if (auto ghost = std::exchange(cutPointPreview_, {})) provider_.ReturnPreview(*ghost);
}

Subscription ProductlineBranch::RegisterToPreviewStateChange(PreviewListener callback) {
  // The present state is passed along so that a product which registers in the middle of a preview
  // need not wait for the next change.
  return Register(previewStateChanged_, std::move(callback), InstantCall::Yes, previewIsActive_,
                  previewConnectedCount_);
}

// For others

void ProductlineBranch::OnProductCut(const std::string& productIdentifier) {
  const ProductAccessor& product = products_.Get(productIdentifier);
  // The cutter hears of the cut through this event, before the cut point does.
  productCut_(product);
  cutPoint_->OnCut(product);
}

std::vector<Ref<MeshView>> ProductlineBranch::GetRenderers() const {
  std::vector<Ref<MeshView>> all = joint_->Renderers();
  all.insert(all.end(), cutPoint_->Renderers().begin(), cutPoint_->Renderers().end());
  return all;
}

void ProductlineBranch::SetColour(const Colour& colour) {
  colour_ = colour;
  for (auto& renderer : GetRenderers()) renderer->setTints({colour});
}

Object& ProductlineBranch::CutterPoint() const {
  return cutPoint_->CutterPoint();
}
Object& ProductlineBranch::CutterUnpackPoint() const {
  return cutPoint_->CutterUnpackPoint();
}
Object& ProductlineBranch::CenterCameraPoint() const {
  return joint_->CameraPoint();
}
Object& ProductlineBranch::PreviewCameraPoint() const {
  return cutPoint_->CameraPoint();
}
Object& ProductlineBranch::AnimPoint() const {
  return cutPoint_->GetAnimPoint();
}
Object& ProductlineBranch::RotationPivot() const {
  return joint_->RotationPivot();
}

}  // namespace ladle::world
