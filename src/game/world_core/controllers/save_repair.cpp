#include "game/world_core/controllers/save_repair.hpp"

#include <algorithm>
#include <ranges>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle::world {

template <class Item>
static std::vector<std::string> identifiersOf(const std::vector<Item>& items) {
  std::vector<std::string> all;
  for (auto& item : items) all.push_back(item.identifier);
  return all;
}

/// Content that names no highest value sets no limit.
static void bringIntoRange(int& value, int lowest, int highest) {
  value = std::max(highest > 0 ? std::min(value, highest) : value, lowest);
}

void ProductContextController::FixData() {
  auto& products = state_.persistentProductData;
  auto isKnown = [this](auto& product) { return Find(economicData_.products, product.identifier) != nullptr; };
  for (auto& gone : products) {
    if (isKnown(gone) || !gone.isUnlocked) continue;
    auto heir = std::ranges::find_if(products, [&](auto& product) { return isKnown(product) && !product.isUnlocked; });
    if (heir == products.end()) break;
    heir->isUnlocked = true;
    heir->currentLevelState = gone.currentLevelState;
  }
  MatchRecords(products, identifiersOf(economicData_.products),
               [](const std::string& identifier) { return PersistentProductData{identifier}; });
  for (auto& product : products) {
    bringIntoRange(product.currentLevelState, 1, Require(economicData_.products, product.identifier).levelStateCount);
    product.ownedAmount = std::max(product.ownedAmount, 0);
  }
}

void ProductLineContextController::Rename(PersistentProductLineData& line, const std::string& identifier) {
  const std::string oldKey = UnlockableEventKeyGenerator::Generate(UnlockType::ProductLine, line.identifier);
  const std::string key = UnlockableEventKeyGenerator::Generate(UnlockType::ProductLine, identifier);
  line.identifier = identifier;
  if (state_.readyToUnlockHashedIdentifiers.Remove(oldKey)) state_.readyToUnlockHashedIdentifiers.Add(key);
  for (auto& timer : state_.persistentUnlockTimeData) {
    if (timer.identifier != oldKey) continue;
    timer.identifier = key;
    timer.progressionID = identifier;
  }
}

void ProductLineContextController::FixData() {
  auto& saved = state_.persistentProductLineData;
  auto& lines = economicData_.productLines;
  for (std::size_t i = 0; i < std::min(saved.size(), lines.size()); ++i)
    if (!Find(lines, saved[i].identifier) && !saved.Find(lines[i].identifier)) Rename(saved[i], lines[i].identifier);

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
  if (std::ranges::none_of(state_.persistentRecipeData, &PersistentRecipeData::isUnlocked)) RestoreDishes();
  for (auto& recipe : state_.persistentRecipeData) {
    auto& content = Require(economicData_.recipes, recipe.identifier);
    bringIntoRange(recipe.currentLevelState, 1, content.levelStateCount);
    if (!recipe.isUnlocked) continue;
    for (auto& ingredient : content.ingredientProducts)
      if (auto product = state_.persistentProductData.Find(ingredient.productIdentifier)) product->isUnlocked = true;
  }
  RefillDeck();
}

/// A restaurant has at least its first dish. Where the list of them was lost, the menu still knows what it had.
void RecipeContextController::RestoreDishes() {
  for (auto& recipe : state_.persistentRecipeData)
    recipe.isUnlocked = contains(state_.recipesAtDeck, recipe.identifier) ||
                        recipe.identifier == economicData_.recipes.front().identifier;
}

void RecipeContextController::RefillDeck() {
  std::vector<std::string> deck;
  for (auto& recipe : state_.recipesAtDeck) {
    if (Find(economicData_.recipes, recipe) && !contains(deck, recipe)) {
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

void ProgressContextController::FixData() {
  bringIntoRange(state_.level, 1, int(economicData_.levelThresholds.size()));
  bringIntoRange(state_.starLevel, 0, int(economicData_.starLevelThresholds.size()));
  bringIntoRange(state_.persistentCooksData.ownedAmount, 0, economicData_.cooks.maximumCookCount);
  bringIntoRange(state_.persistentWaitersData.ownedAmount, 0, economicData_.waiters.maximumWaiterCount);
  bringIntoRange(state_.persistentOfflineEarningTruckData.level, 0, economicData_.trucks.maximumTruckLevel);
}

void TablesContextController::FixData() {
  state_.persistentTablesData.isUnlocked.resize(std::size_t(economicData_.tables.tableCount));
}

bool WaitingUnlocksController::IsInVain(const std::string& key) const {
  if (!UnlockableEventKeyGenerator::IsValidUnlockableEventKey(key)) return false;  // another feature's timer
  std::string identifier;
  switch (UnlockableEventKeyGenerator::DecipherEventKey(key, identifier)) {
    case UnlockType::ProductLine: {
      auto line = state_.persistentProductLineData.Find(identifier);
      return !line || line->isUnlocked;
    }
    case UnlockType::Product:
      return !state_.persistentProductData.Find(identifier);
    case UnlockType::Recipe:
      return !state_.persistentRecipeData.Find(identifier);
    case UnlockType::Table: {
      auto& isUnlocked = state_.persistentTablesData.isUnlocked;
      auto table = std::size_t(fromText<int>(identifier).value_or(-1));
      return table >= isUnlocked.size() || isUnlocked[table];
    }
    case UnlockType::Waiter:
      return state_.persistentWaitersData.ownedAmount >= economicData_.waiters.maximumWaiterCount;
    case UnlockType::Chef:
      return state_.persistentCooksData.ownedAmount >= economicData_.cooks.maximumCookCount;
    case UnlockType::VIPTable:
      return state_.persistentVIPBoostData.isUnlocked;
  }
  return false;
}

void WaitingUnlocksController::FixData() {
  std::erase_if(state_.persistentUnlockTimeData, [this](auto& timer) { return IsInVain(timer.identifier); });
  auto& ready = state_.readyToUnlockHashedIdentifiers;
  for (const std::string& key : std::vector<std::string>(ready.begin(), ready.end()))
    if (IsInVain(key)) ready.Remove(key);
}

}  // namespace ladle::world
