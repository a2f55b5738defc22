#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "game/screens/recipes/forward.hpp"
#include "kernel/colour.hpp"
#include "kernel/event.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world::inline ui {

struct IngredientUIData {
  std::string Identifier, Name, Line;
  std::string Icon;        // of so many
  std::string LockedIcon;  // of the product
  int Amount = 1;
  bool IsUnlocked = false;
  bool operator==(const IngredientUIData&) const = default;
};

/// All that a recipe's row shows, as it was at one moment. Names are keys of the world's table, icons addresses.
struct RecipeUIData {
  Ref<RecipeUIDataConstructor> Source;  // takes the row's requests
  std::string RecipeIdentifier, RecipeName, RecipeIcon;
  Colour RecipeColor;
  std::vector<IngredientUIData> Ingredients;
  bool OnDeck = false;

  bool Unlocked = false, UnlockCanBeAfforded = false, PrerequisitesFulfilled = false, IngredientsFulfilled = false;
  CurrencyValue RecipeUnlockPrice, RecipeUnlockPriceHC;

  int RecipeLevel = 0;
  int RecipeLevelInThreshold = 0, TotalLevelsInThreshold = 0;  // both 0 from the last threshold on
  int RecipeNextThreshold = 0;
  float RecipeNextOrderPriceMultiplier = 1;
  CurrencyValue RecipeNextThresholdCurrencyReward;
  CurrencyValue RecipeCurrentOrderPrice, RecipeNextOrderPrice;  // with the menu's bonus and double coins
  CurrencyValue RecipeUpgradePrice;
  bool Max = false, Boosted = false, UpgradeCanBeAfforded = false;

  // As many levels as can be paid, up to the next threshold
  bool IsMaxUpgrade = false;  // the menu's mode
  bool IsMaxUpgradeAvailable = false;
  int MaxUpgradeableLevel = 0;
  CurrencyValue TotalUpgradeablePrice, MaxUpgradedOrderPrice;

  // What the upgrade button does in the menu's mode. While it cannot be paid: no levels, and the price of one.
  int UpgradeLevels() const;
  const CurrencyValue& UpgradePrice() const;
  const CurrencyValue& UpgradedOrderPrice() const;

  /// Whether a row looks the same for both. The price that only the gem dialog reads does not count.
  bool operator==(const RecipeUIData& other) const;
};

/// Keeps the snapshot of one recipe, and carries a row's requests to the recipe.
class RecipeUIDataConstructor final : public Lifetime {
 public:
  using DataChanged = std::function<void(const RecipeUIData&)>;
  RecipeUIDataConstructor(RecipeAccessor& recipe, ProductContextAccessor& products, DataChanged dataChanged);

  const RecipeUIData& Data() const { return data_; }
  void FetchData();
  /// Fetches it and hands it on.
  void SendData();
  /// Sends it whenever the recipe has changed.
  Subscription RegisterToEvents();

  void RequestRecipeUpgrade(int levels);
  void RequestRecipeUnlock();
  // With gems for the coins that are missing
  void RequestRecipeUpgrade(int levels, const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);
  void RequestRecipeUnlock(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);

 private:
  RecipeAccessor& recipe_;
  ProductContextAccessor& products_;
  DataChanged dataChanged_;
  RecipeUIData data_;
};

/// What an icon needs: looks, level and what guests pay.
RecipeUIData IconDataOf(const RecipeAccessor& recipe);

}  // namespace ladle::world::inline ui
