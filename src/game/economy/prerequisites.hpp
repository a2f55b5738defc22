#pragma once
#include <string>

#include "game/data/forward.hpp"

/// What the player must have before he can get a product or a recipe. Purchase, unlock and screens all ask here.
namespace ladle::world {

/// The first, or none.
const ProductLineEconomicData* LineThatMakes(const std::string& product, const EconomicData& economy);

bool HasDependencies(const PersistentStateData& state, const ProductEconomicData& product);
bool HasIngredients(const PersistentStateData& state, const RecipeEconomicData& recipe);
bool HasPrerequisites(const PersistentStateData& state, const RecipeEconomicData& recipe);

/// Its line and its dependencies.
bool HasAllFor(const PersistentStateData& state, const ProductEconomicData& product, const EconomicData& economy);
/// Its ingredients and its prerequisites.
bool HasAllFor(const PersistentStateData& state, const RecipeEconomicData& recipe);

}  // namespace ladle::world
