#pragma once
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// The manager whom the player can hire for some time: as long as he is there, the truck earns for more hours.
class RestaurantManagerSystem final : public IInitializable {
 public:
  INJECTED(RestaurantManagerSystem,
           (OfflineEarningAccessor & accessor, IOfflineEarningController& controller,
            IPersistentTimelineEventManager& timers, IPersistentTimelineEventManipulator& manipulator,
            TimelineEventSystem::ITimelineEventTrackerHandler& trackers, SignalBus& signals));

  void Initialize() override;
  /// Hires him, or keeps him for longer. The truck may earn for `extraHours` then.
  void IncreaseManagerDuration(float durationIncrease, float extraHours);

 private:
  void Follow();

  OfflineEarningAccessor& accessor_;
  IOfflineEarningController& controller_;
  IPersistentTimelineEventManager& timers_;
  IPersistentTimelineEventManipulator& manipulator_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
  SignalBus& signals_;
  Subscription following_;
};

}  // namespace ladle::world::inline systems
