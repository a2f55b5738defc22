/*
 * Moves event worlds from state to state and keeps their timers, the save and other listeners in
 * step. A trigger, a timer that ran out or the claiming of all rewards leads to ChangeToNextState,
 * which picks the next state and hands it to StartState; that one also resumes saved states after
 * loading. The key made of state, world and trigger ties these together: it names the timer, tells
 * whether a timer that ran out still matters, and shows in started_ what this instance has already
 * begun. Initialize has to run first, and saved states wait until the timer registry is ready.
 */
#include "game/events/world/event_world_activation_system.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/events/world/event_world_bundle_ensurer_system.hpp"
#include "game/events/world/event_world_timer_key.hpp"
#include "game/events/world/event_world_triggers.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/events/world/state/event_world_controllers.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline systems {

using enum EventWorldState;
using Keys = EventWorldTimelineEventKeyGenerator;

// Caps the length of a timer, and is therefore also enough to use up what is left of one in
// TriggerEventWorld.
constexpr std::chrono::years longestState{1};

static EventWorldState GetNextState(EventWorldState state) {
  switch (state) {
    case Idle:
      return SilentTimer;
    case SilentTimer:
      return VisibleTimer;
    case VisibleTimer:
      return Active;
    case Active:
      return CollectRewards;
    case CollectRewards:
      return Idle;
  }
  throw std::invalid_argument("GetNextState: Invalid EventWorldState");
}

// Idle waits for a trigger and CollectRewards for the player, so neither has a timer to lose.
static bool HasTimer(EventWorldState state) {
  return state == SilentTimer || state == VisibleTimer || state == Active;
}

static std::string SavedKey(const EventWorldAccessor& world) {
  return Keys::Generate(world.State(), world.WorldId(), world.TriggerId());
}

EventWorldActivationSystem::EventWorldActivationSystem(
    const EventWorldTriggerData& triggers, const EventWorldContextAccessor& worlds,
    QuorEventPassContextAccessor& passes, IEventWorldController& controller, EventWorldBundleEnsurerSystem* bundles,
    IPersistentTimelineEventManager& timeline, IPersistentTimelineEventManipulator& timers,
    IPersistentTimelineRealizationRegistry& realizers, IDataSaveSystem& saves, universe::IWorldManager& world,
    SignalBus& signals, zeph::IZephLogger& logger)
    : triggers_(triggers),
      worlds_(worlds),
      passes_(passes),
      controller_(controller),
      bundles_(bundles),
      timeline_(timeline),
      timers_(timers),
      realizers_(realizers),
      saves_(saves),
      world_(world),
      signals_(signals),
      logger_(logger) {}

void EventWorldActivationSystem::Initialize() {
  realizers_.RegisterListener(*this);
  for (QuorEventPassAccessor* pass : passes_.GetAll())
    listening_ += pass->RegisterToAllRewardsClaimed([this](auto& worldId) { OnAllRewardsClaimed(worldId); });
  listening_ += world_.BindToWorldState([this](bool isActive) { OnWorldActive(isActive); });
  WaitTimersAndStartInitialState(living_.token()).forget();
}

void EventWorldActivationSystem::Dispose() {
  if (living_.isCancelled()) return;
  realizers_.UnregisterListener(*this);
  living_.cancel();
  listening_.clear();
}

// Going on where the save stands

Task<> EventWorldActivationSystem::WaitTimersAndStartInitialState(CancelToken token) {
  // StartState registers a timer where it finds none running, so it must not ask before the
  // registry is ready.
  co_await when([this] { return realizers_.Initialized(); }, token);
  StartSavedStates();
}

/// While this world loaded, the one that the player came from saw to the timers.
void EventWorldActivationSystem::OnWorldActive(bool isActive) {
  // Stays true once set, which lets RealizeEvent tell a world that has been left from one that is
  // not active yet.
  wasActive_ |= isActive;
  if (isActive && realizers_.Initialized()) StartSavedStates();
}

void EventWorldActivationSystem::StartSavedStates() {
  for (EventWorldAccessor* world : worlds_.GetAll()) {
    auto last = started_.find(world->WorldId());
    // The key differs if the state has moved on elsewhere in the meantime; then it is started here
    // too.
    if (last != started_.end() && last->second == SavedKey(*world)) continue;
    // One world's failure does not keep the rest from starting. If the timer's length was what
    // failed, started_ has not been updated, so the next activation tries again.
    try {
      StartState(world->State(), *world, world->TriggerId());
    } catch (const std::exception& failure) {
      logger_.E("Exception at {0}.WaitTimersAndStartInitialState: {1}", {"EventWorldActivationSystem", failure.what()});
    }
  }
}

// What ends a state

