#include "game/world_core/save_repair.hpp"

#include <algorithm>
#include <ranges>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"

namespace ladle::world {

static bool contains(const std::vector<std::string>& texts, const std::string& text) {
  return std::ranges::find(texts, text) != texts.end();
}

template <class Item>
static std::vector<std::string> identifiersOf(const std::vector<Item>& items) {
  std::vector<std::string> all;
  for (auto& item : items) all.push_back(item.identifier);
  return all;
}

void ProductContextController::FixData() {
  std::vector<int> levels;  // of what the player had
  for (auto& product : state_.persistentProductData)
    if (product.isUnlocked) levels.push_back(product.currentLevelState);

  std::size_t known = 0;
  for (auto& product : state_.persistentProductData) {
    if (!Find(economicData_.products, product.identifier)) continue;
    product.isUnlocked = known < levels.size();
    product.currentLevelState = product.isUnlocked ? levels[known] : 1;
    ++known;
  }
  MatchRecords(state_.persistentProductData, identifiersOf(economicData_.products),
               [](const std::string& identifier) { return PersistentProductData{identifier}; });
}

void ProductLineContextController::FixData() {
  auto& initial = world_.Data().InitialStateData;
  MatchRecords(state_.persistentProductLineData, identifiersOf(economicData_.productLines),
               [&](const std::string& identifier) {
                 auto first = initial ? initial->persistentProductLineData.Find(identifier) : nullptr;
                 return first ? *first : PersistentProductLineData{identifier};
               });
}

void RecipeContextController::FixData() {
  MatchRecords(state_.persistentRecipeData, identifiersOf(economicData_.recipes),
               [](const std::string& identifier) { return PersistentRecipeData{identifier}; });
  for (auto& recipe : state_.persistentRecipeData) {
    if (!recipe.isUnlocked) continue;
    for (auto& ingredient : Require(economicData_.recipes, recipe.identifier).ingredientProducts)
      if (auto product = state_.persistentProductData.Find(ingredient.productIdentifier)) product->isUnlocked = true;
  }
  RefillDeck();
}

void RecipeContextController::RefillDeck() {
  std::vector<std::string> deck;
  for (auto& recipe : state_.recipesAtDeck) {
    if (Find(economicData_.recipes, recipe)) {
      deck.push_back(recipe);
      continue;
    }
    auto other = std::ranges::find_if(state_.persistentRecipeData, [&](const PersistentRecipeData& one) {
      return one.isUnlocked && !contains(state_.recipesAtDeck, one.identifier) && !contains(deck, one.identifier);
    });
    if (other != state_.persistentRecipeData.end()) deck.push_back(other->identifier);
  }
  state_.recipesAtDeck = std::move(deck);
}

void TablesContextController::FixData() {
  state_.persistentTablesData.isUnlocked.resize(std::size_t(economicData_.tables.tableCount));
}

}  // namespace ladle::world
