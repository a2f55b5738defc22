#include "game/world_core/timelines/persistent_timers.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/world_core/timelines/event_timeline_system.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline persistent_timers {

CLASS_SPACE("PersistentTimelineEventSystem")

using TimelineEventSystem::TimerStopPurpose;

namespace {

class TimerCompleteEvent final : public TimelineEventSystem::ITimelineEvent {
 public:
  using Callback = std::function<void(const EventInfo&)>;
  TimerCompleteEvent(const EventInfo& info, Callback removeCallback)
      : info_(info), removeCallback_(std::move(removeCallback)) {}

  const std::string& GetIdentifier() const override { return info_.Identifier; }
  Utc GetRequestTime() const override { return info_.RequestTime; }
  Utc GetInvocationTime() const override { return info_.InvocationTime; }
  void OnTimelineEvent() override { removeCallback_(info_); }
  void SetInvocationTime(Utc newInvocationTime) override { info_.InvocationTime = newInvocationTime; }
  const std::vector<TimerStopPurpose>& StopPurposes() const override { return info_.StopPurposes; }

 private:
  EventInfo info_;
  Callback removeCallback_;
};

}  // namespace

void UniversalTimers::Pause() {
  for (auto* world : Worlds) world->StopTimeline(TimerStopPurpose::OnPause);
}

void UniversalTimers::Resume() {
  for (auto* world : Worlds) world->ResumeTimeline(TimerStopPurpose::OnPause);
}

PersistentTimelineEventManager::PersistentTimelineEventManager(const Clock& clock, zeph::IZephLogger& logger,
                                                               IPersistentEventSaver& saver,
                                                               TimelineEventSystem::TimelineSystem& timeline,
                                                               UniversalTimers& universal)
    : clock_(clock), logger_(logger), saver_(saver), timeline_(timeline), universal_(universal) {}

void PersistentTimelineEventManager::Initialize() {
  universal_.Worlds.push_back(this);
  for (auto& info : saver_.GetSavedTimers()) Restore(info);
  isInitialized_ = true;
}

void PersistentTimelineEventManager::Dispose() {
  std::erase(universal_.Worlds, this);
}

void PersistentTimelineEventManager::Restore(EventInfo info) {
  if (info.IsUniversal && universal_.Timeline.TryGetTimelineEvent(info.Identifier)) return;  // runs for all
  if (Utc now = clock_.steadyUtc(); now < info.RequestTime) {
    // The clock has been set back since: nobody waits longer than the whole time.
    info.InvocationTime -= info.RequestTime - now;
    info.RequestTime = now;
    saver_.RemoveFromPersistentData(info.Identifier, info.IsUniversal);
    saver_.AddToPersistentData(info);
  }
  Start(info);
}

// Timers

void PersistentTimelineEventManager::RegisterPersistentEvent(const std::string& identifier, Utc::duration timeToUnlock,
                                                             const std::string& progId, const std::string& eventName,
                                                             StopPurposes timerStopPurposes, bool isUniversal) {
  RegisterPersistentEvent(identifier, clock_.steadyUtc() + timeToUnlock, progId, eventName,
                          std::move(timerStopPurposes), isUniversal);
}

void PersistentTimelineEventManager::RegisterPersistentEvent(const std::string& identifier, Utc invokeTime,
                                                             const std::string& progId, const std::string& eventName,
                                                             StopPurposes timerStopPurposes, bool isUniversal) {
  EventInfo info{.RequestTime = clock_.steadyUtc(),
                 .InvocationTime = invokeTime,
                 .Identifier = identifier,
                 .ProgressionID = progId,
                 .EventName = eventName,
                 .IsUniversal = isUniversal};
  if (!timerStopPurposes.empty()) info.StopPurposes = std::move(timerStopPurposes);
  saver_.AddToPersistentData(info);
  Start(info);
}

