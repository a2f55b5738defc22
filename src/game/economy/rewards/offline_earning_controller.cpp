#include "game/economy/rewards/offline_earning_controller.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/economy/accessors/absence.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

OfflineEarningController::OfflineEarningController(const EconomicData& economicData, PersistentStateData& state,
                                                   ICurrencyController& currencies,
                                                   const universe::IWorldManager& world, const Clock& clock,
                                                   SignalBus& signals, zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      currencies_(currencies),
      world_(world),
      clock_(clock),
      signals_(signals),
      logger_(logger) {}

int OfflineEarningController::AdWatchedCoeff() const {
  return economicData_.trucks.rewardedAdMultiplier;
}

void OfflineEarningController::IncrementAccumulatedIncomeAmount(const CurrencyValue& amount) {
  const PersistentOfflineEarningTruckData& truck = state_.persistentOfflineEarningTruckData;
  auto& hours = economicData_.trucks.truckMaxWorkTimeHourPerLevel;
  zeph::BigNum most = int(hours.at(std::size_t(truck.level)) * economicData_.trucks.incomeCoeff);
  zeph::BigNum sum = truck.accumulatedIncome.Amount() + amount.Amount();
  SetAccumulatedIncomeAmount({amount.Identifier(), sum > most ? most : sum});
}

void OfflineEarningController::SetAccumulatedIncomeAmount(const CurrencyValue& amount) {
  CurrencyValue& accumulated = state_.persistentOfflineEarningTruckData.accumulatedIncome;
  zeph::BigNum previous = accumulated.Amount();
  accumulated = amount;
  signals_.fireAbstract(AccumulatedTruckIncomeChangedEvent{previous, amount.Amount()});
  logger_.I("Offline Total Currency: " + amount.Amount().ToString());
  if (amount.Amount() > 0) CollectIncome(false, {});
}

void OfflineEarningController::CollectIncome(bool adIsWatched, const CurrencyValue& earnedAmount) {
  CurrencyValue& accumulated = state_.persistentOfflineEarningTruckData.accumulatedIncome;
  CurrencyValue value = adIsWatched ? earnedAmount * float(AdWatchedCoeff()) : accumulated;
  if (value.Amount() < 0) return;  // a debt, from a clock that was set back: later earnings pay it off
  currencies_.ChangeCurrency(value);
  logger_.I("OfflineEarningController: Added to data: " + value.ToString());
  TellAnalytics(adIsWatched ? Choice::Watched : Choice::Declined, value);
  if (!(accumulated.Amount() < 0)) accumulated = {value.Identifier(), 0};
  signals_.fireAbstract(AccumulatedTruckIncomeChangedEvent{value.Amount(), accumulated.Amount()});
}

void OfflineEarningController::NoThanksClicked() {
  TellAnalytics(Choice::Declined, state_.persistentOfflineEarningTruckData.accumulatedIncome);
}

void OfflineEarningController::SetManagerExtraHours(float hours) {
  state_.persistentOfflineEarningTruckData.managerExtraHours = hours;
}

void OfflineEarningController::TellAnalytics(Choice choice, const CurrencyValue& amount) const {
  int multiplier = choice == Choice::Watched ? AdWatchedCoeff() : 1;
  auto away = clock_.steadyUtc() - LastLogOut(world_, clock_);
  signals_.fire(OfflineEarningInfoAnalyticsEvent{
      "Progression_OfflineEarning_Info", int(choice),
      amount.Amount().GetReadableName() + "-" + amount.Identifier() + "-" + toText(multiplier),
      int(std::chrono::duration_cast<std::chrono::seconds>(away).count())});
}

}  // namespace ladle::world
