/*
 * Declares the controller through which boosts gain and spend their stock; it holds references
 * only, so the state and the signal bus must outlive it, and the amounts live in the state alone.
 */
#pragma once
#include <memory>

#include "game/data/forward.hpp"
#include "game/world_core/interfaces/controllers/stock_boost_stock_controller.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class StockBoostStockController final : public IStockBoostStockController {
 public:
  INJECTED(StockBoostStockController, (PersistentStateData & state, SignalBus& signals));

  void BoostStarted(const std::string& productIdentifier, int amount) override;
  bool CanAfford(const std::string& productIdentifier, int amount) const override;
  void RemoveStock(const std::string& productIdentifier, int amount) override;

 private:
  // Throws when the product has no record, so its callers use the result without a null check.
  std::shared_ptr<PersistentBoostedStockData> Get(const std::string& productIdentifier) const;

  PersistentStateData& state_;
  SignalBus& signals_;
};

}  // namespace ladle::world::inline controllers
