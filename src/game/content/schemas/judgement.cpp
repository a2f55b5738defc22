#include "game/content/schemas/judgement.hpp"

#include <initializer_list>
#include <stdexcept>
#include <string>

#include "game/data/economic_data.hpp"
#include "game/data/mission_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/data/visual_data.hpp"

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

}  // namespace

void Judge(const UniverseData& data) {
  need({{"currencies", !data.currencies.empty()}, {"allWorldIdentifiers", !data.allWorldIdentifiers.empty()}});
}

void Judge(const PersistentUniverseStateData& data) {
  need({{"persistentCurrencyData", !data.persistentCurrencyData.empty()}});
}

void Judge(const EconomicData& data) {
  need({{"currencies", !data.currencies.empty()},
        {"levelThresholds", !data.levelThresholds.empty()},
        {"productLines", !data.productLines.empty()},
        {"products", !data.products.empty()},
        {"recipes", !data.recipes.empty()},
        {"tables.tableCount", data.tables.tableCount > 0},
        {"cooks.maximumCookCount", data.cooks.maximumCookCount > 0},
        {"waiters.maximumWaiterCount", data.waiters.maximumWaiterCount > 0},
        {"customers.spawnPerMinByLevel", !data.customers.spawnPerMinByLevel.empty()},
        {"currencyDefinitionData.softCurrency", !data.currencyDefinitionData.softCurrency.empty()},
        {"currencyDefinitionData.levelSystemCurrency", !data.currencyDefinitionData.levelSystemCurrency.empty()},
        {"currencyDefinitionData.starSystemCurrency", !data.currencyDefinitionData.starSystemCurrency.empty()}});
  for (const ProductEconomicData& product : data.products)
    need({{"a product's thresholds", !product.thresholds.empty()},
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

}  // namespace ladle::versions
