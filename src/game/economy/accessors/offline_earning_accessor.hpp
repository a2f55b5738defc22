#pragma once
#include <chrono>
#include <functional>

#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/clock.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// The truck that sells while the game is closed, and the manager who lets it go on for longer.
class OfflineEarningAccessor final {
 public:
  INJECTED(OfflineEarningAccessor,
           (const EconomicData& economicData, const PersistentStateData& state,
            const PersistentUniverseStateData& universeState, const universe::IWorldManager& world,
            const IVisualAccessor& visuals, IOfflineEarningController& controller, RecipeContextAccessor& recipes,
            SignalBus& signals));

  Subscription RegisterToDataChange(std::function<void()> callback, InstantCall callInstantly = InstantCall::No) {
    return Register(dataChanged_, std::move(callback), callInstantly);
  }

  // The truck
  const OfflineEarningTruckEconomicData& TruckData() const;
  const PersistentOfflineEarningTruckData& TruckState() const;
  const OfflineEarningTruckVisualData& TruckVisual() const;
  int TruckLevel() const;
  float MaximumOfflineEarningHour() const { return MaximumHoursOf(economicData_, state_); }
  static float MaximumHoursOf(const EconomicData& economy, const PersistentStateData& state);
  /// With the best truck.
  float MaximumLevelOfflineEarningTime() const;

  // What it earns, from the menu, the staff and the tables as they are now
  static float SalePerMin(int waiterCount, int cookCount, int tableCount);
  zeph::BigNum GetOrderPricePerMinute() const;
  zeph::BigNum CurrentIncomePerHour() const;
  const CurrencyValue& AccumulatedIncome() const;
  zeph::BigNum MinimumEarningForClaim() const;

  // The manager. His timer is known by this name.
  static std::string ManagerTimerOf(const std::string& world) { return world + "_QuorManager"; }
  const std::string& TimelineIdentifier() const { return timelineIdentifier_; }
  float OfflineManagerHours() const;
  bool HasOfflineManagerEventInData() const;
  /// For how long the restaurant earns by itself when the player leaves then.
  float HoursOfEarningFrom(Utc left) const;
  /// He comes as soon as the player claims him.
  bool IsManagerPaidFor() const;
  Utc GetInvocationTimeOfOfflineManagerEvent() const;
  bool IsActive() const { return remainingTime_ > std::chrono::seconds(1); }
  std::chrono::microseconds GetRemainingManagerHour() const { return remainingTime_; }
  void OnRemainingTimeChanged(std::chrono::microseconds remainingTime);
  /// Calls back at once, and whenever it changes.
  Subscription RegisterToRemainingTimeChange(std::function<void(std::chrono::microseconds)> callback);

  /// Pays what was earned once more, times the multiplier of an advertisement.
  void CollectIncome(bool adIsWatched);
  int RewardedVideoMultiplier() const;
  void NoThanksClicked();

  // What came of the player's absence, in hours
  zeph::BigNum EarnedAmount;
  float AwayDuration = 0, EarnedDuration = 0, DoubleRevenueDuration = 0;

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  const PersistentUniverseStateData& universeState_;
  const IVisualAccessor& visuals_;
  IOfflineEarningController& controller_;
  RecipeContextAccessor& recipes_;
  std::string timelineIdentifier_;
  std::chrono::microseconds remainingTime_{0};
  Event<> dataChanged_;
  Event<std::chrono::microseconds> remainingTimeChanged_;
  Subscription listening_;
};

}  // namespace ladle::world::inline accessors
