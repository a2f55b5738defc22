/*
 * Gives other systems one place to ask about guests: how they look, how fast they walk, how often
 * they come and how many were served. Settings are read here, while the served counts are passed
 * on to CustomerController.
 */
#pragma once
#include <string>

#include "game/data/forward.hpp"
#include "game/economy/service/customer_controller.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class CustomerAccessor final {
 public:
  INJECTED(CustomerAccessor, (const EconomicData& economicData, const IVisualAccessor& visuals,
                              const LevelAccessor& level, CustomerController& controller));

  const std::string& CustomerAddress() const;
  float MovementSpeed() const;
  // The first entry of the list by level, whatever the later entries hold.
  int CustomerMinimumSpawnPerMin() const;
  /// At the restaurant's level.
  int CurrentSpawnPerMin() const;

  void IncreaseServedCustomerCount(int count) { controller_.IncreaseServedCustomerCount(count); }
  // Both totals come as readable text, meant for showing and not for reckoning.
  std::string GetUniverseTotalServedCustomerCount() const { return controller_.GetUniverseTotalServedCustomerCount(); }
  std::string GetWorldTotalServedCustomerCount() const { return controller_.GetWorldTotalServedCustomerCount(); }

 private:
  const CustomerEconomicData& data_;
  const IVisualAccessor& visuals_;
  const LevelAccessor& level_;
  // Not const, because reporting served guests goes through it.
  CustomerController& controller_;
};

}  // namespace ladle::world::inline accessors
