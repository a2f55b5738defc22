#pragma once
#include <map>

#include "game/events/world/state/forward.hpp"
#include "game/online/push/tags/quor_push_system.hpp"
#include "game/world_core/interfaces/rush_events_notifier.hpp"
#include "kernel/clock.hpp"

namespace ladle::world::inline ui {
class IUIElementGate;
}

// Both write their tag whenever the player leaves: at a pause, and when the world ends. They delete it when a world
// starts. It says the hours to go.
namespace ladle::world::inline systems {

/// Keeps the tag "WorldEvent": when the event world that is announced opens. Nobody is called before ten o'clock.
class PushEventWorldsNotifierSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(PushEventWorldsNotifierSystem,
           (QuorPushSystem & push, const EventWorldContextAccessor& eventWorlds, const Clock& clock))
      : push_(push), eventWorlds_(eventWorlds), clock_(clock) {}

  void Initialize() override;
  void Dispose() override;
  /// Deletes it when no event world is announced.
  void WriteTag();

  void EventWorldStateChanged(const std::string& worldId, EventWorldState state);
  /// Of the countdown of the world that is announced.
  void SetRemainingTime(Utc::duration remainingTime) { opening_ = clock_.utc() + remainingTime; }

 private:
  void Follow(EventWorldAccessor& world);

  QuorPushSystem& push_;
  const EventWorldContextAccessor& eventWorlds_;
  const Clock& clock_;
  std::string announced_;  // empty: none
  Utc opening_{};
  Subscriptions following_;
};

/// Keeps the tag "WeeklyEventStart": when the next rush begins. Nobody is called who could not see it yet.
class PushRushEventsNotifierSystem final : public IRushEventsNotifier, public IInitializable, public IDisposable {
 public:
  INJECTED(PushRushEventsNotifierSystem, (QuorPushSystem & push, const IUIElementGate* gate, const Clock& clock))
      : push_(push), gate_(gate), clock_(clock) {}

  void Initialize() override;
  void Dispose() override { WriteTag(); }
  /// Deletes it while there is no beginning to tell.
  void WriteTag();
  void SetRushEventNotification(WeeklyEventType type, Utc nextTime, bool isStartDate) override;

 private:
  QuorPushSystem& push_;
  const IUIElementGate* gate_;  // none where no tutorials are
  const Clock& clock_;
  std::map<WeeklyEventType, Utc> starts_;
};

}  // namespace ladle::world::inline systems
