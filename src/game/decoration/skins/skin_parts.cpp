/*
 * Moves one table's anchor points to where another table has them, and plays skeleton animations
 * by name. The copy pairs the points by their place in the array from Anchors, so a point added
 * there is followed without further changes.
 */
#include "game/decoration/skins/skin_parts.hpp"

#include "engine/motion/animator.hpp"

namespace ladle::world::inline decorations {

FIELDS(QuorTableTransformSet, waiterPoint_, entry_, chair1_, chair2_, platePoint_, platePoint1_, platePoint2_,
       animator_)
FIELDS(CustomizationSkeletonAnimationGetter, skeletonAnimation_, spineUnlock_)

Animator* QuorTableTransformSet::GetAnimator() const {
  return animator_.get();
}

// Entries are null for points that the prefab leaves out, so callers have to check each one.
std::array<zeph::ListenableTransform*, 7> QuorTableTransformSet::Anchors() const {
  return {waiterPoint_.get(), entry_.get(),       chair1_.get(),     chair2_.get(),
          platePoint_.get(),  platePoint1_.get(), platePoint2_.get()};
}

void QuorTableTransformSet::UpdateTransforms(const QuorDecorationTransformSet& other) {
  auto* table = dynamic_cast<const QuorTableTransformSet*>(&other);
  if (!table) return;
  auto own = Anchors(), given = table->Anchors();
  // Positions are all set before the first rotation. A point missing on either side is skipped,
  // and the own one stays where it was.
  for (std::size_t i = 0; i < own.size(); ++i)
    if (own[i] && given[i]) own[i]->UpdatePosition(given[i]->Position());
  for (std::size_t i = 0; i < own.size(); ++i)
    if (own[i] && given[i]) own[i]->UpdateRotation(given[i]->Rotation());
}

void CustomizationSkeletonAnimationGetter::SetActive(bool isActive) {
  skeletonAnimation_->setEnabled(isActive);
}

void CustomizationSkeletonAnimationGetter::Play(const std::string& animationName) {
  // Switches the skeleton on first, so this also works after SetActive(false). Clearing then keeps
  // the new animation from queueing behind earlier ones.
  SetActive(true);
  skeletonAnimation_->clear();
  skeletonAnimation_->add(animationName, false);
}

void CustomizationSkeletonAnimationGetter::DeactivateSkeletonUnlock() {
  if (spineUnlock_) spineUnlock_->setActive(false);
}

}  // namespace ladle::world::inline decorations
