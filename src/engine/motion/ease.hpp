#pragma once
#include <functional>
#include <vector>

#include "kernel/describe.hpp"

namespace ladle {

/// How a change spreads over its time.
enum class Ease {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InBack,
  OutBack,
  InOutBack,
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
  Flash,
  InFlash,
  OutFlash,  // there and back again
};
ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InBack,
     OutBack, InOutBack, InElastic, OutElastic, InOutElastic, InBounce, OutBounce, InOutBounce, Flash, InFlash,
     OutFlash)

/// Progress after `t` of the time, both 0 to 1; some go beyond on the way.
float ease(Ease ease, float t);

/// A curve drawn by hand: values at times, with slopes. Before the first and after the last key it stays level. In data
/// it is one of these:
///
///   0.5                             the same everywhere
///   "OutBack"                       an ease, from 0 to 1
///   [[0, 0], [0.3, 1], [1, 0]]      straight lines through [time, value]
///   [[0, 0, 0, 2], [1, 1, 0, 0]]    bent ones through [time, value, slope before, slope after]
struct Curve {
  struct Key {
    float time = 0, value = 0;
    float in = 0, out = 0;  // slopes
  };
  std::vector<Key> keys;
  float at(float time) const;

  static Curve level(float value) { return {{{0, value}}}; }
  static Curve of(Ease ease);
  void toNode(JsonNode& node) const;
  /// Throws when it is none of the above, or the times do not rise.
  void fromNode(const JsonNode& node);
};

/// A named ease, a drawn curve or a function: whatever shapes a tween.
class Easing {
 public:
  Easing(Ease ease = Ease::OutQuad) : ease_(ease) {}
  Easing(Curve curve) : shape_([curve = std::move(curve)](float t) { return curve.at(t); }) {}
  Easing(std::function<float(float)> shape) : shape_(std::move(shape)) {}
  float operator()(float t) const { return shape_ ? shape_(t) : ease(ease_, t); }

 private:
  Ease ease_ = Ease::Linear;
  std::function<float(float)> shape_;
};

/// Follows a moving target smoothly, without overshooting; `velocity` is kept by the caller between calls.
float smoothDamp(float current, float target, float& velocity, float seconds, float delta);

}  // namespace ladle
