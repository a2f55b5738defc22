/*
 * Calls actions after a delay counted on the steady clock. Tick gathers the ids of due timers and
 * passes them to Call, which looks each one up again because the actions before it may have
 * changed the list. StopTimeline and ResumeTimeline raise and lower a count in the timers that
 * name the purpose. Purposes still requested are kept in requestedWaits_, so that AddEvent can let
 * a new timer begin at a standstill.
 */
#include "game/world_core/timelines/timeline_system.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "foundation/scenes/application_event_listener.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

/// None when there is no such timer.
static auto* find(auto& timers, int id) {
  // The result points into the vector: adding, removing or sorting timers makes it stale.
  auto found = std::find_if(timers.begin(), timers.end(), [id](auto& timer) { return timer.EventId == id; });
  return found == timers.end() ? nullptr : &*found;
}

// Ten seconds at boost 2 are due five seconds after CounterBeginTime. Without an argument the
// timer's own Boost is left out, as Sort and GetInvokeTimeForEventId want it.
Utc TimelineSystem::TimerEvent::DueTime(float boost) const {
  return CounterBeginTime +
         std::chrono::duration_cast<Utc::duration>(std::chrono::duration<double>(double(SecondsToCall) / boost));
}

// A loop pause only holds back the call. Its time goes on counting, so the timer may be due as
// soon as it is resumed.
bool TimelineSystem::TimerEvent::IsDue(Utc now) const {
  return StopRequestCounter == 0 && !IsLoopPaused && DueTime(Boost) <= now;
}

// Only the first of several stops notes the time, so the last resume can make up for the whole
// standstill.
void TimelineSystem::TimerEvent::Stop(Utc now) {
  if (StopRequestCounter++ == 0) CounterStopTime = now;
}

TimelineSystem::TimelineSystem(const Clock& clock, zeph::IZephLogger& logger,
                               zeph::IApplicationEventListener& applicationEventListener)
    : clock_(clock), logger_(logger), applicationEventListener_(applicationEventListener) {}

void TimelineSystem::Initialize() {
  pausing_ = applicationEventListener_.RegisterToApplicationPause([this](bool isPaused) {
    isPaused ? StopTimeline(TimerStopPurpose::OnPause) : ResumeTimeline(TimerStopPurpose::OnPause);
  });
}

// Calling

void TimelineSystem::Tick() {
  Utc now = clock_.steadyUtc();
  // Ids and not pointers, since an action that adds a timer may move the whole vector.
  std::vector<int> due;
  for (auto& timer : timerEvents_)
    if (timer.IsDue(now)) due.push_back(timer.EventId);
  for (int id : due) Call(id, now);
}

void TimelineSystem::Call(int id, Utc now) {
  auto* timer = find(timerEvents_, id);
  if (!timer || !timer->IsDue(now)) return;  // the action of another has seen to that
  // Moved out first, so that an action which removes its own timer does not destroy itself while
  // it runs.
  auto action = std::move(timer->EventAction);
  try {
    if (action) action();
  } catch (...) {
    // A failed action changes nothing in what follows: a single timer is removed, a continuous one
    // starts its next round.
    logger_.E("Timeline: the action of event id {0} has failed", {id}, std::current_exception());
  }
  timer = find(timerEvents_, id);
  if (!timer) return;
  if (!timer->IsContinuous) return void(Remove(id));
  timer->EventAction = std::move(action);
  // It was due a little before this frame: the next round is no longer for that.
  const Utc due = timer->DueTime(timer->Boost);
  // With a round of 10 s due at 100, a call at 100.02 counts on from 100 and is due again at 110.
  // A call at 110 or later counts from now, so missed rounds are dropped. The same goes when the
  // action has put the due time after now.
  const bool isOnTime = due <= now && now - due < due - timer->CounterBeginTime;
  timer->CounterBeginTime = isOnTime ? due : now;
}

// Timers

bool TimelineSystem::EventIdExists(int id) const {
  return find(timerEvents_, id);
}

