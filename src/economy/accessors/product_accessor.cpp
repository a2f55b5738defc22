/*
 * Joins the fixed content of one product with its saved record, so that callers read the numbers
 * for its present level from one place. Nothing is cached: each question goes to the record again.
 * Changes of stock go the other way, through the stock controller, while news comes back over the
 * signal bus, is narrowed to this product and passed on to whoever has registered. The context
 * accessor hands these objects out by identifier.
 */
#include "economy/accessors/product_accessor.hpp"

#include <algorithm>

#include "data/economic_data.hpp"
#include "data/persistent_state_data.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/signals.hpp"
#include "world_core/events/balance_events.hpp"
#include "world_core/events/purchase_events.hpp"
#include "world_core/interfaces/stock_controller.hpp"

namespace ladle::world {

// The content is kept by reference, so it must outlive the accessor. The handlers ask Identifier()
// since the parameter is gone once the constructor ends.
ProductAccessor::ProductAccessor(std::string identifier, const EconomicData& economicData,
                                 const PersistentStateData& state, IStockController& stock, SignalBus& signals,
                                 zeph::IZephLogger& logger)
    : data_(Require(economicData.products, identifier)),
      record_(state.persistentProductData.Require(identifier)),
      stock_(stock),
      logger_(logger) {
  listening_ += signals.on<ProductUnlockedEvent>([this](const ProductUnlockedEvent& event) {
    if (event.ProductIdentifier == Identifier()) dataChanged_(Identifier());
  });
  // An upgrade raises both events, because the level also selects the stock limit. Whoever has
  // registered for both is called twice, first for the data.
  listening_ += signals.on<ProductUpgradeEvent>([this](const ProductUpgradeEvent& event) {
    if (event.ProductIdentifier != Identifier()) return;
    dataChanged_(Identifier());
    stockChanged_(Identifier());
  });
  listening_ += signals.on<StockChangedEvent>([this](const StockChangedEvent& event) {
    if (event.ProductIdentifier != Identifier()) return;
    dataChanged_(Identifier());
    stockChanged_(Identifier());
  });
}

const std::string& ProductAccessor::Identifier() const {
  return record_->identifier;
}
bool ProductAccessor::IsUnlocked() const {
  return record_->isUnlocked;
}
int ProductAccessor::CurrentLevelState() const {
  return record_->currentLevelState;
}
int ProductAccessor::OwnedAmount() const {
  return record_->ownedAmount;
}

// Levels count from 1 but the tables from 0: level 3 reads entry 2. Level 0 is held at entry 0,
// the same as level 1.
int ProductAccessor::ActiveThresholdState() const {
  return std::max(record_->currentLevelState - 1, 0);
}
// at() throws if the level has gone past the end of the table.
int ProductAccessor::GetCurrentMaxStock() const {
  return data_.stockByThreshold.at(std::size_t(ActiveThresholdState()));
}
float ProductAccessor::GetCurrentProduction() const {
  float production = data_.productionPerThreshold.at(std::size_t(ActiveThresholdState()));
  // An entry of 0 or less is read as 1.
  return production > 0 ? production : 1;
}
// At the last level there is no next entry, so the present production is given again: with three
// entries at level 3, next is 3, which is no longer below the size.
float ProductAccessor::GetNextProduction() const {
  std::size_t next = std::size_t(ActiveThresholdState()) + 1;
  return next < data_.productionPerThreshold.size() ? data_.productionPerThreshold[next] : GetCurrentProduction();
}

void ProductAccessor::AddStock(int amount) {
  stock_.AddStock(Identifier(), amount);
}
// All or nothing: with too little in stock it logs an error and takes nothing. The caller is not
// told, so whoever needs to know must check beforehand.
void ProductAccessor::SpendIngredient(int amount) {
  if (!stock_.CanAffordToLose(Identifier(), amount)) return logger_.E("Not enough ingredient, check before spend!");
  stock_.RemoveStock(Identifier(), amount);
}

ProductContextAccessor::ProductContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                               Factory<ProductAccessor, std::string> make, zeph::IZephLogger& logger)
    : products_(economicData.products, state.persistentProductData, make), logger_(logger) {}

ProductAccessor& ProductContextAccessor::Get(const std::string& productIdentifier) {
  // This only logs, so that the identifier is on record before the call below fails.
  if (!products_.Has(productIdentifier))
    logger_.E("Invalid product identifier :" + (productIdentifier.empty() ? "EMPTY" : productIdentifier));
  return products_.Get(productIdentifier);
}

// Makes the accessors that nobody has asked for yet. Get never touches the list of identifiers, so
// the loop may walk it meanwhile.
void ProductContextAccessor::ForAllProductAccessors(const std::function<void(ProductAccessor&)>& action) {
  for (auto& identifier : GetAllProductIdentifiers()) action(products_.Get(identifier));
}

}  // namespace ladle::world
