#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/space/space.hpp"
#include "game/tutorials/framework/pointer_settings.hpp"
#include "kernel/colour.hpp"

namespace ladle {
ENUM(Repeat, Restart, BackAndForth, OnAndOn)
}

/// The pointing hand and its ways to move. It is drawn pointing up.
namespace ladle::world::pointing {

/// Moves its own object, which lies below the Pointer.
class PointerAnimationMono : public Component {
 public:
  PointerAnimation TargetAnimationEnum() const { return targetEnum_; }
  virtual void StartAnimation() = 0;
  virtual void EndAnimation() = 0;

 protected:
  DESCRIBED(PointerAnimationMono);
  Tween motion_;

 private:
  PointerAnimation targetEnum_ = PointerAnimation::Static;
};

/// Pokes back and forth.
class PointAnimation final : public PointerAnimationMono {
 public:
  void StartAnimation() override;
  void EndAnimation() override;

 private:
  DESCRIBED(PointAnimation);
  void Place(float height, float scale);

  float forwardOffset_ = 0, backwardsOffset_ = 0, backScale_ = 1, forwardScale_ = 1, loopTime_ = 0.5f;
  Ease loopEase_ = Ease::InOutSine;
};

struct KeyframeData {
  float time = 0;  // the first is at 0, whatever it says
  glm::vec2 position{0, 0}, targetScale{1, 1};
  float rotation = 0, alpha = 1;
  Ease ease = Ease::InOutSine;  // of the way here
  DESCRIBED(KeyframeData);
};

/// Moves an ImageView through keyframes.
class GeneralPointerAnimation final : public PointerAnimationMono {
 public:
  void StartAnimation() override;
  void EndAnimation() override;

 private:
  DESCRIBED(GeneralPointerAnimation);
  void created() override;
  void Show(const KeyframeData& from, const KeyframeData& to, float share);

  std::vector<KeyframeData> keyframes_;
  bool looping_ = false;
  int loopCount_ = -1;  // for ever
  Repeat loopType_ = Repeat::Restart;

  Ref<ImageView> image_;
  Pose rest_;
  Colour restColour_;
};

class Pointer final : public Component {
 public:
  void SetPosition(glm::vec2 position);
  void SetPivot(glm::vec2 pivot);
  /// In multiples of its own.
  void SetSize(float size);
  glm::vec2 Size() const;
  /// It stands still where it has no such animation.
  void SetAnimationState(PointerAnimation animation);
  void Clear();
  /// Degrees, counterclockwise.
  void SetRotation(float angle);
  void SetDirection(PointDirection direction);

 private:
  DESCRIBED(Pointer);
  Rectangle& Room() const;

  Ref<Rectangle> rotationRect_;
  glm::vec2 defaultSize_{100, 100};
  Ref<PointerAnimationMono> lastAnimation_;
};

}  // namespace ladle::world::pointing