void EventWorldActivationSystem::TriggerEventWorld(const std::string& worldId, const std::string& triggerKey) {
  const EventWorldAccessor& world = worlds_.Get(worldId);
  // A copy, as the state changes below. If the same trigger comes again during SilentTimer, both
  // keys are equal and the running timer simply goes on.
  const std::string former = SavedKey(world);
  // Idle is passed whatever the state is, so the next one is SilentTimer and the steps for leaving
  // CollectRewards are skipped.
  ChangeToNextState(Idle, worldId, triggerKey);
  // Its timer runs out now and unheeded, or the new cycle might take it for its own.
  if (former != SavedKey(world) && timers_.IsPersistentEventRunning(former))
    timers_.ReducePersistentEventTime(former, longestState);
}

bool EventWorldActivationSystem::RealizeEvent(const EventInfo& info) {
  if (!Keys::IsValidEventWorldTimelineEventKey(info.Identifier)) return true;
  if (wasActive_ && !world_.IsActive()) return false;  // that is for the world in which the player is now
  const auto [state, worldId, triggerKey] = Keys::DecipherEventKey(info.Identifier);
  // A timer that no longer matches the saved state moves nothing: if the world is Active, the end
  // of its SilentTimer is ignored.
  if (worlds_.IsEventWorld(worldId) && info.Identifier == SavedKey(worlds_.Get(worldId)))
    ChangeToNextState(state, worldId, triggerKey);
  return true;
}

void EventWorldActivationSystem::OnAllRewardsClaimed(const std::string& worldId) {
  const EventWorldAccessor& world = worlds_.Get(worldId);
  if (world.State() == CollectRewards) return ChangeToNextState(CollectRewards, worldId, world.TriggerId());
  logger_.W("Trying to call OnAllRewardsClaimed when current state is " + std::string(enumName(world.State())) +
            " it was meant to be called when state is CollectRewards.");
}

// The step

void EventWorldActivationSystem::ChangeToNextState(EventWorldState state, const std::string& worldId,
                                                   std::string triggerKey) {
  const EventWorldState next = GetNextState(state);
  if (state == CollectRewards) SetIsEventVisited(false, worldId);
  // Before StartState, so that whoever follows the new state finds the reached rewards unlocked.
  if (next == CollectRewards) passes_.Get(worldId).UnlockWhatIsReached();
  StartState(next, worlds_.Get(worldId), std::move(triggerKey));
  saves_.ForceSaveData(false, false).forget();
  // Fired last, when the world is already Idle.
  if (state == CollectRewards) signals_.fire(EventWorldEventOverEvent{worldId});
}

/// A saved state goes on with its timer. Should the save have lost that, the state begins anew rather than never end.
void EventWorldActivationSystem::StartState(EventWorldState state, EventWorldAccessor& world, std::string triggerKey) {
  const std::string key = Keys::Generate(state, world.WorldId(), triggerKey);
  // Comes first because LengthOf throws for an unknown trigger, and then nothing below has been
  // changed.
  if (HasTimer(state) && !timers_.IsPersistentEventRunning(key))
    timeline_.RegisterPersistentEvent(key, LengthOf(state, world, triggerKey), world.WorldId(), "EventWorld", {}, true);
  started_[world.WorldId()] = key;
  // Not reset when the world goes on to Idle, so IsClosing keeps its answer.
  isOver_ |= state == CollectRewards && world.WorldId() == world_.WorldIdentifier();
  if (bundles_) bundles_->OnEventWorldStateChanged(world.WorldId(), state);
  world.StartState(state, key, triggerKey);
}

Utc::duration EventWorldActivationSystem::LengthOf(EventWorldState state, const EventWorldAccessor& world,
                                                   const std::string& triggerKey) const {
  const EventWorldTrigger* trigger = triggers_.Find(world.WorldId(), triggerKey);
  if (!trigger)
    throw std::invalid_argument("Couldn't find trigger data for worldId: " + world.WorldId() +
                                ", triggerIdentifier: " + triggerKey);
  using namespace std::chrono;
  using Hours = duration<double, hours::period>;
  // Fractions count: half an hour becomes 1800 seconds. A length of zero becomes one second, and
  // 9000 hours are cut to a year, which is about 8766.
  const Hours length(state == SilentTimer    ? trigger->silentTimer
                     : state == VisibleTimer ? trigger->visibleTimer
                                             : world.ActiveDuration());
  // A timer without any length would end before its state has begun.
  return round<std::chrono::seconds>(std::clamp<Hours>(length, 1s, longestState));
}

bool EventWorldActivationSystem::IsClosing() const {
  const std::string& here = world_.WorldIdentifier();
  return isOver_ || (worlds_.IsEventWorld(here) && worlds_.Get(here).IsClosing());
}

void EventWorldActivationSystem::SetIsEventVisited(bool visited, const std::string& worldId) {
  controller_.SetIsEventVisited(visited, worldId);
}
bool EventWorldActivationSystem::GetIsEventVisited(const std::string& worldId) const {
  return controller_.GetIsEventVisited(worldId);
}

}  // namespace ladle::world::inline systems
