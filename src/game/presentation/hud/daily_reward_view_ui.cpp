/*
 * Runs the daily reward button: a countdown while the player waits, and a ready look once the
 * claim time has come. started launches CountDown, which compares the claim time with the clock
 * twice a second and calls ShowReady when the answer changes. A click asks for the daily reward
 * canvas and passes on the places that the rewards fly to, whether or not the reward is ready.
 */
#include <string>

#include "engine/scene/component.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/rewards/daily_reward_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/hud/exclamations.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/describe.hpp"
#include "kernel/loop.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// Counts down to the next daily reward, and calls when it is ready.
class DailyRewardViewUI final : public Component {
 public:
  void ButtonClicked();

 private:
  DESCRIBED(DailyRewardViewUI);
  void started() override;
  Task<> CountDown();
  void ShowReady(bool isReady);

  Ref<Box> face_, tag_;
  Ref<ExclamationAnimation> exclamation_;
  Ref<Object> buttonBgParticle_;
  Ref<Label> countdownText_;
  int maxTimeElementCount_ = 2;
  std::string readyTextKey_;
  // Where the rewards fly to
  Ref<Rectangle> decotPos_;
  Ref<CanvasGroup> bottomCanvas_, tickets_;

  DailyRewardAccessor* rewards_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  WANTS(DailyRewardViewUI, rewards_, times_, canvases_, screens_);
};

FIELDS(DailyRewardViewUI, face_, tag_, exclamation_, buttonBgParticle_, countdownText_, maxTimeElementCount_,
       readyTextKey_, decotPos_, bottomCanvas_, tickets_)
METHODS(DailyRewardViewUI, ButtonClicked)

void DailyRewardViewUI::started() {
  CountDown().forget();
}

/// Reads the calendar each time, as the popup does: the player may set his clock.
Task<> DailyRewardViewUI::CountDown() {
  // wasReady starts out empty, which equals neither true nor false, so the first pass always sets
  // the look. Later passes do so only on a change. The wait comes after each pass, so the first is
  // not delayed.
  for (std::optional<bool> wasReady;; co_await seconds(0.5, TimeKind::Real)) {
    const auto left = rewards_->GetNextClaimTime() - Loop::current().clock().utc();
    // Exactly zero counts as ready, and so does a claim time that has passed.
    const bool isReady = left <= left.zero();
    if (std::exchange(wasReady, isReady) != isReady) ShowReady(isReady);
    // Rounded up to whole seconds, so 0.3 seconds left is passed on as 1, and the countdown never
    // reads zero before the reward is ready.
    if (!isReady)
      countdownText_->setText(
          times_->ConvertToStringAnchoredToMax(std::chrono::ceil<std::chrono::seconds>(left), maxTimeElementCount_));
  }
}

void DailyRewardViewUI::ShowReady(bool isReady) {
  face_->setStyle(isReady ? Box::Style::Claim : Box::Style::Plain);
  tag_->setFill(Colour::parse(isReady ? "#74CF46" : "#4A2B3F"));
  exclamation_->Show(isReady);
  buttonBgParticle_->setActive(isReady);
  // Nothing is written for the other case, because CountDown sets the remaining time right after
  // this call.
  if (isReady) countdownText_->setKey(readyTextKey_);
}

void DailyRewardViewUI::ButtonClicked() {
  canvases_->RequestCanvas(screens_->DailyRewardUIIdentifier(),
                           DailyRewardCanvasData{decotPos_, bottomCanvas_, tickets_});
}

}  // namespace ladle::world::inline ui
