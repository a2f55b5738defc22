/*
 * Turns the live state of one recipe into a snapshot that a row can draw and compare. The
 * constructor fills in what is read once, such as name, looks and ingredients; FetchData renews
 * the rest, and SendData passes the result to the callback. Requests run the other way, straight
 * to the recipe, and return nothing: their effect comes back through the data change that
 * RegisterToEvents listens to. IsMaxUpgrade is not fetched and stays false in the keeper's own
 * data, so that mode belongs to the receiver's copy.
 */
#include "game/screens/recipes/recipe_ui_data.hpp"

#include <tuple>

#include "game/data/values/ingredient.hpp"
#include "game/economy/accessors/product_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"

namespace ladle::world::inline ui {

namespace {

constexpr Colour withoutTheme{0.75f, 0.7f, 0.68f};

/// A product without a picture for so many shows its own.
IngredientUIData IngredientDataOf(const ProductAccessor& product, int amount) {
  const std::vector<std::string>& icons = product.IngredientIconAddresses();
  // The icons count from one: with three of them, an amount of 3 takes icons[2], while 0 or 4
  // falls back to the product's own icon.
  bool hasIcon = amount >= 1 && amount <= int(icons.size());
  return {.Identifier = product.Identifier(),
          .Name = product.ProductName(),
          .Line = product.BelongingProductLine(),
          .Icon = hasIcon ? icons[std::size_t(amount - 1)] : product.IconAddress(),
          .LockedIcon = product.IconAddress(),
          .Amount = amount};
}

}  // namespace

// The snapshot

int RecipeUIData::UpgradeLevels() const {
  // At level 12 with 20 as the highest payable level, the menu's mode gives 8 and the plain one 1.
  // SingleFoodUI::UpgradeRecipe takes 0 as a reason to do nothing.
  if (Max || !UpgradeCanBeAfforded) return 0;
  return IsMaxUpgrade ? MaxUpgradeableLevel - RecipeLevel : 1;
}

const CurrencyValue& RecipeUIData::UpgradePrice() const {
  // The reference points into this snapshot and is good only as long as the snapshot is.
  return IsMaxUpgrade && UpgradeCanBeAfforded ? TotalUpgradeablePrice : RecipeUpgradePrice;
}

const CurrencyValue& RecipeUIData::UpgradedOrderPrice() const {
  // Equal prices mean that the mode would show no gain, so the next level's price stands in. With
  // 50 now, 55 next and 50 at most it gives 55; with 80 at most it gives 80.
  bool takesAll = IsMaxUpgrade && MaxUpgradedOrderPrice != RecipeCurrentOrderPrice;
  return takesAll ? MaxUpgradedOrderPrice : RecipeNextOrderPrice;
}

bool RecipeUIData::operator==(const RecipeUIData& other) const {
  // The tuples hold references, so nothing is copied. A new field that a row draws has to be added
  // here, or SingleFoodUI::Refresh will not redraw when it changes.
  auto shown = [](const RecipeUIData& d) {
    return std::tie(d.RecipeIdentifier, d.RecipeName, d.RecipeIcon, d.RecipeColor, d.Ingredients, d.OnDeck, d.Unlocked,
                    d.UnlockCanBeAfforded, d.PrerequisitesFulfilled, d.IngredientsFulfilled, d.RecipeUnlockPrice,
                    d.RecipeLevel, d.RecipeLevelInThreshold, d.TotalLevelsInThreshold, d.RecipeNextThreshold,
                    d.RecipeNextOrderPriceMultiplier, d.RecipeNextThresholdCurrencyReward, d.RecipeCurrentOrderPrice,
                    d.RecipeNextOrderPrice, d.RecipeUpgradePrice, d.Max, d.Boosted, d.UpgradeCanBeAfforded,
                    d.IsMaxUpgrade, d.IsMaxUpgradeAvailable, d.MaxUpgradeableLevel, d.TotalUpgradeablePrice,
                    d.MaxUpgradedOrderPrice);
  };
  return shown(*this) == shown(other);
}

// Only part of a snapshot: Source stays null, the ingredients empty and the flags false. The
// keeper's constructor starts from it and adds to it.
RecipeUIData IconDataOf(const RecipeAccessor& recipe) {
  RecipeUIData data;
  const RecipeTheme* theme = recipe.GetTheme();
  data.RecipeIdentifier = recipe.Identifier();
  data.RecipeName = recipe.RecipeName();
  data.RecipeIcon = recipe.IconAddress();
  data.RecipeColor = theme ? theme->color : withoutTheme;
  data.RecipeLevel = recipe.CurrentLevelState();
  data.RecipeCurrentOrderPrice = recipe.GetFinalOrderPriceWithBoosts(VipPrice::No);
  return data;
}

// Its keeper

RecipeUIDataConstructor::RecipeUIDataConstructor(RecipeAccessor& recipe, ProductContextAccessor& products,
                                                 DataChanged dataChanged)
    : recipe_(recipe), products_(products), dataChanged_(std::move(dataChanged)), data_(IconDataOf(recipe)) {
  data_.Source = this;
  // Ingredients with an unknown product are left out, so the list may be shorter than the
  // recipe's. It is not rebuilt later; FetchData only renews the unlocked flags.
  for (const Ingredient& ingredient : recipe.IngredientProducts())
    if (products.IsProductIdentifierValid(ingredient.productIdentifier))
      data_.Ingredients.push_back(IngredientDataOf(products.Get(ingredient.productIdentifier), ingredient.amount));
}

void RecipeUIDataConstructor::FetchData() {
  for (IngredientUIData& ingredient : data_.Ingredients)
    ingredient.IsUnlocked = products_.Get(ingredient.Identifier).IsUnlocked();
  data_.OnDeck = recipe_.IsOnDeck();

  data_.Unlocked = recipe_.IsUnlocked();
  data_.UnlockCanBeAfforded = recipe_.UnlockCanBeAfforded();
  data_.PrerequisitesFulfilled = recipe_.PrerequisitesFulfilled();
  data_.IngredientsFulfilled = recipe_.IngredientDependenciesFulfilled();
  data_.RecipeUnlockPrice = recipe_.UnlockPrice();
  data_.RecipeUnlockPriceHC = recipe_.UnlockHCCost();

  // Progress is counted from the threshold passed last. With 10 passed, 25 next and level 12 it is
  // 2 of 15; on reaching a threshold it starts again at 0.
  int surpassed = recipe_.GetSurpassedThresholdState();
  data_.RecipeLevel = recipe_.CurrentLevelState();
  data_.RecipeNextThreshold = recipe_.GetNextThresholdState();
  data_.RecipeLevelInThreshold = data_.RecipeLevel - surpassed;
  data_.TotalLevelsInThreshold = data_.RecipeNextThreshold - surpassed;
  data_.RecipeNextOrderPriceMultiplier = recipe_.GetNextOrderPriceMultiplier();
  data_.RecipeNextThresholdCurrencyReward = recipe_.GetNextThresholdCurrencyReward();
  data_.RecipeCurrentOrderPrice = recipe_.GetFinalOrderPriceWithBoosts(VipPrice::No);
  // The boosts are applied here and to the highest price below, because UpgradedOrderPrice
  // compares that one with the current price, which already has them.
  data_.RecipeNextOrderPrice = recipe_.WithBoosts(recipe_.NextFinalOrderPrice());
  data_.RecipeUpgradePrice = recipe_.GetCurrentUpgradePrice();
  data_.Max = recipe_.ReachedMaxUpgrade();
  data_.Boosted = recipe_.IsBoosted();
  data_.UpgradeCanBeAfforded = recipe_.UpgradeCanBeAfforded();

  data_.IsMaxUpgradeAvailable = recipe_.IsMaxUpgradeAvailable();
  data_.MaxUpgradeableLevel = recipe_.TotalUpgradeableLevelForThreshold();
  data_.TotalUpgradeablePrice = recipe_.TotalUpgradeablePrice();
  data_.MaxUpgradedOrderPrice = recipe_.WithBoosts(recipe_.FinalOrderPriceOfMaxUpgradeableLevel());
}

void RecipeUIDataConstructor::SendData() {
  FetchData();
  // The receiver gets a reference to the keeper's own data, which the next fetch overwrites, so it
  // has to copy what it wants to keep.
  dataChanged_(data_);
}

Subscription RecipeUIDataConstructor::RegisterToEvents() {
  // The handler holds this keeper by pointer, so the subscription must not outlive it.
  return recipe_.RegisterToDataChange([this](const std::string&) { SendData(); });
}

void RecipeUIDataConstructor::RequestRecipeUpgrade(int levels) {
  recipe_.AttemptUpgrade(levels);
}

void RecipeUIDataConstructor::RequestRecipeUpgrade(int levels, const CurrencyValue& softCurrency,
                                                   const CurrencyValue& hardCurrency) {
  recipe_.AttemptUpgradeWithHC(levels, softCurrency, hardCurrency);
}

void RecipeUIDataConstructor::RequestRecipeUnlock() {
  recipe_.AttemptPurchase();
}

void RecipeUIDataConstructor::RequestRecipeUnlock(const CurrencyValue& softCurrency,
                                                  const CurrencyValue& hardCurrency) {
  recipe_.AttemptPurchaseWithHC(softCurrency, hardCurrency);
}

}  // namespace ladle::world::inline ui
