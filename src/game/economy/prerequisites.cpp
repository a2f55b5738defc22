/*
 * Works out from the economic data and the saved unlocks whether the player has what a product or
 * recipe requires. The two HasAllFor overloads combine the smaller checks, which look one step
 * deep: they ask whether a requirement is unlocked, not what it needed in turn. Prices and running
 * timers play no part.
 */
#include "game/economy/prerequisites.hpp"

#include <algorithm>

#include "game/data/economic_data.hpp"
#include "game/data/is_unlocked.hpp"
#include "game/data/persistent_state_data.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

const ProductLineEconomicData* LineThatMakes(const std::string& product, const EconomicData& economy) {
  for (auto& line : economy.productLines)
    if (contains(line.producedProducts, product)) return &line;
  return nullptr;
}

bool HasDependencies(const PersistentStateData& state, const ProductEconomicData& product) {
  // An empty list passes, so a product without dependencies is not held back. The same goes for
  // the two recipe checks below.
  return std::ranges::all_of(product.productDependencyForUnlock, [&](const std::string& other) {
    return IsUnlockedIn(state.persistentProductData, other);
  });
}

bool HasIngredients(const PersistentStateData& state, const RecipeEconomicData& recipe) {
  return std::ranges::all_of(recipe.ingredientProducts, [&](const Ingredient& ingredient) {
    return IsUnlockedIn(state.persistentProductData, ingredient.productIdentifier);
  });
}

bool HasPrerequisites(const PersistentStateData& state, const RecipeEconomicData& recipe) {
  return std::ranges::all_of(recipe.prerequisiteRecipes,
                             [&](const std::string& other) { return IsUnlockedIn(state.persistentRecipeData, other); });
}

bool HasAllFor(const PersistentStateData& state, const ProductEconomicData& product, const EconomicData& economy) {
  auto* line = LineThatMakes(product.identifier, economy);
  // A product that no line makes passes the first half and is judged by its dependencies alone. If
  // several lines make it, only the first in the economic data has to be unlocked.
  return (!line || IsUnlockedIn(state.persistentProductLineData, line->identifier)) && HasDependencies(state, product);
}

bool HasAllFor(const PersistentStateData& state, const RecipeEconomicData& recipe) {
  return HasIngredients(state, recipe) && HasPrerequisites(state, recipe);
}

}  // namespace ladle::world
