/*
 * Joins the content, saved state and running timer of each event world in one accessor. StartState
 * has the controller change the state and then follows the timer whose key it was given. Changes
 * come back as signals, which the context accessor passes to the listeners of the world concerned.
 * Its Initialize has to run first: until then Get finds no world and no signal is forwarded.
 */
#include "game/events/world/state/event_world_accessors.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/world/state/event_world_controllers.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline accessors {

// One

EventWorldAccessor::EventWorldAccessor(std::string worldId, const UniverseData& universeData,
                                       const PersistentUniverseStateData& universeState,
                                       IEventWorldController& controller,
                                       TimelineEventSystem::ITimelineEventTrackerHandler& trackers,
                                       IPersistentTimelineEventManipulator& timers)
    : worldId_(std::move(worldId)),
      data_(Find(universeData.eventWorldData, worldId_)),
      saved_(universeState.persistentEventWorldData.Find(worldId_)),
      controller_(controller),
      trackers_(trackers),
      timers_(timers) {
  // The getters dereference both pointers without asking, so a world that lacks either must fail
  // here.
  if (!data_) throw EventWorldMissingWorldIdException(worldId_, "EventWorldData");
  if (!saved_) throw EventWorldMissingWorldIdException(worldId_, "EventWorldState");
}

EventWorldState EventWorldAccessor::State() const {
  return saved_->state;
}
const std::string& EventWorldAccessor::TriggerId() const {
  return saved_->triggerId;
}
float EventWorldAccessor::ActiveDuration() const {
  return data_->activeDuration;
}
const std::string& EventWorldAccessor::NotificationItemAddress() const {
  return data_->notificationItemAddress;
}
const std::string& EventWorldAccessor::FullscreenUIAddress() const {
  return data_->fullscreenUIAddress;
}

bool EventWorldAccessor::IsClosing() const {
  constexpr std::chrono::minutes lastCall{30};
  if (State() == EventWorldState::CollectRewards) return true;
  // The time counts only while a timer is bound, since StartState sets it to zero and that would
  // look like the last minutes. An active event with 29 minutes left is closing; one with exactly
  // 30, or without a timer, is not.
  return State() == EventWorldState::Active && counting_.isActive() && remainingTime_ < lastCall;
}

Subscription EventWorldAccessor::RegisterToEventWorldStateChange(StateListener listener) {
  Subscription listening = stateChanged_.add(listener);
  // The newcomer hears the present state before this returns, so he needs no separate query, but
  // what his listener uses must be ready before he registers. An empty trigger id is replaced by a
  // readable one.
  listener(worldId_, State(), TriggerId().empty() ? "initialTrigger" : TriggerId());
  return listening;
}

void EventWorldAccessor::StartState(EventWorldState state, std::string eventKey, const std::string& triggerKey) {
  eventKey_ = std::move(eventKey);
  // The old timer is let go before the state changes, so whoever asks IsClosing during the change
  // doesn't get the previous state's time.
  counting_.end();
  remainingTime_ = {};
  controller_.ChangeEventWorldState(worldId_, state, triggerKey);
  // An empty key means a state without a timer: nothing is bound, and DebugStartEventWorld has
  // nothing to shorten.
  if (eventKey_.empty()) return;
  // Shortening comes before binding, so the first time reported is already the shortened one.
  if (state == EventWorldState::VisibleTimer) ShortenTimerTo(LongestCountdown);
  counting_ = trackers_.GetTracker(eventKey_)->BindToRemainingTime(
      [this](Utc::duration remaining) { timerTick_(remainingTime_ = remaining); });
}

void EventWorldAccessor::DebugStartEventWorld() {
  if (!eventKey_.empty()) ShortenTimerTo(std::chrono::milliseconds(3600));
}

void EventWorldAccessor::ShortenTimerTo(Utc::duration wholeLength) {
  const std::string key = eventKey_;  // a timer that ends by this starts the next state
  // Only ever shortens. With 100 seconds left and 3.6 wanted, the excess is 96.4 and is taken off;
  // with 2 left it is -1.6, and the timer stays as it is.
  const auto excess = std::chrono::seconds(trackers_.GetTracker(key)->SecondsLeft()) - wholeLength;
  if (excess > excess.zero()) timers_.ReducePersistentEventTime(key, excess);
}

// All

EventWorldContextAccessor::EventWorldContextAccessor(SignalBus& signals, Factory<EventWorldAccessor, std::string> make,
                                                     const UniverseData& universeData,
                                                     const PersistentUniverseStateData& universeState)
    : signals_(signals), make_(make), universeData_(universeData), universeState_(universeState) {}

void EventWorldContextAccessor::Initialize() {
  // The worlds are added before the subscription, because its handler looks them up with Get,
  // which throws for one that isn't there.
  for (const EventWorldData& world : universeData_.eventWorldData)
    accessors_.Add(world.worldId, Generate(world.worldId));
  listening_ = signals_.on<EventWorldStateChangedEvent>([this](const EventWorldStateChangedEvent& event) {
    Get(event.WorldId).stateChanged_(event.WorldId, event.State, event.TriggerId);
  });
}

EventWorldAccessor& EventWorldContextAccessor::Get(const std::string& worldId) const {
  if (auto* found = accessors_.Find(worldId)) return **found;
  throw EventWorldMissingWorldIdException(worldId, "EventWorldContextAccessor");
}

std::vector<EventWorldAccessor*> EventWorldContextAccessor::GetAll() const {
  std::vector<EventWorldAccessor*> all;
  for (auto& [worldId, accessor] : accessors_) all.push_back(accessor.get());
  return all;
}

std::vector<std::string> EventWorldContextAccessor::GetAllIdentifiers() const {
  std::vector<std::string> all;
  for (auto& [worldId, accessor] : accessors_) all.push_back(worldId);
  return all;
}

bool EventWorldContextAccessor::IsEventWorldTriggerStartedBefore() const {
  return universeState_.eventWorldTriggerStartedBefore;
}
bool EventWorldContextAccessor::ShouldTriggerInitialEventDueToGameUpdate() const {
  return universeState_.shouldTriggerInitialEventDueToGameUpdate;
}
const std::string& EventWorldContextAccessor::HomeWorld() const {
  return universeState_.latestWorld;
}

void EventWorldContextAccessor::DebugStartEventWorld() {
  // Worlds without a running timer key are passed over by the accessor itself.
  for (EventWorldAccessor* world : GetAll()) world->DebugStartEventWorld();
}

}  // namespace ladle::world::inline accessors