int TimelineSystem::AddEvent(float secondsToCall, bool isContinuous, std::function<void()> eventAction,
                             std::vector<TimerStopPurpose> purpose) {
  TimerEvent timer;
  timer.EventId = idCounter_++;
  timer.CounterBeginTime = clock_.steadyUtc();
  timer.SecondsToCall = secondsToCall;
  timer.IsContinuous = isContinuous;
  timer.EventAction = std::move(eventAction);
  // One stop for each purpose in force, so each must be resumed before the timer runs.
  for (TimerStopPurpose one : purpose)
    if (contains(requestedWaits_, one)) timer.Stop(timer.CounterBeginTime);
  timer.StopPurpose = std::move(purpose);
  timerEvents_.push_back(std::move(timer));
  Sort();
  return idCounter_ - 1;
}

void TimelineSystem::Sort() {
  std::stable_sort(timerEvents_.begin(), timerEvents_.end(),
                   [](auto& a, auto& b) { return a.DueTime() < b.DueTime(); });
}

// CounterBeginTime stays: a running timer set from 10 s to 4 s after 5 s is due at the next tick.
void TimelineSystem::UpdateEventTime(int id, float secondsToCall) {
  if (auto* timer = find(timerEvents_, id))
    timer->SecondsToCall = secondsToCall;
  else
    logger_.E("Timeline: attempted to update invalid event id {0} ", {id});
}

// Applies to the whole round, time already passed included: 10 s boosted by 2 after 4 s leaves one
// second.
void TimelineSystem::AddBoostForEvent(int id, float timeMultiplier) {
  if (auto* timer = find(timerEvents_, id))
    timer->Boost = timeMultiplier;
  else
    logger_.W("Tried to add boost for non-existing timer event!");
}

void TimelineSystem::RemoveBoostForEvent(int id) {
  if (auto* timer = find(timerEvents_, id))
    timer->Boost = 1;
  else
    logger_.W("Tried to reset boost for non-existing timer event!");
}

bool TimelineSystem::Remove(int id) {
  return std::erase_if(timerEvents_, [id](auto& timer) { return timer.EventId == id; });
}

void TimelineSystem::RemoveEvent(int id) {
  RemoveTimerEvents({id});
}

void TimelineSystem::RemoveTimerEvents(const std::vector<int>& ids) {
  for (int id : ids)
    if (!Remove(id)) return logger_.E("Timeline: attempted to remove invalid event id {0} ", {id});
  Sort();
}

Utc TimelineSystem::GetInvokeTimeForEventId(int id) const {
  if (auto* timer = find(timerEvents_, id)) return timer->DueTime();
  logger_.E("Timeline: attempted to request invoke time of invalid event id {0} ", {id});
  throw std::invalid_argument("Timeline: there is no event id " + std::to_string(id));
}

// Negative once the unboosted due time has passed.
Utc::duration TimelineSystem::GetRemainingTimeForEventId(int id) const {
  return GetInvokeTimeForEventId(id) - clock_.steadyUtc();
}

// Standing still

void TimelineSystem::ContinuousPause(int id) {
  auto* timer = find(timerEvents_, id);
  if (!timer) throw std::invalid_argument("Timeline: attempted to pause a non existent event.");
  timer->IsLoopPaused = true;
}

void TimelineSystem::ContinuousResume(int id) {
  auto* timer = find(timerEvents_, id);
  if (!timer) throw std::invalid_argument("Timeline: attempted to resume a non existent event.");
  timer->IsLoopPaused = false;
}

void TimelineSystem::StopTimeline(TimerStopPurpose purpose) {
  if (!contains(requestedWaits_, purpose)) requestedWaits_.push_back(purpose);
  for (auto& timer : timerEvents_)
    if (contains(timer.StopPurpose, purpose)) timer.Stop(clock_.steadyUtc());
}

void TimelineSystem::ResumeTimeline(TimerStopPurpose purpose) {
  std::erase(requestedWaits_, purpose);
  for (auto& timer : timerEvents_) {
    if (!contains(timer.StopPurpose, purpose) || timer.StopRequestCounter == 0) continue;
    // Begun at 100 with 10 s to go, stopped at 104 and resumed at 150, it now begins at 146 and is
    // due at 156: the six seconds left are kept.
    if (--timer.StopRequestCounter == 0) timer.CounterBeginTime += clock_.steadyUtc() - timer.CounterStopTime;
  }
}

}  // namespace ladle::world
