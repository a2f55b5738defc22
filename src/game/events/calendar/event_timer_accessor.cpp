/*
 * Follows the windows of the weekly events and runs a flow graph when one opens or closes. Watch
 * decides when to look, and OnNextDateDecided turns the dates that are found into openings and
 * closings. Whether an edge was an opening or a closing waits in the window's unreadEdges until
 * GetEventsCurrentState takes it out. Window::told keeps repeated looks from announcing the same
 * edge twice, and flowgraphWorking makes the graphs take turns.
 */
#include "game/events/calendar/event_timer_accessor.hpp"

#include <algorithm>

#include "flow/trigger_system/flow_graph_loader.hpp"
#include "flow/trigger_system/flow_graph_manager.hpp"
#include "foundation/logging/logger.hpp"
#include "game/events/calendar/event_timer_controller.hpp"
#include "game/events/calendar/event_timer_follower.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/contains.hpp"
#include "kernel/waits.hpp"
#include "kernel/while.hpp"

namespace ladle::world::inline accessors {

using namespace std::chrono_literals;

QuorEventTimerAccessor::QuorEventTimerAccessor(zeph::EventTimerData timers, const zeph::EventTimerCheckers& checkers,
                                               zeph::FlowGraphLoader& graphLoader, zeph::FlowGraphManager& graphs,
                                               Factory<QuorEventTimerFollowerSystem, std::string> makeFollower,
                                               IEventTimerController& controller,
                                               IPersistentTimelineRealizationRegistry& registry,
                                               const PersistentUniverseStateData& state,
                                               const universe::IWorldManager& world, IRushEventsNotifier* notifier,
                                               zeph::IZephLogger& logger)
    : EventTimerSystem(std::move(timers), checkers),
      clock_(checkers.clock),
      graphLoader_(graphLoader),
      graphs_(graphs),
      controller_(controller),
      registry_(registry),
      state_(state),
      world_(world),
      notifier_(notifier),
      logger_(logger) {
  // Goes through the base's copy, since the parameter has been moved from. The windows keep
  // pointers into this list, so it must not be changed afterwards. Of two timers for one type the
  // first stays and the second is logged.
  for (const zeph::EventTimer& timer : eventTimerData_.graphTriggers) {
    const auto type = parseEnum<WeeklyEventType>(timer.identifier);
    if (type && !windows_.contains(*type))
      windows_[*type] = {&timer, makeFollower(timer.identifier)};
    else
      logger_.E("QuorEventTimerAccessor: " + timer.identifier + " is no weekly event, or has two windows");
  }
}

void QuorEventTimerAccessor::Initialize() {
  registry_.RegisterListener(*this);
  controller_.SetTriggerData(eventTimerData_.name);
  if (!windows_.empty()) Watch(living_.token()).forget();
}

void QuorEventTimerAccessor::Dispose() {
  // The cancelled token marks a finished disposal, so a second call does nothing.
  if (living_.isCancelled()) return;
  living_.cancel();
  OnDispose();
  registry_.UnregisterListener(*this);
}

// Finding edges

bool QuorEventTimerAccessor::RealizeEvent(const EventInfo& info) {
  // Returns true for foreign events as well, and does nothing else with them.
  if (info.EventName != "EventTimer" || !EventTimerKeyGenerator::IsValidEventTimerKey(info.Identifier)) return true;
  std::string identifier;
  const auto edge = EventTimerEdge(EventTimerKeyGenerator::DecipherEventKey(info.Identifier, identifier));
  const auto type = parseEnum<WeeklyEventType>(identifier);
  if (!type) {
    // The flag is for those who register later, the call for those who already listen.
    oldEventCalledByTimeline = true;
    shouldSafeRemoveOldEvent();
  } else if (windows_.contains(*type)) {
    if (edge == EventTimerEdge::End) windows_.at(*type).follower->OnClosingTimerOver(info.InvocationTime);
    // The earliest possible time makes the condition in Watch true as soon as the world is active.
    nextLook_ = Utc::min();
  }
  return true;
}

/// Looks at the next edge, when the clock is set back, and once a minute, since its zone may change without a word.
Task<> QuorEventTimerAccessor::Watch(CancelToken token) {
  // The gap between the steady clock and the settable one. Setting the clock back by an hour
  // widens it by an hour, which Watch notices; moving it forward simply reaches nextLook_ sooner.
  auto setBack = [this] { return clock_.steadyUtc() - clock_.utc(); };
  co_await nextFrameWhen([this] { return registry_.Initialized() && world_.LoadingComplete(); }, token);
  for (Utc::duration known = setBack();; known = setBack()) {
    co_await when([&] { return world_.IsActive() && (clock_.utc() >= nextLook_ || setBack() > known + 1s); }, token);
    // Set before the check, so that OnNextDateDecided can pull it closer but not push it past a
    // minute.
    nextLook_ = clock_.utc() + 1min;
    try {
      CheckEventTimers();
    } catch (const std::exception&) {
      logger_.E("QuorEventTimerAccessor: the calendar cannot be read", {}, std::current_exception());
      co_return;
    }
    // An edge that is already past would otherwise make the loop look again without a pause.
    nextLook_ = std::max(nextLook_, clock_.utc() + 10ms);
  }
}

void QuorEventTimerAccessor::OnNextDateDecided(const std::string& identifier, Utc nextDate, bool isStartDate,
                                               zeph::CheckPurpose purpose) {
  const auto type = parseEnum<WeeklyEventType>(identifier);
  if (!type) return;
  Window& window = windows_.at(*type);
  // While the closing graph runs, new dates are turned away; Close checks the timer again once it
  // is done.
  if (window.told == Told::Closing) return;

  // What is over ends before the next timer is saved, or a crash between the two would carry it into another week.
  const bool isOpen = !isStartDate;
  // An open window with another end date than the one being followed is a different run, so the
  // old one has to be closed first.
  const bool goesOn = isOpen && window.follower->IsFollowing(nextDate);
  if (purpose.shouldCallGraph && !goesOn && HasRunToEnd(*type, window)) return Close(*type, living_.token()).forget();

  window.nextEdge = nextDate;
  window.follower->NextDateDecided(nextDate, isStartDate);
  nextLook_ = std::min(nextLook_, nextDate);
  if (notifier_ && *type != WeeklyEventType::WeekendOffer)
    notifier_->SetRushEventNotification(*type, nextDate, isStartDate);

  if (!isOpen || !purpose.shouldCallGraph) return;
  // Later looks at the same open window find Opening here and stop below, unless another try was
  // asked for.
  const bool isNew = std::exchange(window.told, Told::Opening) != Told::Opening;
  if (!isNew && !purpose.isTryTriggerAgain) return;
  // A repeated try does not queue a second opening while the first is still unread.
  if (!contains(window.unreadEdges, true)) window.unreadEdges.push_back(true);
  RunGraph(window.timer->startEventGraph, living_.token()).forget();
}

/// That may be one from before this world was loaded, also if only its rewards are left of it.
bool QuorEventTimerAccessor::HasRunToEnd(WeeklyEventType type, const Window& window) const {
  // What was told in this session comes before the save: Opening means a run still to be closed,
  // Closed means that it is done. With nothing told yet, the saved record decides.
  if (window.told != Told::Nothing) return window.told == Told::Opening;
  const auto record = state_.persistentWeeklyEventData.Find(type);
  return record && (record->started || record->shouldClaim);
}

// Running graphs

Task<> QuorEventTimerAccessor::Close(WeeklyEventType type, CancelToken token) {
  Window& window = windows_.at(type);
  window.told = Told::Closing;
  window.unreadEdges = {false};  // an opening that is still unread has come too late
  // The same graph serves both edges; the false queued above is what marks this one as a closing.
  co_await RunGraph(window.timer->startEventGraph, token);
  // Disposal may have come during the wait, and then neither the window nor the timer may be
  // touched.
  token.throwIfCancelled();
  window.told = Told::Closed;
  CheckTimer(*window.timer, {});
}

/// What goes wrong with a graph is logged by its loader and its manager.
Task<> QuorEventTimerAccessor::RunGraph(std::string address, CancelToken token) {
  auto graph = co_await graphLoader_.GetFlowGraph(address, token);
  co_await when([this] { return !flowgraphWorking; }, token);
  // Nothing is awaited between the check and this guard, so two waiting graphs cannot both take
  // the turn.
  While working(flowgraphWorking);
  co_await graphs_.ExecuteFlowGraph(token, graph);
}

bool QuorEventTimerAccessor::HasState(WeeklyEventType type) const {
  return windows_.contains(type) && !windows_.at(type).unreadEdges.empty();
}

// Reading consumes the edge, oldest first, so ask HasState beforehand; with none left this throws.
// A closing followed by a new opening reads false, then true.
bool QuorEventTimerAccessor::GetEventsCurrentState(WeeklyEventType type) {
  if (!HasState(type)) throw std::logic_error(std::string(enumName(type)) + " has no edge to read");
  std::deque<bool>& edges = windows_.at(type).unreadEdges;
  const bool isStarted = edges.front();
  edges.pop_front();
  return isStarted;
}

void QuorEventTimerAccessor::TryToTriggerEventAgain(WeeklyEventType type) {
  if (windows_.contains(type)) TryTriggerEventAgain(*windows_.at(type).timer);
}

// Listeners

Subscription QuorEventTimerAccessor::RegisterToRemainingTime(WeeklyEventType type,
                                                             TimelineEventSystem::TimelineTick callback) {
  // For a type without a window the callback is dropped and the subscription is empty.
  if (!windows_.contains(type)) return {};
  return windows_.at(type).follower->RegisterToOnRemainingTime(std::move(callback));
}

Subscription QuorEventTimerAccessor::RegisterToSafeRemoveOldEvents(std::function<void()> callback) {
  // Makes up for an old event found before registration. The callback stays registered, so it can
  // be called again for a later one.
  if (oldEventCalledByTimeline) callback();
  return shouldSafeRemoveOldEvent.add(std::move(callback));
}

}  // namespace ladle::world::inline accessors
