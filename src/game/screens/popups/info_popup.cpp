/*
 * Serves several explanations with one class by filling just those parts that the prefab names.
 * Opening handles the manager texts and the satisfaction ranges if present, then fades the groups
 * in. Dismissing closes the canvases and afterwards runs the callback from the opening data, if
 * there is one, which lets the caller return to its own screen.
 */
#include <string>
#include <vector>

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/screens/popups/satisfaction_ranges.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// Stands in for a screen to explain it. Each explanation is a prefab of its own that extends parts/information.json,
/// and names the parts that are to be filled in, if it has any.
class InfoPopupUIView final : public UICanvasBase<InfoPopupUIData> {
 public:
  INJECT(InfoPopupUIView, (const OfflineEarningAccessor& earnings, Named<int, "ManagerOfflineImpactTime"> managerHours,
                           const IVisualAccessor& visuals, IUICanvasManager& canvases)) {
    earnings_ = &earnings;
    managerOfflineImpactTime_ = managerHours;
    visuals_ = &visuals;
    canvases_ = &canvases;
  }

 private:
  DESCRIBED(InfoPopupUIView);
  void OnUIOpened(const InfoPopupUIData& data) override;
  InfoPopupUIData Sample() override { return {}; }
  void OnDismissed() override;
  void SetManagerTexts();
  void Animate();

  bool isAnimated_ = true;
  std::vector<Ref<CanvasGroup>> canvasGroups_;  // fade in one after the other
  float startTime_ = 0.25f, fadeTime_ = 0.25f;
  Ease fadeEase_ = Ease::OutSine;
  Ref<ImageView> managerIcon_;
  Ref<Label> firstText_, secondText_;  // the hours of earning without a manager, and with one
  Ref<SatisfactionRanges> ranges_;

  const OfflineEarningAccessor* earnings_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  int managerOfflineImpactTime_ = 0;
  InfoPopupUIData data_;
  Tween sequence_;
};

FIELDS_OF(InfoPopupUIView, CanvasUI, isAnimated_, canvasGroups_, startTime_, fadeTime_, fadeEase_, managerIcon_,
          firstText_, secondText_, ranges_)

void InfoPopupUIView::OnUIOpened(const InfoPopupUIData& data) {
  // Kept because the way back is needed at dismissal.
  data_ = data;
  // The icon stands for the whole manager section: a prefab that names it must name both labels
  // too, since SetManagerTexts uses them without asking.
  if (managerIcon_) SetManagerTexts();
  if (ranges_) ranges_->Fill();
  if (isAnimated_) Animate();
}

void InfoPopupUIView::SetManagerTexts() {
  managerIcon_->setIcon(visuals_->GetManagerIconAddress());
  firstText_->setArguments({{"amount", toText(earnings_->MaximumLevelOfflineEarningTime())}});
  secondText_->setArguments({{"amount", toText(managerOfflineImpactTime_)}});
}

void InfoPopupUIView::Animate() {
  // Ends a fade from an earlier opening, or two sequences would drive the same groups.
  sequence_.kill();
  Sequence sequence(*this);
  sequence.wait(startTime_);
  for (const Ref<CanvasGroup>& group : canvasGroups_) {
    // Runs while the sequence is being built, so the groups are hidden from the start and not just
    // when their turn comes. With both times at 0.25, the third group starts to fade after 0.75
    // seconds.
    group->setAlpha(0);
    // The reference is captured by value because the tween runs long after this loop has ended.
    sequence.append(
        tweenValue(*this, 0, 1, fadeTime_, [group](float alpha) { group->setAlpha(alpha); }).ease(fadeEase_));
  }
  sequence_ = sequence.play(scene());
}

void InfoPopupUIView::OnDismissed() {
  canvases_->CloseAllCanvases(true);
  // Comes after the closing, which would otherwise take the reopened screen down too. The callback
  // is copied first, so it does not depend on data_ while it runs.
  if (auto openPrevious = data_.OpenPreviousCanvas) openPrevious();
}

}  // namespace ladle::world::inline ui
