/*
 * Keeps two counts of reached thresholds apart: that of the pass, and shown_, which is what the
 * player has been shown. OnAwake comes first, as it fetches pass_ and event_, which the rest
 * dereferences, and brings both counts level. An opening draws the present state and then
 * subscribes, so that timers, purchases, missions and thresholds call the Show methods or CatchUp.
 * CatchUp starts a coroutine that raises shown_ one threshold at a time, with animation, while
 * SkipCelebrations levels the counts at once.
 */
#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/pass/event_pass_purchase_system.hpp"
#include "game/events/pass/pass_segment.hpp"
#include "game/events/pass/ui/purchase_popup.hpp"
#include "game/events/pass/ui/threshold_list.hpp"
#include "game/events/world/event_world_screen_data.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// The page of the pass of the event world that it is loaded in. It lags behind the pass: each threshold that the
/// player has not seen reached is celebrated as soon as the page is open.
class EventPassCanvasUI final : public UICanvasBase<EventPassUIData> {
 public:
  INJECT(EventPassCanvasUI, (QuorEventPassContextAccessor & passes, const EventWorldContextAccessor& events,
                             const MissionSystemAccessor& missions, const EventPassPurchaseSystem& seller,
                             IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                             const zeph::LocalizedTimeSpanToStringConverter& times, ITimeline& timeline)) {
    passes_ = &passes;
    events_ = &events;
    missions_ = &missions;
    seller_ = &seller;
    canvases_ = &canvases;
    screens_ = &screens;
    times_ = &times;
    cover_ = RestaurantCover(timeline);
  }
  void OnGetPassClicked() { RequestPurchasePopup(*pass_, *canvases_, *screens_); }
  void OnCollectAllClicked();

 private:
  DESCRIBED(EventPassCanvasUI);
  EventPassUIData Sample() override { return {"Default", passes_->GetCurrent().WorldId()}; }
  void OnAwake() override;
  void OnUIOpened(const EventPassUIData&) override;
  void OnUIClosed(bool) override;

  void ShowTime();
  void ShowButtons();
  void ShowProgress(Filling how);
  void ShowSegment(PassSegment segment);
  // Measured from shown_ and not from the count of the pass, so during a lag it is the segment
  // that the player still looks at. With thresholds 5 and 12, 14 missions and shown_ at 1, it
  // starts at 5 and gives 7 of 7.
  PassSegment Segment() const {
    return PassSegment::After(shown_, pass_->Thresholds(), missions_->CompletedMissionCount());
  }
  int EntryOfInterest() const;

  void CatchUp();
  Task<> CelebrateAll(CancelToken token);
  Task<> CelebrateNext(CancelToken token);
  void SkipCelebrations();

  Ref<EventPassThresholdListManager> thresholdListManager_;
  Ref<Label> timerText_, missionProgressText_, missionNextThresholdText_;
  Ref<FillBar> fillBar_;
  Ref<Object> timerIcon_, missionIcon_, nextThreshold_, lockObject_;
  Ref<Object> footer_, getPassButton_, collectAllButton_, getPassTag_, ownedTag_;
  Ref<Button> getPassButtonAtBanner_;
  Ref<zeph::ZephAudioPlayer> surpassedSound_;
  std::string finishedLocKey_ = "Universal UI Table/EV_Finished", completedLocKey_ = "Universal UI Table/EV_Completed";
  float thresholdSurpassedAnimSequenceDelay_ = 0.45f, verticalFillbarDuration_ = 0.5f;
  Ease verticalFillbarEase_ = Ease::InOutSine;

  QuorEventPassContextAccessor* passes_ = nullptr;
  const EventWorldContextAccessor* events_ = nullptr;
  const MissionSystemAccessor* missions_ = nullptr;
  const EventPassPurchaseSystem* seller_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  RestaurantCover cover_;
  QuorEventPassAccessor* pass_ = nullptr;
  EventWorldAccessor* event_ = nullptr;
  int shown_ = 0;  // thresholds that look surpassed
  // Set while CelebrateAll runs. It keeps CatchUp from starting a second run and completed
  // missions from moving a bar that is being animated.
  bool isCelebrating_ = false;
  // Kept so that CelebrateNext can wait for its end and SkipCelebrations can kill it.
  Tween trackTween_;
};
FIELDS_OF(EventPassCanvasUI, CanvasUI, thresholdListManager_, timerText_, missionProgressText_,
          missionNextThresholdText_, fillBar_, timerIcon_, missionIcon_, nextThreshold_, lockObject_, footer_,
          getPassButton_, collectAllButton_, getPassTag_, ownedTag_, getPassButtonAtBanner_, surpassedSound_,
          finishedLocKey_, completedLocKey_, thresholdSurpassedAnimSequenceDelay_, verticalFillbarDuration_,
          verticalFillbarEase_)
