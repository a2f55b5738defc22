/*
 * Shows satisfaction as a face and as a meter that unrolls for a while when asked. Each change in
 * the system reaches SetTarget, which gives the face its new goal and colours the bar at once. The
 * bar's height instead follows the face's current value, frame by frame, while the meter is on.
 */
#include "game/presentation/hud/customer_satisfaction_ui.hpp"

#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(CustomerSatisfactionUI, emoji_, emojiImage_, emojiMeter_, colorfulBar_, color1_, color2_, color3_,
       meterOpenTime_, animDuration_, finalHeight_)
METHODS(CustomerSatisfactionUI, OpenEmojiMeter)
FIELDS(CustomerSatisfactionViewUI, satisfactionUI_)
METHODS(CustomerSatisfactionViewUI, ButtonClicked)

void CustomerSatisfactionUI::started() {
  SatisfactionFace::Emojis emojis;
  // Pairs each threshold with the emoji of the same index and repeats the last one when names run
  // out: five thresholds and three names use 0, 1, 2, 2, 2. With thresholds but no names, at()
  // throws.
  for (float threshold : system_->GetThresholds())
    emojis.emplace_back(threshold, emoji_.at(std::min(emojis.size(), emoji_.size() - 1)));
  face_.Begin(*emojiImage_, std::move(emojis), system_->Satisfaction());
  SetTarget(system_->Satisfaction());
  listening_ = system_->SatisfactionUpdated().add(this, &CustomerSatisfactionUI::SetTarget);
}

void CustomerSatisfactionUI::SetTarget(float value) {
  face_.SetTarget(value);
  // The lower half of the range blends the first two colours, the upper half the last two. A value
  // of 0.25 gives t = 0.5, midway between the first and second; 0.75 gives 1.5, midway between the
  // second and third.
  float t = std::clamp(value * 2, 0.f, 2.f);
  colorfulBar_->setFill(t < 1 ? mix(color1_, color2_, t) : mix(color2_, color3_, t - 1));
}

void CustomerSatisfactionUI::update() {
  if (face_.Advance() && emojiMeter_->isOn()) ShowMeter();
}

void CustomerSatisfactionUI::ShowMeter() {
  need<Rectangle>(colorfulBar_->object()).setAnchors({0, 0}, {1, std::clamp(face_.CurrentValue(), 0.f, 1.f)});
}

Task<> CustomerSatisfactionUI::Peek() {
  // A call during a running peek ends here, so two never animate the height at once. The flag
  // falls only after the meter has rolled up.
  if (std::exchange(isPeeking_, true)) co_return;
  emojiMeter_->setActive(true);
  Unroll(0, finalHeight_).ease(Ease::OutBack);
  // Catches up with changes made while the meter was off, when update leaves the bar alone.
  ShowMeter();
  co_await seconds(meterOpenTime_);
  Unroll(finalHeight_, 0).ease(Ease::InQuad);
  co_await seconds(animDuration_);
  emojiMeter_->setActive(false);
  isPeeking_ = false;
}

/// What stands below it in its column makes room.
Tween CustomerSatisfactionUI::Unroll(float from, float to) {
  return tweenValue(*this, from, to, animDuration_, [meter = Ref(Rectangle::of(*emojiMeter_))](float height) {
    meter->setSizeDelta({meter->sizeDelta().x, height});
  });
}

void CustomerSatisfactionViewUI::ButtonClicked() {
  canvases_->RequestCanvas(screens_->CustomerSatisfactionUIIdentifier(),
                           SatisfactionPopupCanvasData{satisfactionUI_->GetEmojis()});
}

}  // namespace ladle::world::inline ui
