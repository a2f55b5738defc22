#pragma once
#include <functional>

#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// The panel that slides in when the player has arrived in the decoration mode, and out when he leaves.
class DecorationTokenUIManager final : public Component {
 public:
  /// Each takes over from a slide that is on its way.
  Tween OpeningAnim() { return SlideTo(openYValue_); }
  Tween ClosingAnim() { return SlideTo(hiddenYValue_); }

 private:
  DESCRIBED(DecorationTokenUIManager);
  void created() override { SetHeight(hiddenYValue_); }
  Tween SlideTo(float y);
  void SetHeight(float y);

  float hiddenYValue_ = 0, openYValue_ = 0;
  Ease animEase_ = Ease::OutQuad;
  float animDuration_ = 0.3f;

  Tween slide_;
};

}  // namespace ladle::world::inline ui
