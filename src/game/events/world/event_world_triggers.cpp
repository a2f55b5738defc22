/*
 * Turns game signals into the start of event world cycles. At Initialize the system makes a
 * follower for each trigger whose world is known; a follower listens for its trigger's signal,
 * checks the conditions and calls TriggerEventWorld. The activation system searches the same
 * trigger data through Find when it needs a timer's length. At its end, Initialize may itself fire
 * a signal that stands for an app update.
 */
#include "game/events/world/event_world_triggers.hpp"

#include "game/data/universe_data.hpp"
#include "game/events/world/event_world_activation_system.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/presentation/panels/openable_ui_element.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/level_accessor.hpp"

namespace ladle::world::inline systems {

FIELDS_OF(EventWorldTrigger, EventTrigger, triggerIdentifier, targetWorldId, silentTimer, visibleTimer,
          isInitialTrigger, leastLevel)
FIELDS(EventWorldTriggerData, triggers)

constexpr int UPDATETRIGGER_MISSONCOUNT = 30;

const EventWorldTrigger* EventWorldTriggerData::Find(const std::string& worldId,
                                                     const std::string& triggerIdentifier) const {
  // The first match wins, and null means that no trigger fits the pair.
  for (const EventWorldTrigger& trigger : triggers)
    if (trigger.targetWorldId == worldId && trigger.triggerIdentifier == triggerIdentifier) return &trigger;
  return nullptr;
}

// The handler holds this and references to the systems, so the follower must stay where it was
// built and must not outlive them.
EventWorldTriggerFollower::EventWorldTriggerFollower(EventWorldTrigger trigger, SignalBus& signals,
                                                     EventWorldActivationSystem& activation,
                                                     const EventWorldContextAccessor& worlds,
                                                     std::function<bool(const EventWorldTrigger&)> mayStart)
    : trigger_(std::move(trigger)),
      following_(
          trigger_.Follow(signals, [this, &activation, &worlds, mayStart = std::move(mayStart)](const AnySignal&) {
            // An initial trigger is for a first start, so it does nothing once a trigger has been
            // started before.
            if (trigger_.isInitialTrigger && worlds.IsEventWorldTriggerStartedBefore()) return;
            // An empty mayStart sets no condition.
            if (mayStart && !mayStart(trigger_)) return;
            activation.TriggerEventWorld(trigger_.targetWorldId, trigger_.triggerIdentifier);
          })) {}

EventWorldTriggerSystem::EventWorldTriggerSystem(const EventWorldTriggerData& data, SignalBus& signals,
                                                 EventWorldActivationSystem& activation,
                                                 const EventWorldContextAccessor& worlds,
                                                 const MissionSystemAccessor& missions,
                                                 const universe::IWorldManager& world, const UniverseData& universe,
                                                 const LevelAccessor& level, const IUIElementGate* gate)
    : data_(data),
      signals_(signals),
      activation_(activation),
      worlds_(worlds),
      missions_(missions),
      world_(world),
      universe_(universe),
      level_(level),
      gate_(gate) {}

void EventWorldTriggerSystem::Initialize() {
  // The universe's data may be newer than the triggers, and have done away with their world.
  for (const EventWorldTrigger& trigger : data_.triggers)
    if (worlds_.IsEventWorld(trigger.targetWorldId))
      followers_.emplace_back(trigger, signals_, activation_, worlds_,
                              [this](const EventWorldTrigger& one) { return MayStart(one); });
  // Comes after the loop, so that the followers are already listening when the signal is fired.
  if (worlds_.ShouldTriggerInitialEventDueToGameUpdate() && IsExperienced())
    signals_.fire(TriggerEventWorldDueToAppUpdateEvent{});
}

bool EventWorldTriggerSystem::MayStart(const EventWorldTrigger& trigger) const {
  // Without a gate nothing is held back. With a leastLevel of 12, level 11 is refused and 12 may
  // start.
  return !(gate_ && gate_->IsHeldBack("events")) && level_.Level() >= trigger.leastLevel;
}

bool EventWorldTriggerSystem::IsExperienced() const {
  // In the first world it takes 30 completed missions, so 29 are not enough; in another world the
  // count is not looked at. The list of worlds must not be empty, or at() throws.
  return world_.WorldIdentifier() != universe_.allWorldIdentifiers.at(0).identifier ||
         missions_.CompletedMissionCount() >= UPDATETRIGGER_MISSONCOUNT;
}

}  // namespace ladle::world::inline systems
