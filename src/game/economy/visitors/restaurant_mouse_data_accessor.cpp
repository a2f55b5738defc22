/*
 * Works out what catching the mouse is worth and pays it. scDeclined_ chooses the currency:
 * GetEarning computes the plain reward from it, and Earn multiplies that, pays it, reports it and
 * then tells the listeners. lastHCAmount_ carries the hard currency reward from one catch to the
 * next, in memory.
 */
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"

#include <algorithm>

#include "game/data/economic_data.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

// Serves both as the floor of the soft reward in GetEarning and as the measure in IsInProportion.
static constexpr int leastSoftReward = 20000;

RestaurantMouseDataAccessor::RestaurantMouseDataAccessor(const EconomicData& economicData,
                                                         const OfflineEarningAccessor& offlineEarning,
                                                         EconomyContextAccessor& economy,
                                                         const CurrencyDefinitionAccessor& definitions,
                                                         RecipeContextAccessor& recipes, IPurchaseController& purchases,
                                                         SignalBus& signals)
    : data_(economicData.restaurantMouseEconomicData),
      offlineEarning_(offlineEarning),
      economy_(economy),
      definitions_(definitions),
      recipes_(recipes),
      purchases_(purchases),
      signals_(signals) {}

float RestaurantMouseDataAccessor::InitialSpawnDelay() const {
  return data_.initialSpawnDelay;
}
float RestaurantMouseDataAccessor::SpawnFrequency() const {
  return data_.spawnFrequency;
}
float RestaurantMouseDataAccessor::RestingTimeAtCheckpoint() const {
  return data_.restingTimeAtCheckpoint;
}
int RestaurantMouseDataAccessor::AliveDurationSeconds() const {
  return data_.aliveDurationSeconds;
}
int RestaurantMouseDataAccessor::SCAdMultiplier() const {
  return int(data_.scAdMultiplier);
}
int RestaurantMouseDataAccessor::HCAdMultiplier() const {
  return int(data_.hcAdMultiplier);
}

bool RestaurantMouseDataAccessor::IsInProportion() const {
  constexpr int small = 10;
  const RecipeAccessor* next = recipes_.GetFirstLockedRecipe();
  // The bound is 20000 * 10: an unlock price of 200000 lets the mouse come, 199999 does not. With
  // no locked recipe left there is nothing to outweigh, so it may come.
  return !next || next->UnlockPrice().Amount() >= leastSoftReward * small;
}

CurrencyValue RestaurantMouseDataAccessor::GetEarning() const {
  if (scDeclined_) {
    // Grows by one with each hard currency catch up to the cap: with a first reward of 3 and a cap
    // of 5 the catches give 3, 4, 5, 5.
    int amount = lastHCAmount_ > 0 ? lastHCAmount_ + 1 : data_.hcReward;
    return {definitions_.GetDefinedCurrency(DefinedCurrency::HardCurrency), std::min(amount, data_.maxHCReward)};
  }
  // At 100 per minute, with factors 2 and 5, this gives 1000, which the floor lifts to 20000; at
  // 5000 per minute it gives 50000, which stands.
  zeph::BigNum amount = offlineEarning_.GetOrderPricePerMinute() * data_.scRewardInHours * data_.spawnFrequency;
  return {definitions_.GetDefinedCurrency(DefinedCurrency::SoftCurrency),
          std::max<zeph::BigNum>(amount, leastSoftReward)};
}

void RestaurantMouseDataAccessor::Earn(bool earnedWithMultiplier, bool multipliedWithToken) {
  // Taken once, before lastHCAmount_ changes below, since a later call would already give the next
  // reward.
  const CurrencyValue reward = GetEarning();
  float multiplier = !earnedWithMultiplier ? 1 : scDeclined_ ? data_.hcAdMultiplier : data_.scAdMultiplier;
  CurrencyValue paid = reward * multiplier;
  economy_.Get(paid.Identifier()).AddCurrency(paid.Amount());

  // Without a multiplier the token flag is ignored.
  int state = !earnedWithMultiplier ? 2 : !multipliedWithToken ? 3 : 5;
  signals_.fire(RatCatchEvent{int(multiplier), state, AnalyticsText(paid)});
  // Remembers the reward before multiplication; otherwise one advertisement would raise the
  // following rewards too.
  if (scDeclined_) lastHCAmount_ = reward.Amount().ToInt();
  earned_();
}

bool RestaurantMouseDataAccessor::CanAffordMoreRewardPrice(const CurrencyValue& value) const {
  return purchases_.CanBoostBePurchased(value);
}
void RestaurantMouseDataAccessor::ReduceToken(const CurrencyValue& value) {
  purchases_.PurchaseBoost(value);
}

}  // namespace ladle::world
