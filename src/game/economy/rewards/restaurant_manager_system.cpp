/*
 * Runs the manager's time as a persistent timer and passes what is left of it to the offline
 * earning accessor. Initialize binds to the tracker of that timer; IncreaseManagerDuration starts
 * or lengthens the timer, hands on the extra hours and binds again.
 */
#include "game/economy/rewards/restaurant_manager_system.hpp"

#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/controllers/offline_earning_controller.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

RestaurantManagerSystem::RestaurantManagerSystem(OfflineEarningAccessor& accessor,
                                                 IOfflineEarningController& controller,
                                                 IPersistentTimelineEventManager& timers,
                                                 IPersistentTimelineEventManipulator& manipulator,
                                                 TimelineEventSystem::ITimelineEventTrackerHandler& trackers,
                                                 SignalBus& signals)
    : accessor_(accessor),
      controller_(controller),
      timers_(timers),
      manipulator_(manipulator),
      trackers_(trackers),
      signals_(signals) {}

void RestaurantManagerSystem::Initialize() {
  Follow();
}

void RestaurantManagerSystem::Follow() {
  // Assigning puts the new binding in the place of the former one, so following_ holds one at a
  // time.
  following_ =
      trackers_.GetTracker(accessor_.TimelineIdentifier())->BindToRemainingTime([this](Utc::duration remainingTime) {
        accessor_.OnRemainingTimeChanged(remainingTime);
      });
}

void RestaurantManagerSystem::IncreaseManagerDuration(float durationIncrease, float extraHours) {
  const std::string& timer = accessor_.TimelineIdentifier();
  // The increase is given in hours and may be a fraction: 1.5 becomes 5400 seconds.
  auto increase =
      std::chrono::duration_cast<Utc::duration>(std::chrono::duration<float, std::ratio<3600>>(durationIncrease));
  // Only a timer that is not running is registered and reported as an activation; a running one
  // just gets more time and no event is fired.
  if (!manipulator_.IsPersistentEventRunning(timer)) {
    // The event carries whole hours, cut off and not rounded: 1.5 is told as 1.
    signals_.fire(ManagerActivatedEvent{toText(int(durationIncrease))});
    timers_.RegisterPersistentEvent(timer, increase, timer, "OfflineManager",
                                    {TimelineEventSystem::TimerStopPurpose::OnPause}, true);
  } else {
    manipulator_.IncreasePersistentEventTime(timer, increase);
  }
  controller_.SetManagerExtraHours(extraHours);
  // Follows the tracker as it is after the timer was registered or lengthened.
  Follow();
}

}  // namespace ladle::world
