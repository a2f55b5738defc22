#include "game/presentation/hud/customer_satisfaction_ui.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/box.hpp"
#include "engine/ui/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(CustomerSatisfactionUI, emoji_, emojiImage_, emojiMeter_, colorfulBar_, color1_, color2_, color3_,
       meterOpenTime_, animDuration_, finalHeight_)
METHODS(CustomerSatisfactionUI, OpenEmojiMeter)
FIELDS(CustomerSatisfactionViewUI, satisfactionUI_)
METHODS(CustomerSatisfactionViewUI, ButtonClicked)

void CustomerSatisfactionUI::Inject(CustomerSatisfactionSystem& system) {
  system_ = &system;
}

void CustomerSatisfactionUI::started() {
  for (float threshold : system_->GetThresholds()) emojis_.emplace_back(threshold, "");
  for (std::size_t i = 0; i < emojis_.size() && !emoji_.empty(); ++i)
    emojis_[i].second = emoji_[std::min(i, emoji_.size() - 1)];
  SetTarget(currentValue_ = system_->Satisfaction());
  Show();
  listening_ = system_->SatisfactionUpdated().add(this, &CustomerSatisfactionUI::SetTarget);
}

void CustomerSatisfactionUI::SetTarget(float value) {
  targetValue_ = value;
  float t = std::clamp(value * 2, 0.f, 2.f);
  colorfulBar_->setFill(t < 1 ? mix(color1_, color2_, t) : mix(color2_, color3_, t - 1));
}

void CustomerSatisfactionUI::update() {
  if (currentValue_ == targetValue_) return;
  currentValue_ = smoothDamp(currentValue_, targetValue_, valueVelocity_, 1, float(Loop::current().clock().delta()));
  if (std::abs(currentValue_ - targetValue_) < 1e-4f) currentValue_ = targetValue_;
  Show();
}

void CustomerSatisfactionUI::Show() {
  if (emojiMeter_->isOn())
    Rectangle::of(colorfulBar_->object())->setAnchors({0, 0}, {1, std::clamp(currentValue_, 0.f, 1.f)});
  if (emojis_.empty()) return;
  auto face = std::ranges::find_if(emojis_, [this](auto& one) { return one.first >= currentValue_; });
  const std::string& icon = (face == emojis_.end() ? emojis_.back() : *face).second;
  if (icon == emojiImage_->icon()) return;
  bool isFirst = emojiImage_->icon().empty();
  emojiImage_->setIcon(icon);
  if (isFirst) return;
  KillTweens(emojiImage_->object());
  emojiImage_->object().setLocalScale({1, 1, 1});
  punchScale(emojiImage_->object(), glm::vec3(0.5f), 0.5);
}

Task<> CustomerSatisfactionUI::Peek() {
  if (std::exchange(isPeeking_, true)) co_return;
  emojiMeter_->setActive(true);
  Unroll(0, finalHeight_).ease(Ease::OutBack);
  Show();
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

void CustomerSatisfactionViewUI::Inject(IUICanvasManager& canvases, const CanvasUIsAccessor& screens) {
  canvases_ = &canvases;
  screens_ = &screens;
}

void CustomerSatisfactionViewUI::ButtonClicked() {
  canvases_->RequestCanvas(screens_->CustomerSatisfactionUIIdentifier(),
                           SatisfactionPopupCanvasData{satisfactionUI_->GetEmojis()});
}

}  // namespace ladle::world::inline ui
