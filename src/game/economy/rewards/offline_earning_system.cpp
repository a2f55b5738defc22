#include "game/economy/rewards/offline_earning_system.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/economy/accessors/absence.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/controllers/offline_earning_controller.hpp"

namespace ladle::world {

OfflineEarningSystem::OfflineEarningSystem(OfflineEarningAccessor& accessor, IOfflineEarningController& controller,
                                           const RevenueBoostAccessor& revenueBoost,
                                           const CurrencyDefinitionAccessor& currencies,
                                           const universe::IWorldManager& world, const Clock& clock,
                                           zeph::IZephLogger& logger)
    : accessor_(accessor),
      controller_(controller),
      revenueBoost_(revenueBoost),
      currencies_(currencies),
      world_(world),
      clock_(clock),
      logger_(logger) {}

const std::string& OfflineEarningSystem::SoftCurrency() const {
  return currencies_.GetDefinedCurrency(DefinedCurrency::SoftCurrency);
}

void OfflineEarningSystem::Initialize() {
  const CurrencyValue earned = GetEarnedAmount();
  // What was left from before may have no currency yet; it is added in the earnings' own.
  const CurrencyValue all = earned + accessor_.AccumulatedIncome();
  // The player gets nothing of what pays off a debt, so no advertisement multiplies that.
  accessor_.EarnedAmount = std::min(earned.Amount(), all.Amount());
  controller_.SetAccumulatedIncomeAmount(all);
  isInitialized_ = true;
}

CurrencyValue OfflineEarningSystem::GetEarnedAmount() {
  const Utc left = LastLogOut(world_, clock_);
  const float maxHours = accessor_.HoursOfEarningFrom(left);
  logger_.I("OfflineEarning: incomePerHour: " + accessor_.CurrentIncomePerHour().ToString());
  logger_.I("OfflineEarning: maxHoursTruckCanWork: " + toText(maxHours));

  float away = HoursBetween(left, clock_.steadyUtc());
  // Nobody owes more for a clock that was set back than one absence can bring: it may have been wrong by years.
  const float earned = std::max(std::min(maxHours, away), -maxHours);
  accessor_.AwayDuration = away;
  accessor_.EarnedDuration = earned;
  accessor_.DoubleRevenueDuration = DoubledHours(earned);
  logger_.I("OfflineEarning: normalTimeDifference: " + toText(earned - accessor_.DoubleRevenueDuration));
  const zeph::BigNum total = GetIncomeOfAbsence(earned);
  logger_.I("OfflineEarning totalIncome: " + total.ToString());
  return {SoftCurrency(), total};
}

float OfflineEarningSystem::DoubledHours(float hours) const {
  const Utc left = LastLogOut(world_, clock_);
  const auto span = std::chrono::duration_cast<Utc::duration>(std::chrono::duration<float, std::ratio<3600>>(hours));
  return HoursBetween(Utc(), Utc(revenueBoost_.TimeWithin(left, left + span)));
}

zeph::BigNum OfflineEarningSystem::GetIncomeOfAbsence(float hours) const {
  const float boosted = DoubledHours(hours);
  // Hours are negative when the device's clock was set back. A factor could not be; an amount can.
  return accessor_.CurrentIncomePerHour() *
         (zeph::BigNum(boosted) * revenueBoost_.RevenueCoeff() + zeph::BigNum(hours - boosted));
}

CurrencyValue OfflineEarningSystem::GetAmountForGivenHour(std::chrono::microseconds span) const {
  return {SoftCurrency(), accessor_.CurrentIncomePerHour() * HoursBetween(Utc(), Utc(span))};
}

}  // namespace ladle::world
