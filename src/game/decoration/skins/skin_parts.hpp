#pragma once
#include <array>

#include "engine/forward.hpp"
#include "engine/motion/animation_queue.hpp"
#include "engine/scene/object.hpp"
#include "foundation/scenes/listenable_transform.hpp"

/// What the root of a skin's prefab may have.
namespace ladle::world::inline decorations {

/// The places on a piece of furniture. The spot has a set of its own, which follows that of the skin.
class QuorDecorationTransformSet : public Component {
 public:
  /// There may be none.
  virtual Animator* GetAnimator() const = 0;
  /// A set of another kind is passed over.
  virtual void UpdateTransforms(const QuorDecorationTransformSet& other) = 0;
};

class QuorTableTransformSet final : public QuorDecorationTransformSet {
 public:
  Animator* GetAnimator() const override;
  void UpdateTransforms(const QuorDecorationTransformSet& other) override;

 private:
  DESCRIBED(QuorTableTransformSet);
  std::array<zeph::ListenableTransform*, 7> Anchors() const;

  Ref<zeph::ListenableTransform> waiterPoint_, entry_, chair1_, chair2_, platePoint_, platePoint1_, platePoint2_;
  Ref<Animator> animator_;
};

/// For a skin that plays animations by name.
class CustomizationSkeletonAnimationGetter final : public Component {
 public:
  void SetActive(bool isActive);
  void Play(const std::string& animationName);
  void DeactivateSkeletonUnlock();

 private:
  DESCRIBED(CustomizationSkeletonAnimationGetter);
  Ref<AnimationQueue> skeletonAnimation_;
  Ref<Object> spineUnlock_;  // the effect with which it appears
};

}  // namespace ladle::world::inline decorations
