#pragma once
#include <functional>
#include <list>
#include <string>
#include <vector>

#include "flow/triggers/event_trigger.hpp"
#include "game/data/forward.hpp"
#include "game/events/world/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline ui {
class IUIElementGate;
}

namespace ladle::world::inline systems {

/// The signal that starts an event world's cycle, and how long it then takes until the world opens.
struct EventWorldTrigger : zeph::EventTrigger {
  std::string triggerIdentifier;  // saved, and part of the timers' keys: so without '@'
  std::string targetWorldId;
  float silentTimer = 0, visibleTimer = 0;  // hours
  bool isInitialTrigger = false;            // counts only until any event world has had a cycle begun
  int leastLevel = 0;                       // of the restaurant
  DESCRIBED(EventWorldTrigger);
};

struct EventWorldTriggerData {
  std::vector<EventWorldTrigger> triggers;

  /// The first that fits, if any does.
  const EventWorldTrigger* Find(const std::string& worldId, const std::string& triggerIdentifier) const;
  DESCRIBED(EventWorldTriggerData);
};

/// Starts a cycle whenever its trigger's signal comes, unless it may not start yet.
class EventWorldTriggerFollower final {
 public:
  EventWorldTriggerFollower(EventWorldTrigger trigger, SignalBus& signals, EventWorldActivationSystem& activation,
                            const EventWorldContextAccessor& worlds,
                            std::function<bool(const EventWorldTrigger&)> mayStart);
  EventWorldTriggerFollower(const EventWorldTriggerFollower&) = delete;

 private:
  const EventWorldTrigger trigger_;
  Subscription following_;
};

/// Has a follower for each trigger. After an update it gives a first cycle to players who are past its usual trigger.
class EventWorldTriggerSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(EventWorldTriggerSystem,
           (const EventWorldTriggerData& data, SignalBus& signals, EventWorldActivationSystem& activation,
            const EventWorldContextAccessor& worlds, const MissionSystemAccessor& missions,
            const universe::IWorldManager& world, const UniverseData& universe, const LevelAccessor& level,
            const IUIElementGate* gate));
  void Initialize() override;
  void Dispose() override { followers_.clear(); }

 private:
  bool IsExperienced() const;
  /// None begins that would pass before the player can see it.
  bool MayStart(const EventWorldTrigger& trigger) const;

  const EventWorldTriggerData& data_;
  SignalBus& signals_;
  EventWorldActivationSystem& activation_;
  const EventWorldContextAccessor& worlds_;
  const MissionSystemAccessor& missions_;
  const universe::IWorldManager& world_;
  const UniverseData& universe_;
  const LevelAccessor& level_;
  const IUIElementGate* gate_;  // none where no tutorials are
  std::list<EventWorldTriggerFollower> followers_;
};

}  // namespace ladle::world::inline systems
