#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "game/agents/forward.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

/// Base of every character that walks. Its object has a Movement.
class Agent : public Component {
 public:
  /// Reached in so many seconds.
  void SetSpeed(float speed, float time);
  Movement& GetMovement() const;

 protected:
  DESCRIBED(Agent);
  /// In place of created().
  virtual void OnAwake() {}
  /// So that those who stand about don't all breathe together.
  void RandomizeIdleOffset(AnimatorManager& animations);
  Random& GetRandom() const { return *random_; }

 private:
  void created() final { OnAwake(); }

  std::string idleOffsetParameterName_ = "IdleOffset";
  float maxIdleOffsetValue_ = 1;
  Random* random_ = nullptr;
  WANTS(Agent, random_);
};

/// A character of one person, as all the staff are. While a boost speeds him up he glows.
class SingleAgent : public Agent {
 public:
  /// The one named, or else the one on his object.
  AnimatorManager& GetAnimatorManager();
  void RandomizeIdleAnimation() { RandomizeIdleOffset(GetAnimatorManager()); }

  /// Pulses until it is ended, and then fades.
  void StartBoostLook();
  void EndBoostLook();

 protected:
  DESCRIBED(SingleAgent);
  void OnAwake() override { RandomizeIdleAnimation(); }

 private:
  void TweenBoostSetter(float x);
  void TweenOriginalSetter(float x);
  void Glow(float share, float opacity);

  Ref<AnimatorManager> animatorManager_;
  std::vector<Ref<MeshView>> renderers_;  // none: all that he consists of when he first glows
  Colour originalColor_, boostColor_{0.79f, 0.65f, 1, 1};
  float originalOpacity_ = 0, boostBeginOpacity_ = 0.1f, boostOpacity_ = 0.35f;
  float loopDuration_ = 0.5f;
  Ease easyType_ = Ease::InOutSine;
  Tween tweener_;
};

}  // namespace ladle::world
