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

static std::string keyOf(UnlockType type, const std::string& identifier = "static") {
  return UnlockableEventKeyGenerator::Generate(type, identifier);
}

/// Content that names no highest value sets no limit. What the player has beyond one comes back when it rises.
static void bringIntoRange(PersistentStateData& state, const std::string& key, int& value, int lowest, int highest) {
  const int* kept = state.boughtBeyondLimits.Find(key);
  const int bought = std::max({value, lowest, kept ? *kept : lowest});
  value = std::max(highest > 0 ? std::min(bought, highest) : bought, lowest);
  if (bought > value)
    state.boughtBeyondLimits.Set(key, bought);
  else
    state.boughtBeyondLimits.Remove(key);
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
    bringIntoRange(state_, keyOf(UnlockType::Product, product.identifier), product.currentLevelState, 1,
                   Require(economicData_.products, product.identifier).levelStateCount);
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
    bringIntoRange(state_, keyOf(UnlockType::Recipe, recipe.identifier), recipe.currentLevelState, 1,
                   content.levelStateCount);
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
  auto bring = [this](const std::string& key, int& value, int lowest, int highest) {
    bringIntoRange(state_, key, value, lowest, highest);
  };
  bring("level", state_.level, 1, int(economicData_.levelThresholds.size()));
  bring("starLevel", state_.starLevel, 0, int(economicData_.starLevelThresholds.size()));
  bring(keyOf(UnlockType::Chef), state_.persistentCooksData.ownedAmount, 0, economicData_.cooks.maximumCookCount);
  bring(keyOf(UnlockType::Waiter), state_.persistentWaitersData.ownedAmount, 0,
        economicData_.waiters.maximumWaiterCount);
  bring("truck", state_.persistentOfflineEarningTruckData.level, 0, economicData_.trucks.maximumTruckLevel);
}

void TablesContextController::FixData() {
  std::vector<bool>& isUnlocked = state_.persistentTablesData.isUnlocked;
  const auto count = std::size_t(economicData_.tables.tableCount);
  for (std::size_t i = count; i < isUnlocked.size(); ++i)
    if (isUnlocked[i]) state_.boughtBeyondLimits.Set(keyOf(UnlockType::Table, toText(i)), 1);
  isUnlocked.resize(count);
  for (std::size_t i = 0; i < count; ++i)
    if (state_.boughtBeyondLimits.Remove(keyOf(UnlockType::Table, toText(i)))) isUnlocked[i] = true;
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

void WaitingUnlocksController::Keep(const std::string& key) {
  std::string identifier;
  if (!UnlockableEventKeyGenerator::IsValidUnlockableEventKey(key)) return;
  const UnlockType type = UnlockableEventKeyGenerator::DecipherEventKey(key, identifier);
  const int* kept = state_.boughtBeyondLimits.Find(key);
  if (type == UnlockType::Table && fromText<int>(identifier).value_or(0) >= economicData_.tables.tableCount)
    state_.boughtBeyondLimits.Set(key, 1);
  if (type == UnlockType::Waiter)
    state_.boughtBeyondLimits.Set(key, (kept ? *kept : state_.persistentWaitersData.ownedAmount) + 1);
  if (type == UnlockType::Chef)
    state_.boughtBeyondLimits.Set(key, (kept ? *kept : state_.persistentCooksData.ownedAmount) + 1);
}

void WaitingUnlocksController::FixData() {
  std::vector<std::string> inVain;
  for (auto& timer : state_.persistentUnlockTimeData)
    if (IsInVain(timer.identifier)) inVain.push_back(timer.identifier);
  auto& ready = state_.readyToUnlockHashedIdentifiers;
  std::ranges::copy_if(ready, std::back_inserter(inVain), [this](auto& key) { return IsInVain(key); });
  for (const std::string& key : inVain) {
    std::erase_if(state_.persistentUnlockTimeData, [&](auto& timer) { return timer.identifier == key; });
    ready.Remove(key);
    Keep(key);
  }
}

}  // namespace ladle::world
