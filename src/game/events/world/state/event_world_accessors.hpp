#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/collections/zeph_dictionary.hpp"
#include "game/data/forward.hpp"
#include "game/events/world/state/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// One event world: what the content says of it, where it stands in its cycle, and how long that will last.
class EventWorldAccessor final {
 public:
  using StateListener = std::function<void(const std::string& worldId, EventWorldState, const std::string& triggerId)>;
  /// No event is announced earlier than this.
  static constexpr std::chrono::hours LongestCountdown{24};

  /// Throws EventWorldMissingWorldIdException unless both content and save have the world.
  INJECTED(EventWorldAccessor,
           (std::string worldId, const UniverseData& universeData, const PersistentUniverseStateData& universeState,
            IEventWorldController& controller, TimelineEventSystem::ITimelineEventTrackerHandler& trackers,
            IPersistentTimelineEventManipulator& timers));

  const std::string& WorldId() const { return worldId_; }
  EventWorldState State() const;
  const std::string& TriggerId() const;
  /// In hours.
  float ActiveDuration() const;
  const std::string& NotificationItemAddress() const;
  const std::string& FullscreenUIAddress() const;
  /// What the countdown said last; zero in a state without a timer.
  Utc::duration RemainingTime() const { return remainingTime_; }
  /// Too late to buy what needs time to pay off: in the last half hour, and while the rewards wait.
  bool IsClosing() const;

  /// Calls back at once, and at each start of a state. That may be the same state again.
  Subscription RegisterToEventWorldStateChange(StateListener listener);
  /// Calls back with the remaining time at each start of a state but Idle, and then twice a second.
  Subscription RegisterToTimers(std::function<void(Utc::duration remaining)> listener) {
    return timerTick_.add(std::move(listener));
  }

  /// For the activation system: saves the state, and counts down to the timer of that key. Idle has none.
  void StartState(EventWorldState state, std::string eventKey, const std::string& triggerKey);
  /// The present state's timer ends in a moment.
  void DebugStartEventWorld();

 private:
  friend class EventWorldContextAccessor;
  void ShortenTimerTo(Utc::duration wholeLength);

  std::string worldId_;
  const EventWorldData* data_;
  std::shared_ptr<const PersistentEventWorldData> saved_;
  IEventWorldController& controller_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
  IPersistentTimelineEventManipulator& timers_;

  std::string eventKey_;
  Utc::duration remainingTime_{};
  Event<const std::string&, EventWorldState, const std::string&> stateChanged_;
  Event<Utc::duration> timerTick_;
  Subscription counting_;
};

/// All event worlds, in the order of the universe's data.
class EventWorldContextAccessor final : public IInitializable, public IDisposable {
 public:
  INJECTED(EventWorldContextAccessor,
           (SignalBus & signals, Factory<EventWorldAccessor, std::string> make, const UniverseData& universeData,
            const PersistentUniverseStateData& universeState));
  void Initialize() override;
  void Dispose() override { listening_.end(); }

  /// Throws EventWorldMissingWorldIdException.
  EventWorldAccessor& Get(const std::string& worldId) const;
  std::vector<EventWorldAccessor*> GetAll() const;
  std::vector<std::string> GetAllIdentifiers() const;
  bool IsEventWorld(const std::string& worldId) const { return accessors_.Contains(worldId); }
  /// One of the caller's own, which hears of no changes.
  Owned<EventWorldAccessor> Generate(const std::string& worldId) const { return make_(worldId); }

  bool IsEventWorldTriggerStartedBefore() const;
  bool ShouldTriggerInitialEventDueToGameUpdate() const;
  /// The ordinary world in which the player was last.
  const std::string& HomeWorld() const;
  void DebugStartEventWorld();

 private:
  SignalBus& signals_;
  Factory<EventWorldAccessor, std::string> make_;
  const UniverseData& universeData_;
  const PersistentUniverseStateData& universeState_;
  zeph::ZephDictionary<std::string, Owned<EventWorldAccessor>> accessors_;
  Subscription listening_;
};

}  // namespace ladle::world::inline accessors
