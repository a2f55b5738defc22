#pragma once
#include <functional>
#include <vector>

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

/// Progress after `t` of the time, both 0 to 1; some go beyond on the way.
float ease(Ease ease, float t);

/// A curve drawn by hand: values at times, with slopes. Before the first and after the last key it stays level.
struct Curve {
  struct Key {
    float time = 0, value = 0;
    float in = 0, out = 0;  // slopes
  };
  std::vector<Key> keys;
  float at(float time) const;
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
