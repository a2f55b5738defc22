/*
 * Works out what a restaurant earns while the player is away, and for how long. The rate comes
 * from the average price on the menu and an estimate of sales from staff and tables; the time
 * comes from the truck's hours or from the manager's timer in the universe's save. The manager's
 * remaining time is pushed in through OnRemainingTimeChanged and passed on to listeners.
 * Collecting and declining go to a controller.
 */
#include "game/economy/accessors/offline_earning_accessor.hpp"

#include <algorithm>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/economy/accessors/absence.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/interfaces/controllers/offline_earning_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

OfflineEarningAccessor::OfflineEarningAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                               const PersistentUniverseStateData& universeState,
                                               const universe::IWorldManager& world, const IVisualAccessor& visuals,
                                               IOfflineEarningController& controller, RecipeContextAccessor& recipes,
                                               SignalBus& signals)
    : economicData_(economicData),
      state_(state),
      universeState_(universeState),
      visuals_(visuals),
      controller_(controller),
      recipes_(recipes),
      timelineIdentifier_(ManagerTimerOf(world.WorldIdentifier())),
      listening_(signals.on<AccumulatedTruckIncomeChangedEvent>([this] { dataChanged_(); })) {}

// The truck

const OfflineEarningTruckEconomicData& OfflineEarningAccessor::TruckData() const {
  return economicData_.trucks;
}
const PersistentOfflineEarningTruckData& OfflineEarningAccessor::TruckState() const {
  return state_.persistentOfflineEarningTruckData;
}
const OfflineEarningTruckVisualData& OfflineEarningAccessor::TruckVisual() const {
  return visuals_.GetOfflineEarningTruckVisualData();
}
int OfflineEarningAccessor::TruckLevel() const {
  return TruckState().level;
}
float OfflineEarningAccessor::MaximumHoursOf(const EconomicData& economy, const PersistentStateData& state) {
  // An empty table counts as 0 hours, which leaves the extra hours alone.
  auto& hours = economy.trucks.truckMaxWorkTimeHourPerLevel;
  return (hours.empty() ? 0 : hours.front()) + state.persistentOfflineEarningTruckData.earnedExtraHours;
}
float OfflineEarningAccessor::MaximumLevelOfflineEarningTime() const {
  auto& hours = TruckData().truckMaxWorkTimeHourPerLevel;
  return hours.empty() ? 0 : hours.back();
}

// What it earns

float OfflineEarningAccessor::SalePerMin(int waiterCount, int cookCount, int tableCount) {
  // Waiters beyond the number of tables do not count, nor tables beyond two for a cook. For 3
  // waiters, 2 cooks and 5 tables this gives 3 waiters, 4 tables and 2 cooks, so 3 + 2 * 4 + 2 =
  // 13. From seven counted tables on, a table weighs 3 instead of 2.
  int waiters = std::min(waiterCount, tableCount), tables = std::min(2 * cookCount, tableCount);
  int cooks = std::min(2 * tables, cookCount);
  return float(waiters + (tables >= 7 ? 3 : 2) * tables + std::min(2 * waiters, cooks));
}

zeph::BigNum OfflineEarningAccessor::GetOrderPricePerMinute() const {
  zeph::BigNum sum;
  for (auto& recipe : state_.recipesAtDeck) sum += recipes_.Get(recipe).GetCurrentFinalOrderPrice().Amount();
  int cooks = state_.persistentCooksData.ownedAmount;
  auto& tables = state_.persistentTablesData.isUnlocked;
  float sales =
      SalePerMin(state_.persistentWaitersData.ownedAmount, cooks, int(std::count(tables.begin(), tables.end(), true)));
  // The divisor is at least 1, so an empty menu gives 0 instead of a division by zero. Sales are
  // capped at 10 for a cook: 12 waiters, 1 cook and 12 tables would give 12 + 4 + 1 = 17, but 10
  // are used. Without cooks nothing is earned.
  return sum / std::max(double(state_.recipesAtDeck.size()), 1.0) * std::min(sales, 10.f * float(cooks));
}

zeph::BigNum OfflineEarningAccessor::CurrentIncomePerHour() const {
  return GetOrderPricePerMinute() * TruckData().incomeCoeff * 60;
}
const CurrencyValue& OfflineEarningAccessor::AccumulatedIncome() const {
  return TruckState().accumulatedIncome;
}
zeph::BigNum OfflineEarningAccessor::MinimumEarningForClaim() const {
  return TruckData().minimumEarningForClaim;
}

// The manager

float OfflineEarningAccessor::OfflineManagerHours() const {
  return TruckState().managerExtraHours;
}
bool OfflineEarningAccessor::HasOfflineManagerEventInData() const {
  return Find(universeState_.persistentUnlockTimeData, timelineIdentifier_);
}
float OfflineEarningAccessor::HoursOfEarningFrom(Utc left) const {
  const float alone = MaximumOfflineEarningHour();
  if (!HasOfflineManagerEventInData()) return alone;
  const float managed = HoursBetween(left, GetInvocationTimeOfOfflineManagerEvent());
  // The manager counts only when his timer runs past the truck's own hours. With 2 hours alone, 10
  // manager hours and a timer that ends 6 hours after leaving, the result is 6; if it ends after 1
  // hour, the result is 2.
  return alone < managed ? std::min(OfflineManagerHours(), managed) : alone;
}
bool OfflineEarningAccessor::IsManagerPaidFor() const {
  auto isManager = [](const OfferContentData& content) { return content.contentType == ShopContentType::ManagerOffer; };
  return std::ranges::any_of(universeState_.pendingPurchasedItemsData, [&](const auto& purchase) {
    // Both names are made by ManagerTimerOf, so equal names mean the same world.
    return ManagerTimerOf(purchase.worldIdentifier) == timelineIdentifier_ &&
           std::ranges::any_of(purchase.contents, isManager);
  });
}
Utc OfflineEarningAccessor::GetInvocationTimeOfOfflineManagerEvent() const {
  auto* timer = Find(universeState_.persistentUnlockTimeData, timelineIdentifier_);
  // Without a timer this is the default time stamp, so ask HasOfflineManagerEventInData first, as
  // HoursOfEarningFrom does.
  return timer ? timer->completionTime.DateTime() : TimeStamp().DateTime();
}
void OfflineEarningAccessor::OnRemainingTimeChanged(std::chrono::microseconds remainingTime) {
  // Stored first, so that listeners who ask IsActive see the new time.
  remainingTime_ = remainingTime;
  remainingTimeChanged_(remainingTime);
}
Subscription OfflineEarningAccessor::RegisterToRemainingTimeChange(
    std::function<void(std::chrono::microseconds)> callback) {
  // Must run before the move below, which may leave the callback empty.
  callback(remainingTime_);
  return remainingTimeChanged_.add(std::move(callback));
}

// The player's choice

void OfflineEarningAccessor::CollectIncome(bool adIsWatched) {
  // The amount goes out without the multiplier; adIsWatched tells the controller of the
  // advertisement.
  controller_.CollectIncome(adIsWatched, {"SC", EarnedAmount});
}
int OfflineEarningAccessor::RewardedVideoMultiplier() const {
  return TruckData().rewardedAdMultiplier;
}
void OfflineEarningAccessor::NoThanksClicked() {
  controller_.NoThanksClicked();
}

}  // namespace ladle::world
