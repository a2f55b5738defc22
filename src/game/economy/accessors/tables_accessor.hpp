/*
 * Offers one place to read about tables and to buy them, with each table addressed by its number.
 * The injected objects are held by reference and have to outlive the accessor. Listeners subscribe
 * to its own dataChanged_ and so need not know the signal bus. Their callback gets no table
 * number, so they must ask again for whatever they show.
 */
#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// The restaurant's tables, all but that for VIPs. Their numbers begin with 0. Attempts to buy one throw when they are
/// refused.
class TablesContextAccessor final {
 public:
  INJECTED(TablesContextAccessor,
           (const EconomicData& economicData, const PersistentStateData& state, const IVisualAccessor& visuals,
            const LevelAccessor& level, IPurchaseController& purchases, SignalBus& signals));

  const TablesEconomicData& TablesData() const;
  const PersistentTablesData& TablesState() const;
  const TableVisualData& TablesVisual() const;

  int GetTableCount() const;
  // Measured against the content's count, while IsTableUnlocked goes by the length of the saved
  // flags. With 4 tables, 0 to 3 are valid.
  bool IsTableIdValid(int tableId) const { return 0 <= tableId && tableId < GetTableCount(); }
  int GetUnlockedTableCount() const;
  bool IsTableUnlocked(int tableId) const;
  /// Seconds.
  float GetEatingTime() const;

  const CurrencyValue& GetUnlockPrice(int tableId) const;
  bool CanTableBePurchased(int tableId) const;
  bool IsWorldLevelEnoughForTable(int tableId) const;
  void AttemptToPurchaseTable(int tableId, int screenSequenceID);
  void AttemptToPurchaseTableWithHC(int tableId, int screenSequenceID, const CurrencyValue& softCurrency,
                                    const CurrencyValue& hardCurrency);

  const std::string& GetPreviewAddress() const;

  /// When a table has been unlocked.
  Subscription RegisterToDataChange(std::function<void()> callback, InstantCall callInstantly = InstantCall::No) {
    return Register(dataChanged_, std::move(callback), callInstantly);
  }

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  const IVisualAccessor& visuals_;
  const LevelAccessor& level_;
  IPurchaseController& purchases_;
  // Must stay above listening_: members are built in this order and destroyed in reverse, so the
  // event exists before the handler that raises it is registered.
  Event<> dataChanged_;
  Subscription listening_;
};

}  // namespace ladle::world::inline accessors
