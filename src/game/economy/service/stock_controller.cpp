/*
 * Adds to and takes from the stock of a product in the persistent state. AddStock and RemoveStock
 * work out a new total and pass it to Set, the one place here that writes the amount, clamps it
 * and fires StockChangedEvent. RemoveStock first asks CanAffordToLose, so it takes the whole
 * amount or nothing.
 */
#include "game/economy/service/stock_controller.hpp"

#include <algorithm>
#include <cstdlib>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

StockController::StockController(const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                                 zeph::IZephLogger& logger)
    : economicData_(economicData), state_(state), signals_(signals), logger_(logger) {}

int StockController::CapOf(const PersistentProductData& product) const {
  const ProductEconomicData& data = Require(economicData_.products, product.identifier);
  std::size_t reached = 0;
  while (reached < data.thresholds.size() && data.thresholds[reached] <= product.currentLevelState) ++reached;
  // The thresholds must ascend for the loop to work. With thresholds 1, 10 and 25, level 12 gives
  // reached 2 and so entry 1; a level below the first threshold still gets entry 0.
  return data.stockByThreshold.at(std::max(reached, std::size_t(1)) - 1);
}

void StockController::Set(PersistentProductData& product, int amount) {
  int previous = product.ownedAmount;
  product.ownedAmount = std::clamp(amount, 0, CapOf(product));
  // Fires even when clamping leaves the amount as it was, as when adding to a full stock.
  signals_.fireAbstract(StockChangedEvent{product.identifier, previous, product.ownedAmount});
}

void StockController::AddStock(const std::string& productIdentifier, int amount) {
  auto product = state_.persistentProductData.Require(productIdentifier);
  Set(*product, product->ownedAmount + std::abs(amount));
}

bool StockController::CanAffordToLose(const std::string& productIdentifier, int amount) const {
  return state_.persistentProductData.Require(productIdentifier)->ownedAmount >= std::abs(amount);
}

void StockController::RemoveStock(const std::string& productIdentifier, int amount) {
  if (!CanAffordToLose(productIdentifier, amount)) return logger_.E("Attempted to remove unavailable stock.");
  auto product = state_.persistentProductData.Require(productIdentifier);
  Set(*product, product->ownedAmount - std::abs(amount));
}

}  // namespace ladle::world
