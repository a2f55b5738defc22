/*
 * Shows how content the guests are as a bar, a face and texts that depend on the range the value
 * falls in. Opening reads the thresholds, lays out the bubbles and starts the face, then
 * subscribes to changes of satisfaction through whileOpen_. A change sets the bar and the result
 * text straight away but gives the face just a new target; update() moves the face on and picks
 * the stage by the value the face has reached. The result text and the stage can therefore stand
 * in different ranges for a while.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "engine/scene/need.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/presentation/hud/satisfaction_face.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/screens/popups/satisfaction_ranges.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// What the popup below is like in one range of satisfaction.
struct SatisfactionMode {
  std::string key;       // of its name
  std::string sideIcon;  // the icon on both sides of the face
  // stage follows the value that the face has reached, result the value last reported.
  Colour stage, result;
  Gauge::Tone tone = Gauge::Tone::Buy;
  DESCRIBED(SatisfactionMode);
};

FIELDS(SatisfactionMode, key, sideIcon, stage, result, tone)

/// How content the guests are, and what comes of it. Numbers follow at once; the face and its mode take their time.
class CustomerSatisfactionPopupUIView final : public UICanvasBase<SatisfactionPopupCanvasData> {
 public:
  void OnInfoButtonClick();
  /// For a button that tries the moods out: as if guests had left who got so much of their order.
  void SetTableEmptied(float successRatio) { system_->OnTableEmptied({successRatio}); }

 private:
  DESCRIBED(CustomerSatisfactionPopupUIView);
  void OnUIOpened(const SatisfactionPopupCanvasData& data) override;
  SatisfactionPopupCanvasData Sample() override { return {{{0.3f, "Angry"}, {0.7f, "Bored"}, {1, "Happy"}}}; }
  void update() override;
  void PlaceBubbles();
  void OnSatisfactionUpdated(float value, Filling how);
  void ShowMode();
  // Ranges past the last mode share it: with three modes, range 5 gives modes_[2]. modes_ needs at
  // least one entry, or at() throws.
  const SatisfactionMode& ModeOf(std::size_t range) const { return modes_.at(std::min(range, modes_.size() - 1)); }

  Ref<ImageView> emojiImage_;
  std::vector<Ref<ImageView>> besideFace_;
  Ref<Box> stage_;
  Ref<FillBar> fillBar_;
  Ref<Object> bubbles_;  // a child for each threshold but the last
  Ref<Label> valueText_, activeText_, resultText_;
  Ref<SatisfactionRanges> ranges_;
  std::vector<SatisfactionMode> modes_;
  std::string resultLow_, resultMiddle_, resultHigh_;

  CustomerSatisfactionSystem* system_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  std::vector<float> thresholds_;
  SatisfactionFace face_;
  // Points into modes_ and is compared by address, so modes_ must not be resized once a mode has
  // been shown. It is null until then.
  const SatisfactionMode* shownMode_ = nullptr;
  WANTS(CustomerSatisfactionPopupUIView, system_, canvases_, screens_);
};

FIELDS_OF(CustomerSatisfactionPopupUIView, CanvasUI, emojiImage_, besideFace_, stage_, fillBar_, bubbles_, valueText_,
          activeText_, resultText_, ranges_, modes_, resultLow_, resultMiddle_, resultHigh_)
METHODS(CustomerSatisfactionPopupUIView, OnInfoButtonClick, SetTableEmptied)

void CustomerSatisfactionPopupUIView::OnUIOpened(const SatisfactionPopupCanvasData& data) {
  using namespace zeph::analytics;
  Signals().fire(
      UIClickAnalyticsEvent{JoinEventName(EventCategory::Visual, EventSubCategory::ClickUI, EventName::Satisfaction),
                            toText(face_.TargetValue(), 1)});
  // Has to come first: the bubbles, the mode and the range lookups below read thresholds_.
  thresholds_ = system_->GetThresholds();
  PlaceBubbles();
  ranges_->Fill();
  face_.Begin(*emojiImage_, data.Emojis, system_->Satisfaction());
  // update() calls this just when the face has advanced, so the first mode is set by hand.
  ShowMode();
  // The bar is put at its value without motion on opening; later reports pass default options
  // instead.
  OnSatisfactionUpdated(system_->Satisfaction(), {.forceInstant = true});
  whileOpen_ += system_->SatisfactionUpdated().add([this](float value) { OnSatisfactionUpdated(value, {}); });
}

// Child i marks thresholds_[i]. With thresholds 0.3, 0.7 and 1, children 0 and 1 stand at 0.3 and
// 0.7, and further children are switched off.
void CustomerSatisfactionPopupUIView::PlaceBubbles() {
  for (std::size_t i = 0; i < bubbles_->children().size(); ++i) {
    Object& bubble = *bubbles_->children()[i];
    // Written as i + 1 < size and not i < size - 1, because the unsigned subtraction would wrap
    // round for an empty list and switch the bubbles on.
    bubble.setActive(i + 1 < thresholds_.size());
    if (i + 1 >= thresholds_.size()) continue;
    need<Rectangle>(bubble).setAnchor({thresholds_[i], 0.5f});
    Ref(bubble.getBelow<Label>())->setKey("Common/percent", {{"0", toText(RoundedPercent(thresholds_[i]))}});
  }
}

void CustomerSatisfactionPopupUIView::OnSatisfactionUpdated(float value, Filling how) {
  face_.SetTarget(value);
  const int percent = SatisfactionPercent(thresholds_, value);
  fillBar_->SetValue(percent, how);
  valueText_->setKey("Common/percent", {{"0", toText(percent)}});

  std::size_t range = SatisfactionRangeOf(thresholds_, value);
  // Not clamped as in ModeOf: the system must supply a value for each range that can occur, or
  // at() throws.
  float pace = system_->GetValues().at(range);
  // Exactly 1 is the neutral pace: 0.8 takes resultLow_, 1 takes resultMiddle_ and 1.2 takes
  // resultHigh_.
  resultText_->setKey(pace < 1 ? resultLow_ : pace > 1 ? resultHigh_ : resultMiddle_, {{"value", toText(pace)}});
  resultText_->setColour(ModeOf(range).result);
  need<Gauge>(fillBar_->object()).setTone(ModeOf(range).tone);
  ranges_->Mark(range);
}

void CustomerSatisfactionPopupUIView::update() {
  if (face_.Advance()) ShowMode();
}

void CustomerSatisfactionPopupUIView::ShowMode() {
  // Uses the face's current value and not its target, so the stage changes when the face gets
  // there.
  const SatisfactionMode& mode = ModeOf(SatisfactionRangeOf(thresholds_, face_.CurrentValue()));
  // Stores the new mode and leaves early if it was shown already, which spares the texts and icons
  // a reset on each step of the face.
  if (std::exchange(shownMode_, &mode) == &mode) return;
  activeText_->setArguments({}, {{"mode", mode.key}});
  stage_->setFill(mode.stage);
  for (auto& image : besideFace_) image->setIcon(mode.sideIcon);
}

void CustomerSatisfactionPopupUIView::OnInfoButtonClick() {
  RequestClose();
  // The data carries no callback, so dismissing the info popup does not bring this one back.
  canvases_->RequestCanvas(screens_->InfoCustomerSatisfactionPopupUIIdentifier(), InfoPopupUIData{});
}

}  // namespace ladle::world::inline ui