void PersistentTimelineEventManager::Start(const EventInfo& info) {
  if (info.IsUniversal) {
    auto complete = [&universal = universal_](const EventInfo& done) {
      auto worlds = universal.Worlds;
      for (auto* world : worlds)
        if (world->Complete(done)) return;
    };
    universal_.Timeline.AddEvent({std::make_shared<TimerCompleteEvent>(info, complete)});
  } else {
    auto complete = [this](const EventInfo& done) { Complete(done); };
    timeline_.AddEvent({std::make_shared<TimerCompleteEvent>(info, complete)});
  }
}

bool PersistentTimelineEventManager::Complete(const EventInfo& info) {
  auto realizers = persistentEventRealizers_;
  bool isDone = std::all_of(realizers.begin(), realizers.end(), [&](auto* one) { return one->RealizeEvent(info); });
  if (isDone) saver_.RemoveFromPersistentData(info.Identifier, info.IsUniversal);
  return isDone;
}

TimelineEventSystem::TimelineSystem& PersistentTimelineEventManager::TimelineOf(const std::string& identifier) const {
  return universal_.Timeline.TryGetTimelineEvent(identifier) ? universal_.Timeline : timeline_;
}

bool PersistentTimelineEventManager::IsPersistentEventRunning(const std::string& identifier) const {
  return TimelineOf(identifier).TryGetTimelineEvent(identifier) != nullptr;
}

void PersistentTimelineEventManager::ReducePersistentEventTime(const std::string& identifier, Utc::duration amount) {
  saver_.ReduceEventTime(identifier, amount);
  TimelineOf(identifier).ReduceEventInvocationTime(identifier, amount);
}

void PersistentTimelineEventManager::IncreasePersistentEventTime(const std::string& identifier, Utc::duration amount) {
  auto& timeline = TimelineOf(identifier);
  if (auto event = timeline.TryGetTimelineEvent(identifier); event && event->StopRequestCounter > 0) {
    // He comes back from a long absence to the end of a video or a purchase: what he gets for it begins now.
    const Utc::duration overdue = clock_.steadyUtc() - event->GetInvocationTime();
    if (overdue > overdue.zero()) {
      saver_.PostponeEvent(identifier, overdue);
      timeline.IncreaseEventInvocationTime(identifier, overdue);
    }
  }
  saver_.IncreaseEventTime(identifier, amount);
  timeline.IncreaseEventInvocationTime(identifier, amount);
}

std::vector<TimelineEventSystem::TimelineSystem*> PersistentTimelineEventManager::OwnTimelines() const {
  bool isFirst = !universal_.Worlds.empty() && universal_.Worlds.front() == this;
  if (isFirst) return {&timeline_, &universal_.Timeline};
  return {&timeline_};
}

void PersistentTimelineEventManager::StopTimeline(TimerStopPurpose purpose) {
  for (auto* timeline : OwnTimelines()) timeline->StopTimeline(purpose);
}

void PersistentTimelineEventManager::ResumeTimeline(TimerStopPurpose purpose) {
  for (auto* timeline : OwnTimelines())
    for (auto& [identifier, span] : timeline->ResumeTimeline(purpose))  // which may have ended some of them
      if (timeline->TryGetTimelineEvent(identifier)) saver_.PostponeEvent(identifier, span);
}

// Realizers

void PersistentTimelineEventManager::RegisterListener(IPersistentEventRealizer& realizer) {
  auto& all = persistentEventRealizers_;
  if (std::find(all.begin(), all.end(), &realizer) == all.end()) return all.push_back(&realizer);
  logger_.W("PersistentTimelineEventManager: Attempted to add same realizer multiple times. {0}",
            {classOf(realizer).fullName});
}

void PersistentTimelineEventManager::UnregisterListener(IPersistentEventRealizer& realizer) {
  if (std::erase(persistentEventRealizers_, &realizer)) return;
  logger_.W("PersistentTimelineEventManager: Attempted to remove realizer which hasn't been registered. {0}",
            {classOf(realizer).fullName});
}

}  // namespace ladle::world::inline persistent_timers