METHODS(EventPassCanvasUI, OnGetPassClicked, OnCollectAllClicked)

void EventPassCanvasUI::OnAwake() {
  // The pass comes first, since its world finds the event. The list is set up before
  // SkipCelebrations, which fills its track and marks its entries. Thresholds reached before this
  // point count as seen and get no celebration.
  pass_ = &passes_->GetCurrent();
  event_ = &events_->Get(pass_->WorldId());
  thresholdListManager_->SetupOnFirstOpen(*pass_);
  SkipCelebrations();
}

void EventPassCanvasUI::OnUIOpened(const EventPassUIData&) {
  cover_.Open();
  // A flag left over from an earlier run would make the CatchUp below do nothing.
  if (isCelebrating_) SkipCelebrations();
  thresholdListManager_->OnUIOpened();
  ShowButtons();  // which leave the list its room
  // EntryOfInterest answers 0 even for a pass without thresholds, where there is no entry to jump
  // to.
  if (pass_->ThresholdCount() > 0) thresholdListManager_->JumpTo(EntryOfInterest());
  ShowProgress({.forceInstant = true});
  if (!pass_->IsEventPassActive()) seller_->Report(*pass_, ShopOfferAnalyticsProgressionState::Click);

  whileOpen_ += event_->RegisterToTimers([this](Utc::duration) {
    ShowTime();
    ShowButtons();
  });
  whileOpen_ += event_->RegisterToEventWorldStateChange([this](auto&&...) {
    ShowTime();
    ShowButtons();
  });
  whileOpen_ += pass_->RegisterToPassPurchased([this] { ShowButtons(); });
  // If a celebration is already running, CatchUp does nothing here, and the loop in CelebrateAll
  // picks the new threshold up.
  whileOpen_ += pass_->RegisterToThresholdSurpassed([this](int, int) { CatchUp(); });
  // Missions that complete during a celebration are not lost: CelebrateAll ends with a
  // ShowProgress of its own.
  whileOpen_ += Signals().on<MissionSkeletonCompleted>([this] {
    if (!isCelebrating_) ShowProgress({});
  });
  // Last, so that a celebration starts from the bar that ShowProgress has just drawn.
  CatchUp();
}

void EventPassCanvasUI::OnUIClosed(bool) {
  cover_.Close();
  thresholdListManager_->OnUIClosed();
  // CelebrateAll resets its flag and lockObject_ only when it reaches its end, so a close halfway
  // has to do it here.
  if (isCelebrating_) SkipCelebrations();
}

// Works only in the state for which ShowButtons shows its button. In any other a tap leaves both
// the rewards and the page as they are.
void EventPassCanvasUI::OnCollectAllClicked() {
  if (event_->State() != EventWorldState::CollectRewards) return;
  whileOpen_.clear();  // so that it leaves with the buttons that it has
  for (const CurrencyValue& prize : pass_->MissionPrizes()) thresholdListManager_->AddToFlight(prize);
  pass_->ClaimAllRewardsOnEventEnd();
  RequestClose();
}

// What it shows

void EventPassCanvasUI::ShowTime() {
  // Whatever is not Active reads as finished, CollectRewards included.
  if (event_->State() != EventWorldState::Active) return timerText_->setKey(finishedLocKey_);
  timerText_->setText(times_->ConvertToStringAnchoredToMax(event_->RemainingTime(), 3));
}

void EventPassCanvasUI::ShowButtons() {
  const bool isOver = event_->State() == EventWorldState::CollectRewards;
  footer_->setActive(isOver || pass_->IsOnSale());
  // The footer is switched before this, because its state decides where the list ends: at its
  // upper edge, or at 0 when it is off, as with a running event whose pass is not on sale.
  thresholdListManager_->EndAbove(footer_->isOn() ? need<Rectangle>(*footer_).offsetMax().y : 0);
  collectAllButton_->setActive(isOver);
  getPassButton_->setActive(!isOver);
  getPassButtonAtBanner_->setInteractable(pass_->IsOnSale());
  getPassTag_->setActive(pass_->IsOnSale());
  ownedTag_->setActive(pass_->IsEventPassActive());
}

// Text and bar differ while a threshold waits to be celebrated. For a segment of 7 of 7 the text
// says 7/7, but the bar gets 6 of 7, which is 85 percent, so that CelebrateNext has something left
// to fill. A segment of size 0 stays at 100.
void EventPassCanvasUI::ShowProgress(Filling how) {
  PassSegment segment = Segment();
  ShowSegment(segment);
  // The mission that fills the bar is left to the celebration.
  if (shown_ < pass_->CurrentSurpassedThresholdCount()) segment.done = std::max(segment.size - 1, 0);
  fillBar_->SetValue(segment.Percent(), how);
}

