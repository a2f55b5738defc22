#include "game/content/schemas/judgement.hpp"

#include <algorithm>
#include <initializer_list>
#include <stdexcept>
#include <string>

#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"
#include "kernel/contains.hpp"

namespace ladle::versions {
namespace {

struct Need {
  const char* name;
  bool isThere;
};

void need(std::initializer_list<Need> needs) {
  std::string missing;
  for (const Need& one : needs)
    if (!one.isThere) missing += (missing.empty() ? "" : ", ") + std::string(one.name);
  if (!missing.empty()) throw std::runtime_error("It lacks " + missing);
}

/// Saves lose what the content doesn't name.
bool namesAll(const std::vector<std::string>& currencies, const Records<PersistentCurrencyData>& firstAmounts) {
  return std::ranges::all_of(firstAmounts, [&](auto& one) { return contains(currencies, IdentifierOf(one)); });
}

/// Nor do they keep a dish or an ingredient that it doesn't have; one that is only missing by mistake still has its
/// looks.
bool hasAll(const auto& economy, const auto& looks) {
  return std::ranges::all_of(looks, [&](auto& one) {
    return std::ranges::any_of(economy, [&](auto& other) { return other.identifier == one.identifier; });
  });
}

}  // namespace

void Judge(const UniverseData& data) {
  need({{"currencies", !data.currencies.empty()}, {"allWorldIdentifiers", !data.allWorldIdentifiers.empty()}});
}

void Judge(const PersistentUniverseStateData& data) {
  need({{"persistentCurrencyData", !data.persistentCurrencyData.empty()}});
}

void Judge(const EconomicData& data) {
  const CurrencyDefinitionData& called = data.currencyDefinitionData;
  need({{"currencies", !data.currencies.empty()},
        {"levelThresholds", !data.levelThresholds.empty()},
        {"productLines", !data.productLines.empty()},
        {"products", !data.products.empty()},
        {"recipes", !data.recipes.empty()},
        {"tables.tableCount", data.tables.tableCount > 0},
        {"cooks.maximumCookCount", data.cooks.maximumCookCount > 0},
        {"waiters.maximumWaiterCount", data.waiters.maximumWaiterCount > 0},
        {"customers.spawnPerMinByLevel", !data.customers.spawnPerMinByLevel.empty()},
        {"currencyDefinitionData.softCurrency", contains(data.currencies, called.softCurrency)},
        {"currencyDefinitionData.levelSystemCurrency", contains(data.currencies, called.levelSystemCurrency)},
        {"currencyDefinitionData.starSystemCurrency", contains(data.currencies, called.starSystemCurrency)},
        {"currencyDefinitionData.hardCurrency", !called.hardCurrency.empty()},
        {"currencyDefinitionData.generalBoostCurrency", !called.generalBoostCurrency.empty()}});
  auto isMade = [&](const ProductEconomicData& product) {
    return std::ranges::any_of(data.productLines,
                               [&](auto& line) { return contains(line.producedProducts, product.identifier); });
  };
  for (const ProductEconomicData& product : data.products)
    need({{"a product's line", isMade(product)},
          {"a product's thresholds", !product.thresholds.empty()},
          {"a product's stockByThreshold", product.stockByThreshold.size() >= product.thresholds.size()},
          {"a product's productionPerThreshold", product.productionPerThreshold.size() >= product.thresholds.size()}});
  for (const RecipeEconomicData& recipe : data.recipes)
    need({{"a recipe's thresholds", !recipe.thresholds.empty()},
          {"a recipe's orderPriceMultiplierByThreshold",
           recipe.orderPriceMultiplierByThreshold.size() >= recipe.thresholds.size()},
          {"a recipe's ingredientProducts", !recipe.ingredientProducts.empty()}});
}

void Judge(const VisualData& data) {
  need({{"currencyVisualData", !data.currencyVisualData.empty()},
        {"productVisualData", !data.productVisualData.empty()},
        {"recipeVisualData", !data.recipeVisualData.empty()},
        {"cooksVisualData", !data.cooksVisualData.empty()},
        {"waitersVisualData", !data.waitersVisualData.empty()},
        {"cuttersVisualData", !data.cuttersVisualData.empty()},
        {"truckVisualData.prefabAddress", !data.truckVisualData.prefabAddress.empty()},
        {"staticUIData", !data.staticUIData.empty()}});
}

void Judge(const MissionData& data) {
  auto& settings = data.missionSystemSettings;
  need({{"groupCount", settings.groupCount > 0},
        {"overriddenMissionGroups", !settings.overriddenMissionGroups.empty()},
        {"unlockWorldMissionAmount", settings.unlockWorldMissionAmount > 0}});
}

void Judge(const PersistentStateData& data) {
  need({{"persistentCurrencyData", !data.persistentCurrencyData.empty()}});
}

bool FitTogether(const UniverseData& data, const PersistentUniverseStateData& initial) {
  const auto& firstAmounts = initial.persistentCurrencyData;
  return namesAll(data.currencies, firstAmounts) &&
         data.currencies.size() == firstAmounts.size();  // no save could be ported without one
}

bool FitTogether(const EconomicData& economy, const VisualData& looks, const PersistentStateData& initial) {
  return namesAll(economy.currencies, initial.persistentCurrencyData) &&
         hasAll(economy.recipes, looks.recipeVisualData) && hasAll(economy.products, looks.productVisualData) &&
         hasAll(economy.productLines, initial.persistentProductLineData);
}

}  // namespace ladle::versions
