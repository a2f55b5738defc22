#pragma once
#include <map>
#include <string>

#include "foundation/forward.hpp"
#include "game/events/world/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline systems {

/// Takes each event world round its cycle: Idle, SilentTimer, VisibleTimer, Active, CollectRewards. A trigger begins
/// it, timers end the next three states, and the last ends when the rewards are collected.
///
/// A timer counts from the moment its state starts, so whoever was away for long misses nothing that had not begun.
class EventWorldActivationSystem final : public Lifetime,
                                         public IPersistentEventRealizer,
                                         public IClosingWorld,
                                         public IInitializable,
                                         public IDisposable {
 public:
  INJECTED(EventWorldActivationSystem,
           (const EventWorldTriggerData& triggers, const EventWorldContextAccessor& worlds,
            QuorEventPassContextAccessor& passes, IEventWorldController& controller,
            EventWorldBundleEnsurerSystem* bundles, IPersistentTimelineEventManager& timeline,
            IPersistentTimelineEventManipulator& timers, IPersistentTimelineRealizationRegistry& realizers,
            IDataSaveSystem& saves, universe::IWorldManager& world, SignalBus& signals, zeph::IZephLogger& logger));
  void Initialize() override;
  void Dispose() override;

  /// Begins a cycle, also in the midst of one.
  void TriggerEventWorld(const std::string& worldId, const std::string& triggerKey);
  /// Starts the state after this one. Throws, and changes nothing, for an unknown world, trigger or state.
  void ChangeToNextState(EventWorldState state, const std::string& worldId, std::string triggerKey);
  bool RealizeEvent(const EventInfo& info) override;
  /// Never an ordinary world. One whose event has ended stays so until the player is home.
  bool IsClosing() const override;

  void SetIsEventVisited(bool visited, const std::string& worldId);
  bool GetIsEventVisited(const std::string& worldId) const;

 private:
  void StartState(EventWorldState state, EventWorldAccessor& world, std::string triggerKey);
  Utc::duration LengthOf(EventWorldState state, const EventWorldAccessor& world, const std::string& triggerKey) const;
  void OnAllRewardsClaimed(const std::string& worldId);
  void OnWorldActive(bool isActive);
  Task<> WaitTimersAndStartInitialState(CancelToken token);
  void StartSavedStates();

  const EventWorldTriggerData& triggers_;
  const EventWorldContextAccessor& worlds_;
  QuorEventPassContextAccessor& passes_;
  IEventWorldController& controller_;
  EventWorldBundleEnsurerSystem* bundles_;  // none in a world without a room
  IPersistentTimelineEventManager& timeline_;
  IPersistentTimelineEventManipulator& timers_;
  IPersistentTimelineRealizationRegistry& realizers_;
  IDataSaveSystem& saves_;
  universe::IWorldManager& world_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;

  std::map<std::string, std::string> started_;  // for each event world, the key of the state last started here
  bool wasActive_ = false, isOver_ = false;     // this world, and its event
  CancelSource living_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline systems
