#pragma once
#include <memory>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline controllers {

/// A balance lies in the save of the world or, for currencies that all worlds share, in that of the universe. What is
/// spent is saved at the end of the frame: together with what was bought for it.
class CurrencyController final : public ICurrencyController, public universe::IWorldDataFixer, public Lifetime {
 public:
  INJECTED(CurrencyController, (const EconomicData& economicData, const UniverseData& universeData,
                                PersistentStateData& state, PersistentUniverseStateData& universeState,
                                universe::IWorldManager& world, SignalBus& signals, zeph::IZephLogger& logger));

  bool CanAffordPurchase(const CurrencyValue& currencyValue) const override;
  void ChangeCurrency(const CurrencyValue& currencyValue) override;
  /// A currency that is new gets the balance of a new player.
  void FixData() override;

 private:
  std::shared_ptr<PersistentCurrencyData> Find(const std::string& identifier) const;
  Task<> SaveSpending();

  const EconomicData& economicData_;
  const UniverseData& universeData_;
  PersistentStateData& state_;
  PersistentUniverseStateData& universeState_;
  universe::IWorldManager& world_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
  bool isSaveDue_ = false;
};

}  // namespace ladle::world::inline controllers
