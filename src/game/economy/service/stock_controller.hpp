/*
 * Declares the controller that adds and removes product stock, with the cap taken from the
 * economic data and the amounts kept in the persistent state.
 */
#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/interfaces/controllers/stock_controller.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

class StockController final : public IStockController {
 public:
  INJECTED(StockController, (const EconomicData& economicData, PersistentStateData& state, SignalBus& signals,
                             zeph::IZephLogger& logger));

  // The sign of amount is ignored here and in the two methods below: -3 adds 3.
  void AddStock(const std::string& productIdentifier, int amount) override;
  bool CanAffordToLose(const std::string& productIdentifier, int amount) const override;
  void RemoveStock(const std::string& productIdentifier, int amount) override;

 private:
  // Follows the product's current level, so it is worked out anew for each change.
  int CapOf(const PersistentProductData& product) const;
  void Set(PersistentProductData& product, int amount);

  const EconomicData& economicData_;
  PersistentStateData& state_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
