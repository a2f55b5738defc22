#pragma once
#include <vector>

#include "game/events/world/state/forward.hpp"
#include "game/missions/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// Turns a number that grows into the thresholds that it has reached.
class ZephEventPassSystemBase {
 public:
  virtual ~ZephEventPassSystemBase() = default;

 protected:
  /// Also surpasses those that were reached while nobody listened.
  void OnListenedConditionChanged(int condition);

 private:
  /// Those that are not surpassed yet, from the lowest up.
  virtual std::vector<int> Thresholds() const = 0;
  virtual void OnThresholdSurpassed(int threshold) = 0;
};

/// In an event world, counts the completed missions into its pass while the event runs, and saves which of the rewards
/// are taken. It also notes what the missions have waiting, so that the event's end can pay that wherever the player
/// is.
class QuorEventPassSystem final : public ZephEventPassSystemBase, public IInitializable, public IDisposable {
 public:
  INJECTED(QuorEventPassSystem,
           (QuorEventPassContextAccessor & passes, const EventWorldContextAccessor& events,
            IEventWorldPassController& controller, const MissionSystemAccessor& missions,
            UnclaimedMissionsAccessor& unclaimed, universe::IWorldManager& world, SignalBus& signals))
      : passes_(passes),
        events_(events),
        controller_(controller),
        missions_(missions),
        unclaimed_(unclaimed),
        world_(world),
        signals_(signals) {}

  void Initialize() override;
  void Dispose() override { listening_.clear(); }

 private:
  void Count();
  std::vector<int> Thresholds() const override;
  void OnThresholdSurpassed(int threshold) override;

  QuorEventPassContextAccessor& passes_;
  const EventWorldContextAccessor& events_;
  IEventWorldPassController& controller_;
  const MissionSystemAccessor& missions_;
  UnclaimedMissionsAccessor& unclaimed_;
  universe::IWorldManager& world_;
  SignalBus& signals_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline systems
