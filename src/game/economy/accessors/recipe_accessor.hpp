#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/economy/accessors/item_accessors.hpp"
#include "game/economy/accessors/recipe_kinds.hpp"
#include "game/economy/accessors/upgrade_prices.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class RevenueBoostAccessor;

enum class VipPrice { No, Yes };

/// One dish, and what guests pay for it. Everything is as the save says at the moment of asking; attempts go to the
/// controllers, and what they refuse is logged there.
///
/// At some levels, its thresholds, the price leaps and the player gets a reward. Thresholds have numbers from 0 on.
class RecipeAccessor final {
 public:
  using Callback = std::function<void(const std::string& identifier)>;

  INJECTED(RecipeAccessor,
           (std::string identifier, const EconomicData& economicData, const PersistentStateData& state,
            const IVisualAccessor& visuals, EconomyContextAccessor& economy, const IPriceOverrideManager& overrides,
            const PassiveBoostAccessor& synergy, const RevenueBoostAccessor& revenue, const RecipeThemeAccessor& themes,
            IPurchaseController& purchases, IUpgradeController& upgrades, SignalBus& signals));

  const std::string& Identifier() const;
  int RecipeIndex() const;
  bool IsOnDeck() const;
  /// Seconds.
  int PreparationTime() const;
  const std::vector<Ingredient>& IngredientProducts() const;
  bool Needs(const std::string& product) const;
  const std::string& AnimationCategory() const;
  const std::string& RecipeCategory() const;
  RecipeAnimationCategory GetAnimationCategory() const;

  // Looks; the name is a key
  const std::string& RecipeName() const;
  const std::string& IconAddress() const;
  const std::string& PrefabAddress() const;
  const std::string& GrillMesh() const;  // what turns over in the pan; empty if nothing does
  RecipeServiceType GetServiceType() const;
  /// Of its plate's prefab: a common one by its name, or a world's own by its file.
  std::string PlateAddress() const;
  /// That of its category; there may be none.
  const RecipeTheme* GetTheme() const;

  // Unlocking
  bool IsUnlocked() const;
  CurrencyValue GetPurchasePrice() const;
  CurrencyValue UnlockPrice() const { return GetPurchasePrice(); }
  const CurrencyValue& UnlockHCCost() const;
  bool UnlockCanBeAfforded() const;
  const std::vector<std::string>& PrerequisiteRecipes() const;
  bool PrerequisitesFulfilled() const;
  bool IngredientDependenciesFulfilled() const;
  /// For sale, affordable, and not on its way already.
  bool CanBePurchased() const;
  /// Pays for it, or logs an error when that cannot be.
  void AttemptPurchase();
  void AttemptPurchaseWithHC(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);

  // Levels and thresholds
  int CurrentLevelState() const;
  int LevelStateCount() const;
  bool ReachedMaxUpgrade() const { return CurrentLevelState() >= LevelStateCount(); }
  const std::vector<int>& Thresholds() const;
  bool IsThresholdIndexValid(int index) const;
  /// The last threshold that a level has reached, or -1.
  int GetThresholdStateForLevelState(int levelState) const;
  int ActiveThresholdState() const { return GetThresholdStateForLevelState(CurrentLevelState()); }
  bool ReachedMaxThreshold() const { return ActiveThresholdState() + 1 >= int(Thresholds().size()); }
  int GetSurpassedThresholdState() const { return Thresholds().at(ActiveIndex()); }
  int GetNextThresholdState() const { return Thresholds().at(NextIndex()); }
  const std::vector<CurrencyValue>& CurrencyRewardByThreshold() const;
  const CurrencyValue& GetCurrentThresholdCurrencyReward() const;
  const CurrencyValue& GetNextThresholdCurrencyReward() const;

  // What guests pay. The final price is the raw one times the multipliers of all thresholds reached.
  CurrencyValue GetCurrentRawOrderPrice() const;
  const std::vector<float>& OrderPriceMultiplierByThreshold() const;
  float GetOrderPriceMultiplierForLevelState(int levelState) const;
  float GetNextOrderPriceMultiplier() const { return OrderPriceMultiplierByThreshold().at(NextIndex()); }
  CurrencyValue GetFinalOrderPriceForLevel(int level) const;
  CurrencyValue GetCurrentFinalOrderPrice() const { return GetFinalOrderPriceForLevel(CurrentLevelState()); }
  CurrencyValue GetFinalOrderPriceWithoutBoosts() const { return GetCurrentFinalOrderPrice(); }
  /// What a guest pays now.
  CurrencyValue GetFinalOrderPriceWithBoosts(VipPrice vipPrice) const;
  /// What he would pay for such a price, with the menu's bonus and double coins.
  CurrencyValue WithBoosts(const CurrencyValue& price) const;
  CurrencyValue NextFinalOrderPrice() const;

