/*
 * Runs the skip button on a timer: it swaps one face for a gem and an advertisement button and
 * back, and shortens the timer when either is used. Setup starts a run, ChangeTimeLeft feeds it
 * the remaining seconds, from which cost and labels are worked out, and ResetButtons ends it. Two
 * cancel sources keep the waits apart: run_ belongs to the timer, opening_ to one unfolding of the
 * two buttons. Taps arrive through a small clickable class at the end, which passes them up to the
 * button above it.
 */
#include "game/production/unlocks/pass_unlock_timer_button.hpp"

#include <algorithm>
#include <cmath>

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/economy/unlocks/unlock_timer_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/cells/disableable_button.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::world {

FIELDS_OF(PassUnlockTimerButtonWorldUI, UIOpenerMono, gemButton_, adButton_, currencyAmountText_, adText_,
          adGemButtonsObject_, passButtonObject_, closeDuration_, openDuration_, remainOpenDuration_, closeAfterAWhile_)

float AdCutSeconds(float rateInSeconds, int secondsLeft) {
  // The limits scale with the rate. At 600 seconds, a wait below 2400 is cut by 600, one below
  // 14400 by 1200, and a longer one by 2400. A wait of exactly 2400 already gets the double cut.
  float left = float(secondsLeft);
  return rateInSeconds * (left < 4 * rateInSeconds ? 1 : left < 24 * rateInSeconds ? 2 : 4);
}

void PassUnlockTimerButtonWorldUI::Inject(zeph::IAdManager& ads, IPersistentTimelineEventManipulator& timeline,
                                          EconomyContextAccessor& economy, const CurrencyDefinitionAccessor& currencies,
                                          const UnlockTimerAccessor& timers, SignalBus& signals,
                                          ICameraRegistry& camera, IDataSaveSystem& saves) {
  ads_ = &ads;
  saves_ = &saves;
  timeline_ = &timeline;
  gems_ = &economy.Get(currencies.GetDefinedCurrency(DefinedCurrency::HardCurrency));
  timers_ = &timers;
  signals_ = &signals;
  camera_ = &camera;
}

// The timer

void PassUnlockTimerButtonWorldUI::Setup(const EventInfo& timer, int timeLeftInSeconds) {
  timer_ = timer;
  initialTimeLeft_ = timeLeftInSeconds;
  isRunning_ = true;
  // ResetButtons cancels the source of the run before, so each run needs a new one for WatchVideo
  // to take its token from.
  run_ = {};
  // Comes before the subscription, whose callback compares the balance with the gemCost_ set here.
  ChangeTimeLeft(timeLeftInSeconds);
  balance_ = gems_->RegisterToDataChange([this](auto&) { UpdateGemButton(); });
}

void PassUnlockTimerButtonWorldUI::ChangeTimeLeft(int timeLeftInSeconds) {
  timeLeft_ = timeLeftInSeconds;
  // The price follows the time left, so it is worked out again on each change, together with
  // whether the player can pay it.
  gemCost_ = timers_->GetTimerCompleteCostInHardCurrency(timeLeft_);
  currencyAmountText_->setText(std::to_string(gemCost_));
  UpdateGemButton();
  // While the two buttons are hidden the advertisement's label may go stale; SetAdGemButtonsActive
  // refreshes it before they show.
  if (adGemButtonsObject_->isOn()) UpdateAdButton();
}

void PassUnlockTimerButtonWorldUI::UpdateGemButton() {
  if (gemButton_) gemButton_->SetVisualsEnabled(gems_->CanAffordPurchase(zeph::BigNum(gemCost_)));
}

float PassUnlockTimerButtonWorldUI::AdCut() const {
  // The rate is in minutes, AdCutSeconds wants seconds: a rate of 10 goes in as 600.
  return AdCutSeconds(timers_->AdTimerReductionRate() * 60, timeLeft_);
}

void PassUnlockTimerButtonWorldUI::UpdateAdButton() {
  adButton_->SetVisualsEnabled(ads_->IsRewardedReady());
  // A cut that covers the rest is announced as finishing, not in minutes. At a rate of 10, 500
  // seconds left are fewer than the cut of 600, so the text says finish; 3000 seconds left give a
  // cut of 1200 and the text 20.
  if (AdCut() >= float(timeLeft_))
    adText_->setKey("Common/skipFinish");
  else
    adText_->setKey("Common/skipMinutes", {{"0", std::to_string(std::lrint(AdCut() / 60))}});
}

void PassUnlockTimerButtonWorldUI::ResetButtons() {
  isRunning_ = false;
  // An advertisement that is still on the screen cannot be called back, but its reward is dropped
  // when WatchVideo finds the token cancelled. isWatching_ stays set until then.
  run_.cancel();
  opening_.cancel();
  // The swap has to be stopped before the faces are put back, or its later steps would switch and
  // scale them again.
  swap_.kill();
  balance_.end();
  cameraMove_.end();
  adGemButtonsObject_->setActive(false);
  passButtonObject_->setActive(true);
  passButtonObject_->setLocalScale(glm::vec3(1));
}

// One button or two

void PassUnlockTimerButtonWorldUI::SetAdGemButtonsActive() {
  UpdateAdButton();
  Swap(*passButtonObject_, *adGemButtonsObject_);
  // Ends the wait of an earlier unfolding, which would otherwise fold these buttons up too soon.
  opening_.cancel();
  opening_ = {};
  StayOpen(opening_.token()).forget();
}

Task<> PassUnlockTimerButtonWorldUI::StayOpen(CancelToken token) {
  // Waits for the swap to end, 0.3 seconds by default, before it listens to the camera, so that a
  // move during the animation does not fold the buttons at once. With the default times they fold
  // 4.3 seconds after the tap; without closeAfterAWhile_ a camera move is what folds them.
  if (!co_await seconds(closeDuration_ + openDuration_, token).quietly()) co_return;
  cameraMove_ = camera_->RegisterToCameraMove([this] { SetAdGemButtonsInactive(); });
  if (!closeAfterAWhile_) co_return;
  if (co_await seconds(remainOpenDuration_, token).quietly()) SetAdGemButtonsInactive();
}

void PassUnlockTimerButtonWorldUI::SetAdGemButtonsInactive() {
  // Whichever comes first, the camera or the time, calls off the other, so the buttons fold once.
  opening_.cancel();
  cameraMove_.end();
  Swap(*adGemButtonsObject_, *passButtonObject_);
}

void PassUnlockTimerButtonWorldUI::Swap(Object& going, Object& coming) {
  swap_.kill();
  // Scaled to nothing while it waits for its turn, so that it grows from zero once the middle step
  // has switched it on. The two scalings run one after the other, never together.
  coming.setLocalScale({0, 0, 1});
  swap_ = Sequence(*this)
              .append(scaleTo(going, {0, 0, 1}, closeDuration_).ease(Ease::InQuad))
              .call([&going, &coming] {
                going.setActive(false);
                coming.setActive(true);
              })
              .append(scaleTo(coming, glm::vec3(1), openDuration_).ease(Ease::OutBack))
              .play(scene());
}

// Skipping

void PassUnlockTimerButtonWorldUI::ReduceWithGem() {
  if (!isRunning_) return;
  // A copy, because ChangeTimeLeft rewrites gemCost_ when the timer gets shorter. The reported
  // cost and the gems taken are thus the same amount.
  int cost = gemCost_;
  if (gems_->CanAffordPurchase(zeph::BigNum(cost))) {
    Reduce(timeLeft_, std::to_string(cost) + "-HC");
    gems_->RemoveCurrency(zeph::BigNum(cost));
  } else if (!canvasManager_->IsCanvasOpen(canvasAccessor_->MenuUIIdentifier())) {
    OpenUI(canvasAccessor_->ShopUIIdentifier(),
           ShopUIData{"Footer", gems_->Identifier(), OpenTrigger::PassUnlockTimer});
  }
}

void PassUnlockTimerButtonWorldUI::ShowVideo() {
  // One advertisement at a time: further taps are ignored until the running one has returned.
  if (isRunning_ && !isWatching_) WatchVideo(run_.token()).forget();
}

Task<> PassUnlockTimerButtonWorldUI::WatchVideo(CancelToken token) {
  While watching(isWatching_);
  bool isEarned = co_await ads_->ShowRewardedAd();
  // The timer may have ended or been replaced during the advertisement, so both the reward and
  // this run's token are checked before anything is cut.
  if (!isEarned || token.isCancelled()) co_return;
  // Worked out from the time left after the advertisement and held to it: with a cut of 600 and
  // 500 seconds left, 500 are taken.
  Reduce(std::min(int(AdCut()), timeLeft_), "1-AD");
  saves_->ForceSaveData(false, false).forget();
}

void PassUnlockTimerButtonWorldUI::Reduce(int seconds, const std::string& cost) {
  timeline_->ReducePersistentEventTime(timer_.Identifier, std::chrono::seconds(seconds));
  signals_->fire(TimerIncreasedAnalyticsEvent{timer_.ProgressionID, cost, initialTimeLeft_, timeLeft_,
                                              "Progression_Timer_" + timer_.EventName});
}

/// One of the three faces; it serves the skip button above it.
class UnlockTimerPassButton final : public ClickableMono {
 public:
  enum class Way { Open, Ad, Gem };
  friend ENUM(Way, Open, Ad, Gem);

 private:
  DESCRIBED(UnlockTimerPassButton);
  void OnObjectClicked() override {
    // Looked up at each tap, so the object must sit below a skip button in the scene. Which of the
    // three actions follows is set for each object through way_.
    Ref<PassUnlockTimerButtonWorldUI> master = object().getAbove<PassUnlockTimerButtonWorldUI>();
    if (way_ == Way::Open) master->SetAdGemButtonsActive();
    if (way_ == Way::Ad) master->ShowVideo();
    if (way_ == Way::Gem) master->ReduceWithGem();
  }

  Way way_ = Way::Open;
};

FIELDS_OF(UnlockTimerPassButton, ClickableMono, way_)

}  // namespace ladle::world
