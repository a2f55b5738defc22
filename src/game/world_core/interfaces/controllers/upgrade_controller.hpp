#pragma once
#include <string>

#include "game/data/values/currency_value.hpp"

namespace ladle::world::inline controllers {

/// Raises the levels of products and recipes. What is refused is logged and changes nothing.
///
/// `boostValue` multiplies the price while a boost lasts; an amount of zero means that there is none. Each can also be
/// paid with all of the player's soft currency and, for the rest, a price in hard currency.
class IUpgradeController {
 public:
  virtual ~IUpgradeController() = default;

  virtual bool CanProductBeUpgraded(const std::string& identifier, const CurrencyValue& boostValue) const = 0;
  virtual void UpgradeProduct(const std::string& identifier, const CurrencyValue& boostValue) = 0;
  virtual void UpgradeProductWithHC(const std::string& identifier, const CurrencyValue& softCurrency,
                                    const CurrencyValue& hardCurrency) = 0;

  virtual bool CanRecipeBeUpgraded(const std::string& identifier, const CurrencyValue& boostValue) const = 0;
  /// So many levels at once, or none.
  virtual void UpgradeRecipe(const std::string& identifier, const CurrencyValue& boostValue, int upgradeAmount) = 0;
  virtual void UpgradeRecipeWithHC(const std::string& identifier, int upgradeAmount, const CurrencyValue& softCurrency,
                                   const CurrencyValue& hardCurrency) = 0;
};

}  // namespace ladle::world::inline controllers
