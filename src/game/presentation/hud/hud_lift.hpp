#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world::inline ui {

/// Shows a hidden part of the head-up display above all popups for a moment, so that a reward can be seen landing
/// there. It cannot be touched meanwhile. The part has a CanvasGroup.
class HudLift {
 public:
  ~HudLift() { motion_.kill(); }
  /// It fades in, stays, fades out, and is dropped.
  void Lift(CanvasGroup& part, double fadeSeconds, double staySeconds);
  /// Puts it back as it was, at once.
  void Drop();

 private:
  Ref<CanvasGroup> part_;
  Ref<Canvas> canvas_;
  float alphaBefore_ = 1;
  bool blockedTouches_ = true;
  Tween motion_;
};

}  // namespace ladle::world::inline ui
