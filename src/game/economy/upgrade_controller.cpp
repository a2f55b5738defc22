#include "game/economy/upgrade_controller.hpp"

#include <algorithm>
#include <cstdint>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/formula_generator.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/price_override_manager.hpp"
#include "kernel/signals.hpp"
#include "services/online/attribution.hpp"

namespace ladle::world {

struct UpgradeController::Item {
  SpendableType type;
  const std::string& identifier;
  int highestLevel;
  const ExponentialFunction& price;
  int& level;
};

UpgradeController::UpgradeController(const EconomicData& economicData, PersistentStateData& state,
                                     ICurrencyController& currencies, const IPriceOverrideManager& overrides,
                                     SignalBus& signals, zeph::IAttributionManager& attribution,
                                     zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      currencies_(currencies),
      overrides_(overrides),
      signals_(signals),
      attribution_(attribution),
      logger_(logger) {
  for (auto& product : state_.persistentProductData)
    if (product.currentLevelState > 0) totalUpgradeCount_ += product.currentLevelState - 1;
}

// Items and prices

UpgradeController::Item UpgradeController::Product(const std::string& identifier) const {
  auto* data = Find(economicData_.products, identifier);
  auto record = state_.persistentProductData.Find(identifier);
  if (!data || !record) throw ControllerException(*this, "There is no product \"" + identifier + "\"");
  return {SpendableType::Product, data->identifier, data->levelStateCount, data->upgradeFunction,
          record->currentLevelState};
}

UpgradeController::Item UpgradeController::Recipe(const std::string& identifier) const {
  auto* data = Find(economicData_.recipes, identifier);
  auto record = state_.persistentRecipeData.Find(identifier);
  if (!data || !record) throw ControllerException(*this, "There is no recipe \"" + identifier + "\"");
  return {SpendableType::Recipe, data->identifier, data->levelStateCount, data->upgradeFunction,
          record->currentLevelState};
}

CurrencyValue UpgradeController::PriceOfStep(const Item& item, int level, const CurrencyValue& boostValue) const {
  if (auto* price = overrides_.FindOverridenPrice({SpendType::Upgrade, item.type, item.identifier, level}))
    return price->Abs();
  zeph::BigNum price = FormulaGenerator::CalculateGenericUpdateCost(item.price, float(level));
  if (boostValue.Amount() != 0) price = price * boostValue.Amount();
  return {item.price.currencyIdentifier, price.Abs()};
}

bool UpgradeController::CanBeUpgraded(const Item& item, const CurrencyValue& boostValue) const {
  return item.level < item.highestLevel && currencies_.CanAffordPurchase(PriceOfStep(item, item.level, boostValue));
}

bool UpgradeController::CanBeUpgradedWithHC(const Item& item, const CurrencyValue& softCurrency,
                                            const CurrencyValue& hardCurrency) const {
  if (item.level >= item.highestLevel) return false;
  if (currencies_.CanAffordPurchase(softCurrency) && currencies_.CanAffordPurchase(hardCurrency)) return true;
  logger_.E("Attempted to upgrade that cannot be upgraded with HC.");
  return false;
}

void UpgradeController::Spend(const CurrencyValue& price) {
  currencies_.ChangeCurrency(-price.Abs());
}

// Products

bool UpgradeController::CanProductBeUpgraded(const std::string& identifier, const CurrencyValue& boostValue) const {
  return CanBeUpgraded(Product(identifier), boostValue);
}

void UpgradeController::UpgradeProduct(const std::string& identifier, const CurrencyValue& boostValue) {
  Item product = Product(identifier);
  if (!CanBeUpgraded(product, boostValue)) return logger_.E("Attempted to upgrade product that cannot be upgraded.");
  int level = product.level++;
  Spend(PriceOfStep(product, level, boostValue));
  signals_.fireAbstract(ProductUpgradeEvent{identifier, level, level + 1});
  IncreaseTotalUpgradeCountAndEvent();
}

void UpgradeController::UpgradeProductWithHC(const std::string& identifier, const CurrencyValue& softCurrency,
                                             const CurrencyValue& hardCurrency) {
  Item product = Product(identifier);
  if (!CanBeUpgradedWithHC(product, softCurrency, hardCurrency)) return;
  int level = product.level++;
  Spend(softCurrency);
  Spend(hardCurrency);
  signals_.fireAbstract(ProductUpgradeEvent{identifier, level, level + 1});
}

void UpgradeController::IncreaseTotalUpgradeCountAndEvent() {
  ++totalUpgradeCount_;
  if (totalUpgradeCount_ == 19) attribution_.SendAttributionEvent(attribution_.Tokens().upgrades19);
  if (totalUpgradeCount_ == 33) attribution_.SendAttributionEvent(attribution_.Tokens().upgrades33);
}

// Recipes: their signal comes before the money goes

bool UpgradeController::CanRecipeBeUpgraded(const std::string& identifier, const CurrencyValue& boostValue) const {
  return CanBeUpgraded(Recipe(identifier), boostValue);
}

void UpgradeController::UpgradeRecipe(const std::string& identifier, const CurrencyValue& boostValue,
                                      int upgradeAmount) {
  Item recipe = Recipe(identifier);
  const int from = recipe.level;
  const std::int64_t to = std::int64_t(from) + std::max(upgradeAmount, 0);
  CurrencyValue sum(recipe.price.currencyIdentifier, 0);
  for (int level = from; level < to; ++level) {
    sum = sum + PriceOfStep(recipe, level, boostValue);
    if (level >= recipe.highestLevel || !currencies_.CanAffordPurchase(sum))
      return logger_.E("Attempted to upgrade recipe that cannot be upgraded.");
  }
  recipe.level = int(to);
  signals_.fireAbstract(RecipeUpgradeEvent{identifier, from, recipe.level, upgradeAmount});
  Spend(sum);
}

void UpgradeController::UpgradeRecipeWithHC(const std::string& identifier, int upgradeAmount,
                                            const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency) {
  Item recipe = Recipe(identifier);
  if (!CanBeUpgradedWithHC(recipe, softCurrency, hardCurrency)) return;
  if (upgradeAmount < 1 || upgradeAmount > recipe.highestLevel - recipe.level)
    return logger_.E("Attempted to upgrade recipe that cannot be upgraded.");
  int level = recipe.level;
  recipe.level += upgradeAmount;
  signals_.fireAbstract(RecipeUpgradeEvent{identifier, level, level + upgradeAmount, upgradeAmount});
  Spend(softCurrency);
  Spend(hardCurrency);
}

}  // namespace ladle::world
