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

/// In an open event world, counts the completed missions into its pass, and saves which of the rewards are taken.
class QuorEventPassSystem final : public ZephEventPassSystemBase, public IInitializable, public IDisposable {
 public:
  INJECTED(QuorEventPassSystem,
           (QuorEventPassContextAccessor & passes, const EventWorldContextAccessor& events,
            const MissionSystemAccessor& missions, universe::IWorldManager& world, SignalBus& signals))
      : passes_(passes), events_(events), missions_(missions), world_(world), signals_(signals) {}

  void Initialize() override;
  void Dispose() override { listening_.clear(); }

 private:
  void Count();
  std::vector<int> Thresholds() const override;
  void OnThresholdSurpassed(int threshold) override;

  QuorEventPassContextAccessor& passes_;
  const EventWorldContextAccessor& events_;
  const MissionSystemAccessor& missions_;
  universe::IWorldManager& world_;
  SignalBus& signals_;
  Subscriptions listening_;
};

}  // namespace ladle::world::inline systems
