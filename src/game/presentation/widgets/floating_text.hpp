#pragma once
#include <optional>

#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui/graphic.hpp"

namespace ladle::world::inline ui {

/// Lets the Label beside it rise and fade, with a CanvasGroup there too. Its object is off in between. It stands before
/// the Label, since it paints a ground on which that can be read over anything.
class FloatingText final : public Graphic {
 public:
  FloatingText() { catchesTouches_ = false; }
  /// One that is on its way begins anew.
  void Float();
  Label& Text() const;
  void paint(Painter& painter, const Rect& room) override;

 private:
  DESCRIBED(FloatingText);
  float rise_ = 60, duration_ = 2.5f;
  Ease ease_ = Ease::OutSine;

  std::optional<float> originalLocalY_;
  Tween tweener_;
};

}  // namespace ladle::world::inline ui