// With 10 thresholds and 3 shown the number is 4; with all 10 shown it stays at 10. The segment is
// then 0 of 0, so a text for completion takes the place of the count.
void EventPassCanvasUI::ShowSegment(PassSegment segment) {
  missionNextThresholdText_->setText(toText(std::min(shown_ + 1, pass_->ThresholdCount())));
  if (shown_ == pass_->ThresholdCount()) return missionProgressText_->setKey(completedLocKey_);
  missionProgressText_->setText(toText(segment.done) + "/" + toText(segment.size));
}

/// The first with something to claim, or else the last that is reached.
int EventPassCanvasUI::EntryOfInterest() const {
  // Claimable rewards name their threshold in missions, so it is looked up to get an index: with
  // thresholds 5, 12 and 20, a first claimable at 12 gives entry 1. With nothing to claim, shown_
  // at 2 gives entry 1, and 0 gives 0.
  const auto claimable = pass_->ClaimableRewards();
  const std::vector<int>& thresholds = pass_->Thresholds();
  if (claimable.empty()) return std::max(shown_ - 1, 0);
  return int(std::ranges::find(thresholds, claimable.front().first) - thresholds.begin());
}

// Thresholds that are newly reached

void EventPassCanvasUI::CatchUp() {
  // Can be called at any time: it starts nothing during a celebration or when both counts agree.
  // The token ties the run to the open page.
  if (!isCelebrating_ && shown_ < pass_->CurrentSurpassedThresholdCount())
    CelebrateAll(CloseCancellationToken()).forget();
}

// Asks the pass for its count anew after each step, so a threshold reached meanwhile joins the
// same run. The closing ShowProgress comes after the flag is down and shows the missions beyond
// the last threshold.
Task<> EventPassCanvasUI::CelebrateAll(CancelToken token) {
  isCelebrating_ = true;
  lockObject_->setActive(true);
  while (shown_ < pass_->CurrentSurpassedThresholdCount()) co_await CelebrateNext(token);
  isCelebrating_ = false;
  lockObject_->setActive(false);
  ShowProgress({});
}

Task<> EventPassCanvasUI::CelebrateNext(CancelToken token) {
  constexpr double fullFor = 0.2;
  const int index = shown_;
  // Here shown_ is still the old count, so this is the full segment that is about to end.
  ShowSegment(Segment());
  Pulse(*missionIcon_, 1.3f, 0.4);
  thresholdListManager_->ScrollTo(index);
  co_await seconds(thresholdSurpassedAnimSequenceDelay_, token);

  bool isFull = false;
  fillBar_->SetValue(100, {.overrideForceIfDisabled = true});
  // Declared after isFull and therefore destroyed before it, as the callback writes to that local
  // by reference.
  const Subscription filling = fillBar_->RegisterToLoopComplete([&isFull] { isFull = true; });
  co_await when([&isFull] { return isFull; }, token);

  // Raised once the bar is full. From here Segment() means the next one, which is shown as begun
  // at 0 even if missions already count towards it; the next step or the closing ShowProgress
  // shows the real count.
  ++shown_;
  ShowSegment({0, Segment().size});
  Pulse(*nextThreshold_, 1.35f, 0.3);
  Pulse(*timerIcon_, 1.2f, 0.3);
  surpassedSound_->Play();
  // The track runs from one entry to the next, from 2 to 3 for the third threshold. By default it
  // takes longer than the bar stays full, so the bar empties while the track still moves.
  trackTween_ = tweenValue(*this, float(index), float(shown_), verticalFillbarDuration_,
                           [this](float entries) { thresholdListManager_->FillTrack(entries); });
  trackTween_.ease(verticalFillbarEase_);
  co_await seconds(fullFor, token);
  // After the last threshold no segment follows, so the bar stays full.
  if (shown_ < pass_->ThresholdCount()) fillBar_->SetValue(0, {.forceInstant = true});
  co_await when([this] { return !trackTween_.isAlive(); }, token);
  // The entry changes when the track has arrived. A run cancelled before this leaves it unmarked
  // although shown_ already counts it.
  thresholdListManager_->SetThresholdSurpassed(index);
}

// Does no harm when nothing runs. The tween is killed before the track is filled, or it could go
// on writing older values. Entries are marked from 0 and not from the former shown_, because
// CelebrateNext raises that before it marks its entry.
void EventPassCanvasUI::SkipCelebrations() {
  isCelebrating_ = false;
  lockObject_->setActive(false);
  trackTween_.kill();
  shown_ = pass_->CurrentSurpassedThresholdCount();
  thresholdListManager_->FillTrack(float(shown_));
  for (int index = 0; index < shown_; ++index) thresholdListManager_->SetThresholdSurpassed(index);
}

}  // namespace ladle::world::inline ui
