/*
 * Shows the models that fit the number of branches or products, and has the walking grid scanned
 * again where a collider now stands. The scan matters only for pieces that are shown, so
 * BakeForAStar waits for that and ChangeModel checks it.
 */
#include "game/production/lines/pieces/branch_items.hpp"

#include <stdexcept>

#include "engine/scene/scene.hpp"
#include "engine/view/mesh_view.hpp"
#include "engine/view/particle_view.hpp"
#include "engine/world/path_walker.hpp"
#include "game/production/lines/pieces/preparation_sounds.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(ProductlineBranchItemBase, direction_, colliderPL_, particleSystemPL_, renderers_)
FIELDS_OF(ProductlineBranchJoint, ProductlineBranchItemBase, modelsByBranchCountForward_, rotationPivot_, cameraPoint_)
FIELDS_OF(ProductlineBranchCutPoint, ProductlineBranchItemBase, unpackMachine_, legsParent_, singleModel_, doubleModel_,
          cuttableAnimPoint_, unpackAnimPoint_, stockPoint_, cutterPoint_, cutterUnpackPoint_, cameraPoint_, sounds_)

void UpdateGroundUnder(const BoxCollider& collider) {
  collider.scene().part<Ground>().grid().scan(collider.bounds());
}

Task<> ProductlineBranchItemBase::BakeForAStar() {
  // Pieces are handed out switched off, so this may be called right away; the scan waits until the
  // object is active.
  co_await nextFrameWhen([this] { return object().isActive(); });
  if (colliderPL_) UpdateGroundUnder(*colliderPL_);
}

void ProductlineBranchItemBase::PlayParticle() {
  if (particleSystemPL_) particleSystemPL_->play();
}

// Joint

void ProductlineBranchJoint::ChangeModel(int connectedBranchCountForward) {
  // A count outside the list throws out_of_range, a negative one too, as the cast makes it huge.
  const Ref<Object> shown = modelsByBranchCountForward_.at(std::size_t(connectedBranchCountForward));
  if (shown->isOn()) return;
  // Compares objects, not positions, since one may be listed twice: with A, B, B and a count of 1,
  // going by position would switch B on and then off again.
  for (auto& model : modelsByBranchCountForward_) model->setActive(model == shown);
  if (auto* collider = shown->get<BoxCollider>(); collider && object().isActive()) UpdateGroundUnder(*collider);
}

// Cut point

void ProductlineBranchCutPoint::SetIsUnpack(bool isUnpack) {
  // Also decides which point GetAnimPoint returns.
  isUnpack_ = isUnpack;
  unpackMachine_->setActive(isUnpack);
  legsParent_->setActive(!isUnpack);
}

void ProductlineBranchCutPoint::ChangeModel(int productCountOnBranch) {
  if (productCountOnBranch != 1 && productCountOnBranch != 2) {
    throw std::invalid_argument("Invalid parameters for ProductLineBranchCutPoint.ChangeModel. count: " +
                                std::to_string(productCountOnBranch));
  }
  // Reached only with 1 or 2, so exactly one model is on afterwards; a bad count has changed
  // nothing.
  singleModel_->setActive(productCountOnBranch == 1);
  doubleModel_->setActive(productCountOnBranch == 2);
}

void ProductlineBranchCutPoint::OnCut(const ProductAccessor& product) {
  if (sounds_) sounds_->OnCut(product);
}

}  // namespace ladle::world
