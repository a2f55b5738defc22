#pragma once
#include <string>

#include "game/data/values/currency_value.hpp"

namespace ladle::world::inline controllers {

/// Buys what the restaurant can have more of. It comes at once, or when a timer has ended that goes on while the game
/// is closed. A purchase that is refused throws, or is only logged for products and recipes; nothing has changed then.
///
/// Each can also be paid with all of the player's soft currency and, for the rest, a price in hard currency. `screenID`
/// is for analytics.
class IPurchaseController {
 public:
  virtual ~IPurchaseController() = default;

  virtual void PurchaseProductLine(const std::string& identifier, int screenID) = 0;
  virtual void PurchaseProductLineWithHC(const std::string& identifier, int screenID, const CurrencyValue& softCurrency,
                                         const CurrencyValue& hardCurrency) = 0;

  virtual bool CanProductBePurchased(const std::string& identifier) const = 0;
  virtual void PurchaseProduct(const std::string& identifier) = 0;
  virtual void PurchaseProductWithHC(const std::string& identifier, const CurrencyValue& softCurrency,
                                     const CurrencyValue& hardCurrency) = 0;

  virtual bool CanRecipeBePurchased(const std::string& identifier) const = 0;
  virtual void PurchaseRecipe(const std::string& identifier) = 0;
  virtual void PurchaseRecipeWithHC(const std::string& identifier, const CurrencyValue& softCurrency,
                                    const CurrencyValue& hardCurrency) = 0;

  virtual bool CanTableBePurchased(int tableId) const = 0;
  virtual void PurchaseTable(int tableId, int screenID) = 0;
  virtual void PurchaseTableWithHC(int tableId, int screenID, const CurrencyValue& softCurrency,
                                   const CurrencyValue& hardCurrency) = 0;

  virtual void PurchaseVIPTable(int screenID) = 0;
  virtual void PurchaseVIPTableWithHC(int screenID, const CurrencyValue& softCurrency,
                                      const CurrencyValue& hardCurrency) = 0;
  virtual bool VIPTableUnlockCanBeAfforded() const = 0;
  /// It is paid for: its timer runs, or it waits for the player's tap.
  virtual bool VIPTableIsInTimeline() const = 0;

  virtual bool CanCookBePurchased() const = 0;
  virtual void PurchaseCook(int screenID) = 0;
  virtual void PurchaseCookWithHC(int screenID, const CurrencyValue& softCurrency,
                                  const CurrencyValue& hardCurrency) = 0;
  virtual bool CanWaiterBePurchased() const = 0;
  virtual void PurchaseWaiter(int screenID) = 0;
  virtual void PurchaseWaiterWithHC(int screenID, const CurrencyValue& softCurrency,
                                    const CurrencyValue& hardCurrency) = 0;

  /// Boosts, and whatever else costs tokens.
  virtual bool CanBoostBePurchased(const CurrencyValue& value) const = 0;
  virtual void PurchaseBoost(const CurrencyValue& value) = 0;
  /// The player has paid real money: no more advertisements between the screens.
  virtual void SetUserIsAPayer() = 0;
};

}  // namespace ladle::world::inline controllers
