/*
 * Takes a rush from the calendar's start to its end and on to the payment of what it owes. A start
 * first waits for old rewards to be claimed, then continues, reopens or renews the record, and
 * counts signals if the player has joined. Score, attendance and reward states live in the
 * controller, while this class holds the event data, the subscriptions and the running tasks. Each
 * edge of the calendar cancels the tasks of the one before, so a late popup or start cannot act on
 * the wrong run.
 */
#include "game/events/rushes/rush_accessors.hpp"

#include <algorithm>

#include "foundation/assets/asset_provider.hpp"
#include "game/events/calendar/event_timer_accessor.hpp"
#include "game/events/rushes/threshold_system.hpp"
#include "game/events/rushes/weekly_events_controllers.hpp"
#include "game/events/rushes/weekly_runs_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline accessors {

RushAccessorServices::RushAccessorServices(SignalBus& signals, IWeeklyRushEventsController& controller,
                                           QuorEventTimerAccessor& calendar, WeeklyRunsAccessor& runs,
                                           IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                                           const ITutorialManager* tutorials, const IUIElementGate* gate,
                                           const universe::IWorldManager& world, Invitations& invitations,
                                           Owned<zeph::ITrackableAssetProvider> assets)
    : signals(signals),
      controller(controller),
      calendar(calendar),
      runs(runs),
      canvases(canvases),
      screens(screens),
      tutorials(tutorials),
      gate(gate),
      world(world),
      invitations(invitations),
      assets(std::move(assets)) {}

void RushEventAccessor::Initialize() {
  cleaning_ = with_.calendar.RegisterToSafeRemoveOldEvents([this] { SafeRemoveOldEvents(); });
}

void RushEventAccessor::Dispose() {
  // Cancelled first, so that no waiting task goes on to subscribe or open a popup after the
  // subscriptions are ended.
  untilNextEdge_.cancel();
  counting_.end();
  timing_.end();
  cleaning_.end();
}

const WeeklyEventData& RushEventAccessor::CurrentWeeklyEventData() {
  if (data_) return *data_;
  // Asked before the calendar has named an event, a CustomerRush falls back on
  // CustomerRushEventDataA. It is loaded once and kept until an edge replaces it.
  const std::string usual = std::string(enumName(type_)) + "EventDataA";
  data_ = with_.assets->Load<WeeklyEventData>(usual);
  if (!data_) throw std::runtime_error("there is no weekly event " + usual);
  return *data_;
}

// Start and end

void RushEventAccessor::OnEventStarted(WeeklyEventAsset eventData) {
  // A repeated start of a running rush changes nothing. While Start still waits for old rewards
  // this flag is false, so a repeat cancels that task and begins the wait again.
  if (isRunning_) return;
  EndTasks();
  Start(std::move(eventData), untilNextEdge_.token()).forget();
}

Task<> RushEventAccessor::Start(WeeklyEventAsset eventData, CancelToken token) {
  // The old rewards must be settled before BeginAnew renews the record. data_ changes only after
  // this, so the popup for them still names the earlier event.
  co_await ForceClaimRewards(token);
  data_ = eventData;
  // A record still marked as started is simply continued. Otherwise the latest run is reopened, a
  // spent one is left alone without running, and anything else begins anew.
  if (!with_.controller.IsStarted(type_)) {
    if (with_.runs.IsLatestRun(type_))
      with_.controller.Reopen(type_);
    else if (with_.runs.IsSpent(type_))
      co_return;
    else
      BeginAnew();
  }
  isRunning_ = true;
  // The time is stored as well as passed on, so that whoever registers between two calls gets the
  // last value at once.
  timing_ = with_.calendar.RegisterToRemainingTime(
      type_, [this](Utc::duration left) { remainingTimeChanged_(remainingTime_ = left); });
  // A player who joined in an earlier session or world goes on scoring without joining again.
  if (IsAttendedToEvent()) SubscribeEvents();
  NoticeStart(token).forget();
  isInvited_ = with_.runs.IsInvited(type_);
  Announce(token).forget();
}

