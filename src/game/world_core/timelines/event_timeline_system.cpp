#include "game/world_core/timelines/event_timeline_system.hpp"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "kernel/class.hpp"
#include "kernel/console.hpp"
#include "kernel/random.hpp"
#include "kernel/waits.hpp"
#include "services/crashes/crash_reports.hpp"

namespace ladle::world::TimelineEventSystem {

CLASS_SPACE("TimelineEventSystem")

static bool stopsFor(const ITimelineEvent& event, TimerStopPurpose purpose) {
  auto& purposes = event.StopPurposes();
  return std::find(purposes.begin(), purposes.end(), purpose) != purposes.end();
}

/// As others write them: "9f1c2a4e-5b7d-4e0a-8c33-1d2e3f4a5b6c".
static std::string newIdentifier(Random& random) {
  unsigned long long high = random.next(), low = random.next();
  char text[37];
  std::snprintf(text, sizeof text, "%08llx-%04llx-4%03llx-%04llx-%012llx", high >> 32, high >> 16 & 0xffff,
                high & 0xfff, 0x8000 | (low >> 48 & 0x3fff), low & 0xffff'ffff'ffff);
  return text;
}

TimelineSystem::TimelineSystem(const Clock& clock, Random& random, zeph::IZephLogger& logger, CrashReporter* crashes)
    : clock_(clock), random_(random), logger_(logger), crashes_(crashes) {}

void TimelineSystem::Dispose() {
  events_.clear();
  cts_.cancel();
}

std::shared_ptr<ITimelineEvent> TimelineSystem::TryGetTimelineEvent(const std::string& identifier) const {
  for (auto& event : events_)
    if (event->GetIdentifier() == identifier) return event;
  return nullptr;
}

Subscription TimelineSystem::SubscribeToInvocationTimeChanged(InvocationTimeChanged callback) {
  return invocationTimeChanged_.add(std::move(callback));
}

// Adding

void TimelineSystem::AddEvent(Utc invocationTime, std::function<void()> action, std::string identifier) {
  if (identifier.empty()) {
    identifier = newIdentifier(random_);
    if (crashes_) crashes_->log("GUID Created " + identifier);
  }
  AddEvent(
      {std::make_shared<TimelineEvent>(std::move(identifier), clock_.steadyUtc(), invocationTime, std::move(action))});
}

void TimelineSystem::AddEvent(std::vector<std::shared_ptr<ITimelineEvent>> events) {
  for (auto& event : events) {
    if (TryGetTimelineEvent(event->GetIdentifier())) {
      logger_.W("TimelineSystem: Attempted to add event with key " + event->GetIdentifier() +
                ". This key has already been added before, so it will be ignored.");
      continue;
    }
    event->SetInvocationTime(FreeMoment(event->GetInvocationTime()));
    events_.push_back(std::move(event));
  }
  PlanNext();
}

Utc TimelineSystem::FreeMoment(Utc moment) const {
  auto isTaken = [&](auto& event) { return event->StopRequestCounter == 0 && event->GetInvocationTime() == moment; };
  while (std::any_of(events_.begin(), events_.end(), isTaken)) moment += std::chrono::milliseconds(1);
  return moment;
}

// Waiting

std::shared_ptr<ITimelineEvent> TimelineSystem::Earliest() const {
  std::shared_ptr<ITimelineEvent> earliest;
  for (auto& event : events_) {
    if (event->StopRequestCounter > 0) continue;
    if (!earliest || event->GetInvocationTime() < earliest->GetInvocationTime()) earliest = event;
  }
  return earliest;
}

void TimelineSystem::PlanNext() {
  if (midEventCall_) return;  // it is planned after that
  cts_.cancel();
  cts_ = {};
  WaitForNext(cts_.token()).forget();
}

Task<> TimelineSystem::WaitForNext(CancelToken token) {
  while (auto next = Earliest()) {
    auto hasCome = [this, due = next->GetInvocationTime()] { return clock_.steadyUtc() >= due; };
    if (!co_await when(hasCome, token).quietly()) co_return;
    Run(next);
  }
}

void TimelineSystem::Run(const std::shared_ptr<ITimelineEvent>& event) {
  midEventCall_ = true;
  try {
    event->OnTimelineEvent();
  } catch (...) {
    logger_.W("TimelineSystem: An error occured during event execution. {0}",
              {console::describe(std::current_exception())});
  }
  std::erase(events_, event);
  midEventCall_ = false;
}

// Moving

void TimelineSystem::ReduceEventInvocationTime(const std::string& identifier, Utc::duration amount) {
  if (!TryGetTimelineEvent(identifier))
    throw std::invalid_argument(
        "TimelineSystem: Trying to reduce duration of timeline event but there is no timeline event with identifier: " +
        identifier);
  Move(identifier, -amount);
}

void TimelineSystem::IncreaseEventInvocationTime(const std::string& identifier, Utc::duration amount) {
  if (!TryGetTimelineEvent(identifier))
    throw std::invalid_argument(
        "TimelineSystem: Trying to increase duration of timeline event but there is no timeline event with "
        "identifier: " +
        identifier);
  Move(identifier, amount);
}

void TimelineSystem::Move(const std::string& identifier, Utc::duration change) {
  auto event = TryGetTimelineEvent(identifier);
  event->SetInvocationTime(FreeMoment(event->GetInvocationTime() + change));
  PlanNext();
  invocationTimeChanged_(identifier, int(std::chrono::duration_cast<std::chrono::seconds>(change).count()));
}

void TimelineSystem::StopTimeline(TimerStopPurpose purpose) {
  for (auto& event : events_) {
    if (!stopsFor(*event, purpose)) continue;
    if (event->StopRequestCounter++ == 0) event->CounterStopTime = clock_.steadyUtc();
  }
  PlanNext();
}

std::map<std::string, Utc::duration> TimelineSystem::ResumeTimeline(TimerStopPurpose purpose) {
  std::map<std::string, Utc::duration> resumed;
  for (auto& event : events_) {
    if (!stopsFor(*event, purpose) || event->StopRequestCounter == 0 || --event->StopRequestCounter > 0) continue;
    Utc::duration span = clock_.steadyUtc() - event->CounterStopTime;
    event->SetInvocationTime(event->GetInvocationTime() + span);
    resumed[event->GetIdentifier()] = span;
  }
  for (auto& [identifier, span] : resumed)
    invocationTimeChanged_(identifier, int(std::lrint(std::chrono::duration<float>(span).count())));
  PlanNext();
  return resumed;
}

}  // namespace ladle::world::TimelineEventSystem
