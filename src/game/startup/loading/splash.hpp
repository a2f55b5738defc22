#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::inline startup {

/// The program's first picture: the logo grows out of a plain ground. Then both fade, and their object is gone.
class Splash final : public Component {
 public:
  /// The game is there, so it hurries.
  void SessionLoaded() { sequence_.timeScale(2); }

 private:
  DESCRIBED(Splash);
  void created() override;

  Ref<CanvasGroup> background_, logo_;
  float time_ = 0.35f, outTime_ = 0.25f;
  Ease ease_ = Ease::OutBack, outEase_ = Ease::InOutSine;
  Tween sequence_;
};

}  // namespace ladle::inline startup