void RushEventAccessor::BeginAnew() {
  with_.runs.NoteRun(type_);
  with_.controller.RefreshPersistentData(type_);
  with_.controller.SetStarted(type_, true);
  with_.signals.fire(LiveOpsAnalyticsEvent{"0", data_->name});
}

Task<> RushEventAccessor::NoticeStart(CancelToken token) {
  // The frame between lets RegisterToEventStart return and add its listener before started_ is
  // fired.
  co_await nextFrame(token);
  started_(*data_);
}

Subscription RushEventAccessor::RegisterToEventStart(EventListener listener) {
  // This fires started_ for all its listeners, so those registered earlier hear of the same run
  // again and must bear the repetition.
  if (isRunning_) NoticeStart(untilNextEdge_.token()).forget();
  return started_.add(std::move(listener));
}

void RushEventAccessor::OnEventEnded(WeeklyEventAsset eventData) {
  // Also stops a Start that is still waiting, which would otherwise set the rush running after its
  // end.
  EndTasks();
  data_ = std::move(eventData);
  isRunning_ = false;
  with_.controller.SetStarted(type_, false);
  // One state beyond FirstState is enough to note that the run has brought the player something.
  if (std::ranges::any_of(GetRewardStates(), [](int state) { return state != FirstState; })) with_.runs.NoteGain(type_);
  counting_.end();
  timing_.end();
  // Told after isRunning_ is false, so a listener that asks HasClaimableReward is already answered
  // by what is owed.
  ended_(*data_);
  ForceClaimRewards(untilNextEdge_.token()).forget();
}

/// One that the present calendar has started stays.
void RushEventAccessor::SafeRemoveOldEvents() {
  if (!isRunning_) with_.controller.SetStarted(type_, false);
}

void RushEventAccessor::EndTasks() {
  // A new source is in place before the old one is cancelled. Cancelling alone would leave later
  // tasks with a token that is cancelled from the start.
  std::exchange(untilNextEdge_, {}).cancel();
}

bool RushEventAccessor::IsThereStartedEvent() const {
  return with_.controller.GetWeeklyEventType().has_value();
}

Subscription RushEventAccessor::RegisterToRemainingTime(std::function<void(Utc::duration)> listener) {
  if (isRunning_) listener(remainingTime_);
  return remainingTimeChanged_.add(std::move(listener));
}

// Counting

bool RushEventAccessor::IsAttendedToEvent() const {
  return with_.controller.IsAttended(type_);
}

void RushEventAccessor::SetAttendedToEvent() {
  if (!isRunning_) return;
  with_.controller.SetAttended(type_, true);
  attended_();
  SubscribeEvents();
  with_.signals.fire(LiveOpsAnalyticsEvent{"1", data_->name});
}

void RushEventAccessor::SetInvited() {
  // The exchange sets the flag and tells whether it was set before, so a second call for the same
  // run notes nothing.
  if (!isRunning_ || std::exchange(isInvited_, true)) return;
  with_.runs.NoteInvitation(type_);
}

void RushEventAccessor::SubscribeEvents() {
  // Assigning counting_ replaces the former subscription, so joining and starting cannot both
  // count the same signal.
  if (!IsEventComplete()) counting_ = Follow(with_.signals, data_->event.goalType, [this] { OnScoreIncrease(); });
}

void RushEventAccessor::OnScoreIncrease() {
  if (!with_.world.IsActive()) return;  // the one that he is leaving
  // The subscription ends here once no further point is wanted; scored_ is still fired below, so
  // the display gets the last point too.
  if (IsEventComplete() || with_.controller.IncreaseScore(type_, GetItemThresholds(), 1)) counting_.end();
  scored_();
}

bool RushEventAccessor::IsEventComplete() const {
  return with_.controller.IsEventComplete(type_);
}

int RushEventAccessor::GetScore() const {
  return with_.controller.GetScore(type_);
}

int RushEventAccessor::ReachedGoals() {
  const CurrentThreshold current = with_.controller.GetCurrentThreshold(type_, GetItemThresholds());
  // The flag adds one when the current goal is itself reached: index 2 with isCompletedNow gives
  // 3, which with three goals fills both bars.
  return current.index + current.isCompletedNow;
}

