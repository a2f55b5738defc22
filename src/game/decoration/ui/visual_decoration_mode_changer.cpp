#include <algorithm>
#include <vector>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// Strokes of paint cross the screen at each switch of the decoration mode, and cover all of it when the mode changes.
class VisualDecorationModeChanger final : public Component {
 public:
  INJECT(VisualDecorationModeChanger, (SignalBus & signals, const DecorationModeUIManager& mode)) {
    mode_ = &mode;
    listening_ = signals.on<DecorationSwitching>([this](const DecorationSwitching& request) {
      if (request.Open) Paint();
    });
  }

 private:
  DESCRIBED(VisualDecorationModeChanger);
  void Paint();
  /// `time` is 1 when the mode changes, and 2 at the end.
  void Show(float time);

  Ref<Object> strokes_;  // its children, which take turns in coming from the left and the right
  float lag_ = 0.35f;    // of the last behind the first
  float rest_ = 0.1f;    // for how long all lie still, before the change and after it

  const DecorationModeUIManager* mode_ = nullptr;
  Tween painting_;
  Subscription listening_;
};

FIELDS(VisualDecorationModeChanger, strokes_, lag_, rest_)

void VisualDecorationModeChanger::Paint() {
  painting_.kill();
  Show(0);
  strokes_->setActive(true);
  painting_ = tweenValue(*this, 0, 2, 2 * mode_->SwitchAnimDuration(), [this](float time) { Show(time); })
                  .ease(Ease::Linear)
                  .onComplete([this] { strokes_->setActive(false); });
}

void VisualDecorationModeChanger::Show(float time) {
  constexpr float length = 1.6f;  // in widths of the screen, so that the round ends lie outside
  auto& strokes = strokes_->children();
  for (std::size_t i = 0; i < strokes.size(); ++i) {
    float late = lag_ * float(i) / float(strokes.size());
    auto way = [&](float start) { return std::clamp((time - start - late) / (1 - rest_ - lag_), 0.f, 1.f); };
    float middle = 0.5f + (way(0) + way(1 + rest_) - 1) * (length + 1) / 2 * (i % 2 ? -1.f : 1.f);
    Rectangle& stroke = need<Rectangle>(*strokes[i]);
    stroke.setAnchors({middle - length / 2, stroke.anchorMin().y}, {middle + length / 2, stroke.anchorMax().y});
  }
}

}  // namespace ladle::world::inline ui
