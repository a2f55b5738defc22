/*
 * Switches the markers of a world between hidden and shown from one button. ChangeSpotIndicators
 * starts Switch, which waits for the markers to close when it hides them, then lets Show swap the
 * caption and fade the picture, and at last tells the mode through SetFocus. A change of the
 * mode's visibility goes to Reset, which drops a running Switch and returns to the shown state.
 */
#include <string>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/ui/decoration_spot_ui_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// Puts all markers aside, for a free look at the restaurant, and brings them back.
class DecorationStopToggle final : public Component {
 public:
  INJECT(DecorationStopToggle, (DecorationModeUIManager & mode, DecorationSpotUIManager* markers)) {
    mode_ = &mode;
    markers_ = markers;
    listening_ += mode.RegisterToVisibilityChange([this](bool) { Reset(); });
    listening_ += mode.SubscribeToFocusChanged([this](bool focus) {
      if (!focus && isHidden_) Show(false);  // somebody else has brought them back
    });
  }
  void ChangeSpotIndicators() {
    // Taking the flag with std::exchange makes presses during a running Switch do nothing; the end
    // of Switch or Reset gives it back.
    if (markers_ && std::exchange(isInteractable_, false)) Switch(!isHidden_, steps_.token()).forget();
  }

 private:
  DESCRIBED(DecorationStopToggle);
  void Reset();
  Task<> Switch(bool hides, CancelToken token);
  void Show(bool isHidden);

  Ref<ImageView> colorfulDecoration_;  // what "hide" shows and "show" does not
  Ref<Label> text_;
  std::string hideKey_, showKey_;
  float fadeDuration_ = 0.2f;
  Ease fadeEase_ = Ease::OutQuad;

  DecorationModeUIManager* mode_ = nullptr;
  DecorationSpotUIManager* markers_ = nullptr;
  bool isInteractable_ = true, isHidden_ = false;
  Tween fading_;
  CancelSource steps_;
  Subscriptions listening_;
};

FIELDS(DecorationStopToggle, colorfulDecoration_, text_, hideKey_, showKey_, fadeDuration_, fadeEase_)
METHODS(DecorationStopToggle, ChangeSpotIndicators)

void DecorationStopToggle::Reset() {
  steps_.cancel();
  // A cancelled source would stop the next Switch too, so a fresh one takes its place.
  steps_ = {};
  isInteractable_ = true;
  Show(false);
}

Task<> DecorationStopToggle::Switch(bool hides, CancelToken token) {
  if (hides) co_await markers_->CloseAllAnimated(token);
  // Sets isHidden_ before SetFocus(false) below, so the focus listener does not take this for a
  // change from elsewhere.
  Show(hides);
  // With 0.2 seconds the waits are 0.16 and 0.03, so the button answers again just before the fade
  // ends.
  co_await seconds(fadeDuration_ * 0.8, token);
  mode_->SetFocus(hides);
  co_await seconds(fadeDuration_ * 0.15, token);
  isInteractable_ = true;
}

void DecorationStopToggle::Show(bool isHidden) {
  isHidden_ = isHidden;
  text_->setKey(isHidden ? showKey_ : hideKey_);
  auto fade = [this](float alpha) { colorfulDecoration_->setTint({1, 1, 1, alpha}); };
  fading_.kill();
  fading_ = tweenValue(*this, colorfulDecoration_->tint().a, isHidden ? 0 : 1, fadeDuration_, fade).ease(fadeEase_);
}

}  // namespace ladle::world::inline ui
