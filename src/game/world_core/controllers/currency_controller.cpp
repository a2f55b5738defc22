/*
 * Finds, checks and changes balances, be they in the world's state or in the universe's.
 * ChangeCurrency refuses what the balance does not cover, writes the new amount, starts a save
 * after spending and then fires the change. Purchases in the same frame share one save through
 * isSaveDue_. FixData stands apart and brings the world's records in line with the economic data.
 */
#include "game/world_core/controllers/currency_controller.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/universe_data.hpp"
#include "game/world_core/controllers/save_repair.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

CurrencyController::CurrencyController(const EconomicData& economicData, const UniverseData& universeData,
                                       PersistentStateData& state, PersistentUniverseStateData& universeState,
                                       universe::IWorldManager& world, SignalBus& signals, zeph::IZephLogger& logger)
    : economicData_(economicData),
      universeData_(universeData),
      state_(state),
      universeState_(universeState),
      world_(world),
      signals_(signals),
      logger_(logger) {
  if (economicData.currencies.empty())
    throw std::runtime_error("currencies is empty. (Ids of currencies are not set at economicData)");
}

std::shared_ptr<PersistentCurrencyData> CurrencyController::Find(const std::string& identifier) const {
  // The world's own record comes first. If neither state has one, that is logged and null
  // returned, which callers have to check.
  auto found = state_.persistentCurrencyData.Find(identifier);
  if (!found) found = universeState_.persistentCurrencyData.Find(identifier);
  if (!found) logger_.E("Requested invalid currency: " + (identifier.empty() ? "EMPTY" : identifier));
  return found;
}

bool CurrencyController::CanAffordPurchase(const CurrencyValue& currencyValue) const {
  auto balance = Find(currencyValue.Identifier());
  // Abs allows a price of 30 as well as a change of -30: both need a balance of 30. An unknown
  // currency counts as not affordable.
  return balance && balance->Amount() >= currencyValue.Amount().Abs();
}

void CurrencyController::ChangeCurrency(const CurrencyValue& currencyValue) {
  zeph::BigNum change = currencyValue.Amount();
  // A change of nothing leaves no trace: no count, no save, no signal.
  if (zeph::BigNum::IsEffectivelyZero(change.Value())) return;
  bool isSpend = change.Value() < 0;
  if (isSpend && !CanAffordPurchase(currencyValue))
    return logger_.I("Attempted to make a purchase that can't be made.");

  auto& identifier = currencyValue.Identifier();
  auto balance = Find(identifier);
  if (!balance) return;
  zeph::BigNum previous = balance->Amount().Normalize();
  balance->SetAmount((previous + change).Normalize());

  auto& universal = universeData_.currencies;
  if (std::find(universal.begin(), universal.end(), identifier) != universal.end()) ++universeState_.progressionCounter;
  // The first spending sets the mark and starts the save; more of it before the frame ends finds
  // the mark set. Income starts no save here.
  if (isSpend && !std::exchange(isSaveDue_, true)) SaveSpending().forget();
  signals_.fireAbstract(CurrencyChangedEvent{identifier, previous, balance->Amount()});
}

/// A save in the middle of a purchase would have neither the money nor the goods, should the game be killed after it.
Task<> CurrencyController::SaveSpending() {
  co_await endOfFrame();
  // Cleared before the save begins, so that spending while it runs starts another and is not left
  // out.
  isSaveDue_ = false;
  co_await world_.DataSaver().AsyncSaveData({.forceToServer = true});
}

void CurrencyController::FixData() {
  auto& initial = world_.Data().InitialStateData;
  MatchRecords(state_.persistentCurrencyData, economicData_.currencies, [&](const std::string& identifier) {
    // A currency with a record in the initial state starts from that one. Without it, or without
    // any initial state, it starts at 0.
    auto first = initial ? initial->persistentCurrencyData.Find(identifier) : nullptr;
    return first ? *first : PersistentCurrencyData{{identifier, 0}};
  });
}

}  // namespace ladle::world
