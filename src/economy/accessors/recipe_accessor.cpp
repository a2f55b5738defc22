/*
 * Works out what a dish costs and earns at its present level. The saved level is compared with the
 * thresholds from the content, and the number of the last one reached selects the reward and the
 * multipliers of the price. Upgrades and unlocks arrive over the signal bus and are passed on only
 * for this recipe.
 */
#include "economy/accessors/recipe_accessor.hpp"

#include <cmath>

#include "data/economic_data.hpp"
#include "data/persistent_state_data.hpp"
#include "foundation/logging/logger.hpp"
#include "kernel/signals.hpp"
#include "world_core/events/purchase_events.hpp"
#include "world_core/formula_generator.hpp"

namespace ladle::world {

RecipeAccessor::RecipeAccessor(std::string identifier, const EconomicData& economicData,
                               const PersistentStateData& state, SignalBus& signals)
    : data_(Require(economicData.recipes, identifier)),
      softCurrency_(economicData.currencyDefinitionData.softCurrency),
      record_(state.persistentRecipeData.Require(identifier)) {
  listening_ += signals.on<RecipeUpgradeEvent>([this](const RecipeUpgradeEvent& event) {
    if (event.RecipeIdentifier == Identifier()) dataChanged_(Identifier());
  });
  // Those who listen for data hear of the unlock first, then those who registered for unlocks
  // alone.
  listening_ += signals.on<RecipeUnlockedEvent>([this](const RecipeUnlockedEvent& event) {
    if (event.RecipeIdentifier != Identifier()) return;
    dataChanged_(Identifier());
    unlocked_(Identifier());
  });
}

const std::string& RecipeAccessor::Identifier() const {
  return record_->identifier;
}
bool RecipeAccessor::IsUnlocked() const {
  return record_->isUnlocked;
}
int RecipeAccessor::CurrentLevelState() const {
  return record_->currentLevelState;
}

// The thresholds must ascend, as the loop stops at the first that is too high. With 1, 10 and 25
// at level 12 it counts two and returns 1; below the first it returns -1.
int RecipeAccessor::ActiveThresholdState() const {
  int reached = 0;
  for (int threshold : data_.thresholds) {
    if (threshold > CurrentLevelState()) break;
    ++reached;
  }
  return reached - 1;
}
// Below the first threshold the -1 becomes a huge index, and at() throws.
const CurrencyValue& RecipeAccessor::GetCurrentThresholdCurrencyReward() const {
  return data_.currencyRewardByThreshold.at(std::size_t(ActiveThresholdState()));
}

CurrencyValue RecipeAccessor::GetCurrentFinalOrderPrice() const {
  float multiplier = 1;
  // Multipliers build on each other: 1, 1.5 and 2 make 3 at threshold 2. At -1 the loop does not
  // run and the factor stays 1.
  for (int i = 0; i <= ActiveThresholdState(); ++i)
    multiplier *= data_.orderPriceMultiplierByThreshold.at(std::size_t(i));
  // Rounded to two decimals before it meets the price, so 1.3225 counts as 1.32.
  multiplier = float(std::round(double(multiplier) * 100) / 100);
  // The base price follows the level itself, so it can move between thresholds too.
  auto price = FormulaGenerator::CalculateGenericUpdateCost(data_.orderPriceFunction, float(CurrentLevelState()));
  return CurrencyValue(softCurrency_, price) * multiplier;
}

RecipeContextAccessor::RecipeContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                             Factory<RecipeAccessor, std::string> make, zeph::IZephLogger& logger)
    : recipes_(economicData.recipes, state.persistentRecipeData, make), logger_(logger) {}

RecipeAccessor& RecipeContextAccessor::Get(const std::string& recipeIdentifier) {
  if (!recipes_.Has(recipeIdentifier))
    logger_.E("Invalid recipe identifier " + (recipeIdentifier.empty() ? "EMPTY" : recipeIdentifier));
  return recipes_.Get(recipeIdentifier);
}

}  // namespace ladle::world