  // Upgrading. One buys a single level, or all that can be afforded up to the next threshold.
  CurrencyValue GetUpgradePriceOfLevel(int level) const;
  CurrencyValue GetCurrentUpgradePrice() const { return GetUpgradePriceOfLevel(CurrentLevelState()); }
  bool UpgradeCanBeAfforded() const;
  CurrencyValue TotalUpgradeablePrice() const { return {prices_.Currency(), GetUpgradeable().price}; }
  int TotalUpgradeableLevelForThreshold() const { return GetUpgradeable().level; }
  CurrencyValue FinalOrderPriceOfMaxUpgradeableLevel() const;
  bool IsMaxUpgradeAvailable() const;
  /// Pays for so many levels at once, or logs an error when that cannot be.
  void AttemptUpgrade(int upgradeAmount);
  void AttemptUpgradeWithHC(int upgradeAmount, const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);
  /// While a gourmet has asked for this dish, its upgrades are cheaper.
  void GourmetBoostChanged(bool boostChange);
  bool IsBoosted() const { return isBoosted_; }

  /// Calls back whenever something has changed that one sees of a recipe.
  Subscription RegisterToDataChange(Callback callback, InstantCall instantCall = InstantCall::No);
  /// Calls back at once, and after each upgrade.
  Subscription RegisterToUpgrade(Callback callback) {
    return Register(upgradeHappened_, std::move(callback), InstantCall::Yes, Identifier());
  }
  Subscription RegisterToThresholdRewardEarned(
      std::function<void(const std::string& identifier, const CurrencyValue& reward)> callback) {
    return thresholdRewardEarned_.add(std::move(callback));
  }
  /// Calls back once, when it is unlocked; never when it is already.
  Subscription RegisterToUnlockHappened(Callback callback) { return unlocked_.add(std::move(callback)); }

 private:
  struct Upgradeable {
    int level = 0;  // that can be reached
    zeph::BigNum price;
  };
  /// What changes with the player's money.
  struct Affordable {
    bool unlock = false, upgrade = false;
    int level = 0;
    bool operator==(const Affordable&) const = default;
  };

  const RecipeVisualData& Looks() const;
  std::size_t ActiveIndex() const;
  std::size_t NextIndex() const;
  zeph::BigNum UpgradeAmount(int level) const { return prices_.AmountAt(level, GourmetFactor()).Abs(); }
  float GourmetFactor() const;
  Upgradeable GetUpgradeable() const;
  Affordable GetAffordable() const;
  void OnBalanceChange();
  void DataChanged();

  const EconomicData& economicData_;
  const RecipeEconomicData& data_;
  const PersistentStateData& state_;
  std::shared_ptr<const PersistentRecipeData> record_;
  const IVisualAccessor& visuals_;
  const RecipeThemeAccessor& themes_;
  PriceCurve orderPrices_;
  UpgradePrices prices_;
  EconomyContextAccessor& economy_;
  const PassiveBoostAccessor& synergy_;
  const RevenueBoostAccessor& revenue_;
  IPurchaseController& purchases_;
  IUpgradeController& upgrades_;

  bool isBoosted_ = false, wasOnDeck_;
  Affordable shown_;  // to those who listen
  Event<const std::string&> dataChanged_, upgradeHappened_;
  Event<const std::string&, const CurrencyValue&> thresholdRewardEarned_;
  EventOnce<const std::string&> unlocked_;
  Subscriptions listening_;
};

/// All recipes of the world.
class RecipeContextAccessor final {
 public:
  INJECTED(RecipeContextAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                   Factory<RecipeAccessor, std::string> make, zeph::IZephLogger& logger));

  const std::vector<std::string>& GetAllRecipeIdentifiers() const { return recipes_.Identifiers(); }
  bool IsRecipeIdentifierValid(const std::string& identifier) const { return recipes_.Has(identifier); }
  /// Throws std::out_of_range when there is no such recipe.
  RecipeAccessor& Get(const std::string& recipeIdentifier);

  // By the place in the content
  RecipeAccessor& Get(int recipeIndex);
  bool IsRecipeIndexValid(int index) const;
  /// 0 for a recipe that is not there.
  int GetRecipeIndex(const std::string& recipeIdentifier) const;
  /// The restaurant's best, which is unlocked last.
  const std::string& GetSignatureRecipe() const;

  std::vector<RecipeAccessor*> GetAllUnlockedRecipes();
  std::vector<RecipeAccessor*> GetAllLockedRecipes();
  int GetUnlockedRecipeAmount();
  /// None when all are unlocked.
  RecipeAccessor* GetFirstLockedRecipe();
  /// The one before the first locked one, or the first of all.
  RecipeAccessor& GetLastUnlockedRecipe();
  /// Without boosts. One recipe at least must be unlocked.
  RecipeAccessor& GetRecipeAccessorWithMaximumOrderPrice();
  zeph::BigNum GetMostExpensivePriceOfCurrentRecipes();

 private:
  const EconomicData& economicData_;
  ItemAccessors<RecipeAccessor> recipes_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline accessors
