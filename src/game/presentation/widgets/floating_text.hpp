#pragma once
#include <optional>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"

namespace ladle::world::inline ui {

/// Lets the Label beside it rise and fade, with a CanvasGroup there too. Its object is off in between.
class FloatingText final : public Component {
 public:
  /// One that is on its way begins anew.
  void Float();
  Label& Text() const;

 private:
  DESCRIBED(FloatingText);
  float rise_ = 60, duration_ = 1.5f;
  Ease ease_ = Ease::OutSine;

  std::optional<float> originalLocalY_;
  Tween tweener_;
};

}  // namespace ladle::world::inline ui
