#pragma once
#include <optional>

#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle::world {

/// The motions that signs are made of. Each moves the component's own object, and belongs into a sequence.
class TweenedWorldUISandbox : public Component {
 protected:
  Tween ScaleUpTween();
  Tween ScaleDownTween();
  Tween CustomerScaleUpTween();
  Tween CustomerScaleDownTween();
  Tween NegativeShakeTween(double duration);
  Tween PositivePulseTween(int loops);
  Tween StableDurationTween(double duration);
  Tween FloatUp(float height, double duration);

  // These go on until they are killed.
  Tween PositiveYoyoLoopTween();
  Tween UnlockableUIArrowTween();
  Tween StableLoopTween();
};

/// A sign that comes, stays and goes. Its panel is switched off between two showings, and costs nothing then.
class IconedWorldUIBase : public TweenedWorldUISandbox {
 public:
  /// Ends a showing that is under way first.
  void ShowIcon();
  /// Hides it at once.
  void StopUI();

 protected:
  DESCRIBED(IconedWorldUIBase);
  void created() override;

  virtual Tween OpeningAnim() { return {}; }
  virtual Tween OpenAnim() = 0;
  virtual Tween ClosingAnim() { return {}; }

 private:
  Task<> DelayedClose();

  Ref<Object> panel_;
  bool customer_ = false;  // no motion: it just stays for openDuration
  float openDuration_ = 2;

  Tween sequence_;
  std::optional<glm::vec3> home_;  // a motion that is cut short must not shift the next one
};

}  // namespace ladle::world
