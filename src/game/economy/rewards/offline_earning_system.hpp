#pragma once
#include <chrono>

#include "foundation/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world {

inline namespace accessors {
class RevenueBoostAccessor;
}  // namespace accessors

inline namespace systems {

/// Works out what the truck has earned since the player left, and has it paid once when the world is loaded.
class OfflineEarningSystem final : public IInitializable {
 public:
  INJECTED(OfflineEarningSystem,
           (OfflineEarningAccessor & accessor, IOfflineEarningController& controller,
            const RevenueBoostAccessor& revenueBoost, const CurrencyDefinitionAccessor& currencies,
            const universe::IWorldManager& world, const Clock& clock, zeph::IZephLogger& logger));

  void Initialize() override;
  bool IsInitialized() const { return isInitialized_; }

  /// Leaves the durations that it is made of in the accessor.
  CurrencyValue GetEarnedAmount();
  /// What the first hours of this absence have brought or would have, with double coins for as long as they ran.
  zeph::BigNum GetIncomeOfAbsence(float hours) const;
  /// What so much time away would bring now.
  CurrencyValue GetAmountForGivenHour(std::chrono::microseconds span) const;

 private:
  const std::string& SoftCurrency() const;
  float DoubledHours(float hours) const;

  OfflineEarningAccessor& accessor_;
  IOfflineEarningController& controller_;
  const RevenueBoostAccessor& revenueBoost_;
  const CurrencyDefinitionAccessor& currencies_;
  const universe::IWorldManager& world_;
  const Clock& clock_;
  zeph::IZephLogger& logger_;
  bool isInitialized_ = false;
};

}  // namespace systems

}  // namespace ladle::world
