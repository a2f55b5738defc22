/*
 * Joins the content's table data, the saved unlock flags, the visuals and the world level into
 * answers about the ordinary tables. None of the answers is stored here, so they follow the
 * present data at each call. Purchases are handed on to the purchase controller; news of an unlock
 * comes separately, as a TableUnlockedEvent that is passed on through dataChanged_.
 */
#include "game/economy/accessors/tables_accessor.hpp"

#include <algorithm>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "game/world_core/level_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

// The handler captures this, so the subscription is kept in listening_ and the accessor must stay
// at its address while it listens.
TablesContextAccessor::TablesContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                             const IVisualAccessor& visuals, const LevelAccessor& level,
                                             IPurchaseController& purchases, SignalBus& signals)
    : economicData_(economicData),
      state_(state),
      visuals_(visuals),
      level_(level),
      purchases_(purchases),
      listening_(signals.on<TableUnlockedEvent>([this] { dataChanged_(); })) {}

const TablesEconomicData& TablesContextAccessor::TablesData() const {
  return economicData_.tables;
}
const PersistentTablesData& TablesContextAccessor::TablesState() const {
  return state_.persistentTablesData;
}
const TableVisualData& TablesContextAccessor::TablesVisual() const {
  return visuals_.GetTableVisualData();
}

int TablesContextAccessor::GetTableCount() const {
  return TablesData().tableCount;
}
int TablesContextAccessor::GetUnlockedTableCount() const {
  auto& unlocked = TablesState().isUnlocked;
  return int(std::count(unlocked.begin(), unlocked.end(), true));
}
// The bounds are tested before the index is used, so an unknown number counts as locked: with 3
// flags, both -1 and 3 give false.
bool TablesContextAccessor::IsTableUnlocked(int tableId) const {
  auto& unlocked = TablesState().isUnlocked;
  return 0 <= tableId && tableId < int(unlocked.size()) && unlocked[std::size_t(tableId)];
}
float TablesContextAccessor::GetEatingTime() const {
  return TablesData().eatingTime;
}

// A negative number becomes a huge index, so at() refuses -1 just as it refuses a number past the
// last price.
const CurrencyValue& TablesContextAccessor::GetUnlockPrice(int tableId) const {
  return TablesData().unlockPrices.at(std::size_t(tableId));
}
bool TablesContextAccessor::CanTableBePurchased(int tableId) const {
  return purchases_.CanTableBePurchased(tableId) && IsWorldLevelEnoughForTable(tableId);
}
// Reaching the level is enough: a table with unlock level 5 is open to purchase at level 5, but
// not at 4.
bool TablesContextAccessor::IsWorldLevelEnoughForTable(int tableId) const {
  return level_.Level() >= TablesData().unlockLevels.at(std::size_t(tableId));
}
// Nothing is checked here, not even the world level; the controller alone decides.
void TablesContextAccessor::AttemptToPurchaseTable(int tableId, int screenSequenceID) {
  purchases_.PurchaseTable(tableId, screenSequenceID);
}
void TablesContextAccessor::AttemptToPurchaseTableWithHC(int tableId, int screenSequenceID,
                                                         const CurrencyValue& softCurrency,
                                                         const CurrencyValue& hardCurrency) {
  purchases_.PurchaseTableWithHC(tableId, screenSequenceID, softCurrency, hardCurrency);
}

const std::string& TablesContextAccessor::GetPreviewAddress() const {
  return TablesVisual().previewAddress;
}

}  // namespace ladle::world
