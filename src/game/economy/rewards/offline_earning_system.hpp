#pragma once
#include <chrono>

#include "game/data/currency_value.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class Clock;
namespace universe {
class IWorldManager;
}
namespace zeph::inline logging {
class IZephLogger;
}
}  // namespace ladle

namespace ladle::world {

inline namespace accessors {
class CurrencyDefinitionAccessor;
class OfflineEarningAccessor;
class RevenueBoostAccessor;
}  // namespace accessors
inline namespace controllers {
class IOfflineEarningController;
}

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
  /// What so much time away would bring now.
  CurrencyValue GetAmountForGivenHour(std::chrono::microseconds span) const;

 private:
  const std::string& SoftCurrency() const;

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
