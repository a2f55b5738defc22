/*
 * Keeps the stock of running boosts as records in the persistent state. BoostStarted adds a
 * record, RemoveStock draws it down and deletes it at zero, and both fire BoostedStockChangedEvent
 * with the amounts before and after. Without a record the lookup throws, so CanAfford throws for
 * such a product instead of answering false.
 */
#include "game/economy/boosts/stock_boost_stock_controller.hpp"

#include "game/data/persistent_state_data.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

StockBoostStockController::StockBoostStockController(PersistentStateData& state, SignalBus& signals)
    : state_(state), signals_(signals) {}

std::shared_ptr<PersistentBoostedStockData> StockBoostStockController::Get(const std::string& productIdentifier) const {
  if (auto found = state_.persistentBoostedStockData.Find(productIdentifier)) return found;
  throw StockBoostStockNonExistingProductIdentifierException(productIdentifier);
}

void StockBoostStockController::BoostStarted(const std::string& productIdentifier, int amount) {
  auto& stocks = state_.persistentBoostedStockData;
  if (stocks.Find(productIdentifier)) throw StockBoostStockExistingProductIdentifierException(productIdentifier);
  stocks.Add({productIdentifier, amount});
  signals_.fire(BoostedStockChangedEvent{productIdentifier, 0, amount});
}

bool StockBoostStockController::CanAfford(const std::string& productIdentifier, int amount) const {
  return Get(productIdentifier)->amount >= amount;
}

void StockBoostStockController::RemoveStock(const std::string& productIdentifier, int amount) {
  auto stock = Get(productIdentifier);
  int before = stock->amount;
  if (before < amount)
    throw std::out_of_range("StockBoostStockController: requested amount: " + std::to_string(amount) +
                            "is too much. Current stock amount at boost is: " + std::to_string(before));
  // Taking 4 of 10 leaves 6 and fires 10 and 6. Taking all 10 fires 10 and 0, and a new boost of
  // the product can start.
  stock->amount -= amount;
  // The pointer from Get shares ownership, so the amount can still be read below after the record
  // has left the state.
  if (stock->amount == 0) state_.persistentBoostedStockData.Remove(*stock);
  signals_.fire(BoostedStockChangedEvent{productIdentifier, before, stock->amount});
}

}  // namespace ladle::world
