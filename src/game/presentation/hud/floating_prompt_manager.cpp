#include <cmath>

#include "engine/motion/object_tweens.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/describe.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// Lets a text rise and fade that asks the player to go online.
class InGameUIFloatingPromptManager final : public Component {
 public:
  /// One that is on its way begins anew.
  void ActivateConnectToInternetText();

 private:
  DESCRIBED(InGameUIFloatingPromptManager);
  void created() override;

  Ref<CanvasGroup> connectToInternetText_;
  float connectToInternetFloatDuration_ = 2, connectToInternetFloatHeight_ = 0;  // where it ends
  Ease connectToInternetFloatEase_ = Ease::InCubic;

  SignalBus* signals_ = nullptr;
  float textOriginalLocalY_ = 0;
  Tween tweener_;
  Subscription listening_;
  WANTS(InGameUIFloatingPromptManager, signals_);
};

FIELDS(InGameUIFloatingPromptManager, connectToInternetText_, connectToInternetFloatDuration_,
       connectToInternetFloatHeight_, connectToInternetFloatEase_)

void InGameUIFloatingPromptManager::created() {
  textOriginalLocalY_ = need<Rectangle>(connectToInternetText_->object()).anchoredPosition().y;
  listening_ = signals_->on<NoInternetPromptRequiredEvent>([this](auto&) { ActivateConnectToInternetText(); });
}

void InGameUIFloatingPromptManager::ActivateConnectToInternetText() {
  auto show = [this](float way) {
    Rectangle& text = need<Rectangle>(connectToInternetText_->object());
    text.setAnchoredPosition(
        {text.anchoredPosition().x, std::lerp(textOriginalLocalY_, connectToInternetFloatHeight_, way)});
    connectToInternetText_->setAlpha(1 - way);
  };
  tweener_.kill();
  show(0);
  tweener_ = tweenValue(*this, 0, 1, connectToInternetFloatDuration_, show).ease(connectToInternetFloatEase_);
}

}  // namespace ladle::world::inline ui
