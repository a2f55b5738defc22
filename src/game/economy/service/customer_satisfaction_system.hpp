#pragma once
#include <optional>
#include <vector>

#include "foundation/collections/threshold_comparer.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline systems {

/// How content guests are, from 0 to 1. It follows how much of their order each table got, falls while nobody runs the
/// restaurant, and decides how soon the next guests come.
class CustomerSatisfactionSystem final : public IInitializable {
 public:
  INJECTED(CustomerSatisfactionSystem, (const CustomerSatisfactionAccessor& accessor,
                                        CustomerSatisfactionController& controller, CustomerSpawnLoopSystem& spawnLoop,
                                        const universe::IWorldManager& world, const Clock& clock, SignalBus& signals));

  void Initialize() override;

  float Satisfaction() const { return satisfaction_; }
  Event<float>& SatisfactionUpdated() { return satisfactionUpdated_; }
  /// Up to which satisfaction guests come at one pace, and those paces. Both in the order of the content.
  std::vector<float> GetThresholds() const;
  std::vector<float> GetValues() const;
  void OnTableEmptied(const TableEmptiedEvent& event);

 private:
  void Set(float satisfaction);
  void CalculateSatisfactionDecaySinceLastLogout();
  void CheckForSatisfactionChange();

  const CustomerSatisfactionAccessor& accessor_;
  CustomerSatisfactionController& controller_;
  CustomerSpawnLoopSystem& spawnLoop_;
  const universe::IWorldManager& world_;
  const Clock& clock_;
  SignalBus& signals_;
  zeph::ThresholdDictionary<float, float> customerSpawnSpeedCoefficients_;
  float satisfaction_ = 0;
  std::optional<float> oldSatisfaction_;  // that was told last
  Event<float> satisfactionUpdated_;
  Subscription listening_;
};

}  // namespace ladle::world::inline systems
