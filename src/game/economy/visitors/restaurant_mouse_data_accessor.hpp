#pragma once
#include <functional>

#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// The mouse that runs through the restaurant now and then, and what the player gets for catching it: soft currency, or
/// hard currency once he has declined that.
class RestaurantMouseDataAccessor final {
 public:
  INJECTED(RestaurantMouseDataAccessor,
           (const EconomicData& economicData, const OfflineEarningAccessor& offlineEarning,
            EconomyContextAccessor& economy, const CurrencyDefinitionAccessor& definitions,
            RecipeContextAccessor& recipes, IPurchaseController& purchases, SignalBus& signals));

  // Seconds, except for the minutes between two visits
  float InitialSpawnDelay() const;
  float SpawnFrequency() const;
  float RestingTimeAtCheckpoint() const;
  int AliveDurationSeconds() const;

  /// Even its least reward would buy a young restaurant's next dishes: it stays away until that is small beside them.
  bool IsInProportion() const;
  /// For the next catch.
  CurrencyValue GetEarning() const;
  /// What an advertisement or a token makes of it.
  int GetMultiplier() const { return scDeclined_ ? HCAdMultiplier() : SCAdMultiplier(); }
  int SCAdMultiplier() const;
  int HCAdMultiplier() const;
  void Earn(bool earnedWithMultiplier, bool multipliedWithToken);
  Subscription RegisterToEarn(std::function<void()> callback) { return earned_.add(std::move(callback)); }
  /// The next reward is of the other currency.
  void RewardDeclined() { scDeclined_ = !scDeclined_; }
  /// The next reward is hard currency.
  bool SCDeclined() const { return scDeclined_; }

  // The token
  bool CanAffordMoreRewardPrice(const CurrencyValue& value) const;
  void ReduceToken(const CurrencyValue& value);

 private:
  const RestaurantMouseEconomicData& data_;
  const OfflineEarningAccessor& offlineEarning_;
  EconomyContextAccessor& economy_;
  const CurrencyDefinitionAccessor& definitions_;
  RecipeContextAccessor& recipes_;
  IPurchaseController& purchases_;
  SignalBus& signals_;

  bool scDeclined_ = false;
  int lastHCAmount_ = 0;
  Event<> earned_;
};

}  // namespace ladle::world::inline accessors