int RushEventAccessor::GetFillbarPercent() {
  return WeeklyEventsThresholdSystem::CalculateFillbarPercent(GetItemThresholds(), ReachedGoals(), GetScore());
}

int RushEventAccessor::GetThresholdsFillbarPercent() {
  return WeeklyEventsThresholdSystem::CalculateThresholdsPercent(GetItemThresholds(), ReachedGoals(), GetScore());
}

Subscription CustomerRushEventAccessor::Follow(SignalBus& signals, EventGoalType, Listener count) {
  // The goal type is not asked here: each served customer counts whatever the data names.
  return signals.on<CustomerServedEvent>(std::move(count));
}

Subscription CutRushEventAccessor::Follow(SignalBus& signals, EventGoalType goal, Listener count) {
  // With another goal the subscription is empty, and the rush runs without scoring.
  return goal == EventGoalType::ProductCut ? signals.on<ProductCutSignal>(std::move(count)) : Subscription();
}

Subscription CookRushEventAccessor::Follow(SignalBus& signals, EventGoalType goal, Listener count) {
  return goal == EventGoalType::RecipeCook ? signals.on<RecipeCookedEvent>(std::move(count)) : Subscription();
}

// Rewards

std::vector<int> RushEventAccessor::GetRewardStates() const {
  return with_.controller.GetRewardStates(type_);
}

bool RushEventAccessor::HasClaimableReward() const {
  // After the end the states may still say collect, so the answer then comes from what is owed and
  // turns false once that is paid.
  return isRunning_ ? with_.controller.HasClaimableReward(type_) : with_.controller.OwesRewards(type_);
}

void RushEventAccessor::SetRewardState(int index) {
  // If this was the last reward, completed_ is heard before claimed_.
  if (with_.controller.SetRewardState(type_, index)) completed_();
  claimed_();
  with_.signals.fire(LiveOpsRewardAnalyticsEvent{toText(index), GetCurrentWeeklyEventDataName()});
}

void RushEventAccessor::SetOwedRewardsPaid() {
  with_.controller.SetOwedRewardsPaid(type_);
}

// The popup

/// Once a run. If the player leaves before he has time for it, it comes in the next world or at the next start.
Task<> RushEventAccessor::Announce(CancelToken token) {
  co_await WaitUntilEventsAreTaught(*this, with_.gate, token);
  auto isNews = [this] { return !isInvited_ && !IsAttendedToEvent(); };  // he may be quicker
  if (!co_await WaitForPlayer(isNews, token, &with_.invitations)) co_return;
  with_.canvases.RequestCanvas(with_.screens.CustomerRushEventUIIdentifier(),
                               WeeklyEventCanvasData{type_, data_->name});
  with_.invitations.NotePopup();
}

/// Again and again, if the popup has to give way to another screen.
Task<> RushEventAccessor::ForceClaimRewards(CancelToken token) {
  // With nothing owed the first question ends the loop without a wait, so an ordinary start is not
  // held up. Otherwise each turn waits for a free moment again before asking for the popup.
  while (co_await WaitForPlayer([this] { return with_.controller.OwesRewards(type_); }, token)) {
    with_.canvases.RequestCanvas(with_.screens.CustomerRushEventUIIdentifier(),
                                 WeeklyEventCanvasData{type_, GetCurrentWeeklyEventDataName(), true});
    with_.invitations.NotePopup();
  }
}

Task<bool> RushEventAccessor::WaitForPlayer(std::function<bool()> isWanted, CancelToken token,
                                            const Invitations* invitations) {
  constexpr double breath = 2;
  // A popup no longer wanted counts as free too, so the wait ends instead of lasting until the
  // screen is clear for nothing.
  auto isFree = [&] { return !isWanted() || IsPlayerFree(with_.canvases, with_.tutorials, with_.world, invitations); };
  if (isWanted()) co_await WaitForFreeMoment(*this, isFree, breath, token);
  // Asked again because the player may have joined or collected during the wait.
  co_return isWanted();
}

}  // namespace ladle::world::inline accessors
