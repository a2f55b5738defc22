#include "game/economy/accessors/recipe_accessor.hpp"

#include <algorithm>
#include <cmath>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/menu_deck_accessor.hpp"
#include "game/economy/accessors/recipe_theme_accessor.hpp"
#include "game/economy/boosts/revenue_boost.hpp"
#include "game/economy/prerequisites.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

RecipeAccessor::RecipeAccessor(std::string identifier, const EconomicData& economicData,
                               const PersistentStateData& state, const IVisualAccessor& visuals,
                               EconomyContextAccessor& economy, const IPriceOverrideManager& overrides,
                               const PassiveBoostAccessor& synergy, const RevenueBoostAccessor& revenue,
                               const RecipeThemeAccessor& themes, IPurchaseController& purchases,
                               IUpgradeController& upgrades, SignalBus& signals)
    : economicData_(economicData),
      data_(Require(economicData.recipes, identifier)),
      state_(state),
      record_(state.persistentRecipeData.Require(identifier)),
      visuals_(visuals),
      themes_(themes),
      orderPrices_(data_.orderPriceFunction),
      prices_(SpendableType::Recipe, identifier, data_.upgradeFunction.currencyIdentifier, data_.upgradeFunction,
              overrides),
      economy_(economy),
      synergy_(synergy),
      revenue_(revenue),
      purchases_(purchases),
      upgrades_(upgrades),
      wasOnDeck_(IsOnDeck()) {
  listening_ += prices_.RegisterToOverride([this] { DataChanged(); });
  listening_ += signals.on<ProductUnlockedEvent>([this](const ProductUnlockedEvent& event) {
    if (Needs(event.ProductIdentifier)) DataChanged();
  });
  listening_ += signals.on<RecipeUnlockedEvent>([this](const RecipeUnlockedEvent& event) {
    bool isThis = event.RecipeIdentifier == Identifier();
    bool isLastPrerequisite =
        std::ranges::count(PrerequisiteRecipes(), event.RecipeIdentifier) && PrerequisitesFulfilled();
    if (isThis || isLastPrerequisite) DataChanged();
    if (isThis) unlocked_(Identifier());
  });
  listening_ += signals.on<RecipeUpgradeEvent>([this](const RecipeUpgradeEvent& event) {
    if (event.RecipeIdentifier != Identifier()) return;
    DataChanged();
    upgradeHappened_(Identifier());
  });
  listening_ += signals.on<RecipeThresholdRewardEarnedEvent>([this](const RecipeThresholdRewardEarnedEvent& event) {
    if (event.RecipeIdentifier == Identifier()) thresholdRewardEarned_(Identifier(), event.RewardAmount);
  });
  listening_ += signals.on<MenuDeckChangedEvent>([this] {
    if (IsOnDeck() == wasOnDeck_) return;
    wasOnDeck_ = !wasOnDeck_;
    DataChanged();
  });
  listening_ += signals.on<CurrencyChangedEvent>([this](const CurrencyChangedEvent& event) {
    if (event.CurrencyIdentifier == (IsUnlocked() ? prices_.Currency() : data_.unlockPrice.Identifier()))
      OnBalanceChange();
  });
}

const std::string& RecipeAccessor::Identifier() const {
  return record_->identifier;
}
int RecipeAccessor::RecipeIndex() const {
  return int(&data_ - economicData_.recipes.data());
}
bool RecipeAccessor::IsOnDeck() const {
  return std::ranges::count(state_.recipesAtDeck, Identifier()) > 0;
}
int RecipeAccessor::PreparationTime() const {
  return data_.preparationTime;
}
const std::vector<Ingredient>& RecipeAccessor::IngredientProducts() const {
  return data_.ingredientProducts;
}
bool RecipeAccessor::Needs(const std::string& product) const {
  return std::ranges::count(IngredientProducts(), product, &Ingredient::productIdentifier) > 0;
}
const std::string& RecipeAccessor::AnimationCategory() const {
  return data_.animationCategory;
}
const std::string& RecipeAccessor::RecipeCategory() const {
  return data_.recipeCategory;
}
RecipeAnimationCategory RecipeAccessor::GetAnimationCategory() const {
  return parseEnum<RecipeAnimationCategory>(AnimationCategory()).value_or(RecipeAnimationCategory::BOIL);
}

// Looks

const RecipeVisualData& RecipeAccessor::Looks() const {
  return OrEmpty(visuals_.GetRecipeVisualData(Identifier()));
}
const std::string& RecipeAccessor::RecipeName() const {
  return Looks().name;
}
const std::string& RecipeAccessor::IconAddress() const {
  return Looks().iconAddress;
}
const std::string& RecipeAccessor::PrefabAddress() const {
  return Looks().prefabAddress;
}
const std::string& RecipeAccessor::GrillMesh() const {
  return Looks().grillMesh;
}
RecipeServiceType RecipeAccessor::GetServiceType() const {
  return parseEnum<RecipeServiceType>(Looks().serviceType).value_or(RecipeServiceType::whitePlate);
}
std::string RecipeAccessor::PlateAddress() const {
  const std::string& type = Looks().serviceType;
  return type.ends_with(".json") ? type : std::string(enumName(GetServiceType()));
}
const RecipeTheme* RecipeAccessor::GetTheme() const {
  return themes_.FindTheme(OrEmpty(visuals_.GetRecipeCategoryVisualData(RecipeCategory())).recipeThemeId);
}

// Unlocking

bool RecipeAccessor::IsUnlocked() const {
  return record_->isUnlocked;
}
CurrencyValue RecipeAccessor::GetPurchasePrice() const {
  return prices_.ToUnlock(data_.unlockPrice);
}
const CurrencyValue& RecipeAccessor::UnlockHCCost() const {
  return data_.unlockPriceHC;
}
bool RecipeAccessor::UnlockCanBeAfforded() const {
  return !IsUnlocked() && economy_.CanAfford(GetPurchasePrice().Abs());
}
const std::vector<std::string>& RecipeAccessor::PrerequisiteRecipes() const {
  return data_.prerequisiteRecipes;
}
bool RecipeAccessor::PrerequisitesFulfilled() const {
  return HasPrerequisites(state_, data_);
}
bool RecipeAccessor::IngredientDependenciesFulfilled() const {
  return HasIngredients(state_, data_);
}
bool RecipeAccessor::CanBePurchased() const {
  return purchases_.CanRecipeBePurchased(Identifier());
}
void RecipeAccessor::AttemptPurchase() {
  purchases_.PurchaseRecipe(Identifier());
}
void RecipeAccessor::AttemptPurchaseWithHC(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency) {
  purchases_.PurchaseRecipeWithHC(Identifier(), softCurrency, hardCurrency);
}

// Levels and thresholds

int RecipeAccessor::CurrentLevelState() const {
  return record_->currentLevelState;
}
int RecipeAccessor::LevelStateCount() const {
  return data_.levelStateCount;
}
const std::vector<int>& RecipeAccessor::Thresholds() const {
  return data_.thresholds;
}
bool RecipeAccessor::IsThresholdIndexValid(int index) const {
  return 0 <= index && index < int(Thresholds().size());
}
int RecipeAccessor::GetThresholdStateForLevelState(int levelState) const {
  auto& all = Thresholds();
  return int(std::ranges::find_if(all, [=](int threshold) { return threshold > levelState; }) - all.begin()) - 1;
}
std::size_t RecipeAccessor::ActiveIndex() const {
  return std::size_t(std::max(ActiveThresholdState(), 0));
}
std::size_t RecipeAccessor::NextIndex() const {
  return std::size_t(ActiveThresholdState() + !ReachedMaxThreshold());
}
const std::vector<CurrencyValue>& RecipeAccessor::CurrencyRewardByThreshold() const {
  return data_.currencyRewardByThreshold;
}
const CurrencyValue& RecipeAccessor::GetCurrentThresholdCurrencyReward() const {
  return CurrencyRewardByThreshold().at(ActiveIndex());
}
const CurrencyValue& RecipeAccessor::GetNextThresholdCurrencyReward() const {
  return CurrencyRewardByThreshold().at(NextIndex());
}

// What guests pay

static std::string softCurrency(const EconomicData& economicData) {
  return economicData.currencyDefinitionData.softCurrency;
}

CurrencyValue RecipeAccessor::GetCurrentRawOrderPrice() const {
  return {softCurrency(economicData_), orderPrices_.At(CurrentLevelState())};
}
const std::vector<float>& RecipeAccessor::OrderPriceMultiplierByThreshold() const {
  return data_.orderPriceMultiplierByThreshold;
}
float RecipeAccessor::GetOrderPriceMultiplierForLevelState(int levelState) const {
  float product = 1;
  for (int i = 0; i <= GetThresholdStateForLevelState(levelState); ++i)
    product *= OrderPriceMultiplierByThreshold().at(std::size_t(i));
  return float(std::round(double(product) * 100) / 100);  // prices are told to the cent
}
CurrencyValue RecipeAccessor::GetFinalOrderPriceForLevel(int level) const {
  return {softCurrency(economicData_), orderPrices_.At(level) * GetOrderPriceMultiplierForLevelState(level)};
}
CurrencyValue RecipeAccessor::GetFinalOrderPriceWithBoosts(VipPrice vipPrice) const {
  const CurrencyValue price = GetCurrentFinalOrderPrice();
  return WithBoosts(vipPrice == VipPrice::Yes ? price * economicData_.vipBoost.vipBoostOrderPriceMultiplier : price);
}
CurrencyValue RecipeAccessor::WithBoosts(const CurrencyValue& price) const {
  const float menu = synergy_.SynergyBoostEnabled() ? synergy_.SynergyBoostMultiplier() : 1;
  return price * (revenue_.IsActive() ? menu * float(revenue_.RevenueCoeff()) : menu);
}
CurrencyValue RecipeAccessor::NextFinalOrderPrice() const {
  return GetFinalOrderPriceForLevel(CurrentLevelState() + !ReachedMaxUpgrade());
}

// Upgrading

float RecipeAccessor::GourmetFactor() const {
  return isBoosted_ ? economicData_.boostsConfig.boostedGourmetPriceMultiplier : 1;
}
CurrencyValue RecipeAccessor::GetUpgradePriceOfLevel(int level) const {
  return prices_.At(level, GourmetFactor());
}
bool RecipeAccessor::UpgradeCanBeAfforded() const {
  return IsUnlocked() && !ReachedMaxUpgrade() && economy_.CanAfford(GetCurrentUpgradePrice().Abs());
}

RecipeAccessor::Upgradeable RecipeAccessor::GetUpgradeable() const {
  Upgradeable found{CurrentLevelState(), 0};
  if (!IsUnlocked() || ReachedMaxUpgrade()) return found;
  zeph::BigNum balance = economy_.Get(prices_.Currency()).CurrentAmount();
  for (int end = GetNextThresholdState(); found.level < end; ++found.level) {
    const zeph::BigNum price = found.price + UpgradeAmount(found.level);
    if (balance < price) break;
    found.price = price;
  }
  return found;
}

bool RecipeAccessor::IsMaxUpgradeAvailable() const {
  return TotalUpgradeableLevelForThreshold() == GetNextThresholdState();
}
CurrencyValue RecipeAccessor::FinalOrderPriceOfMaxUpgradeableLevel() const {
  return GetFinalOrderPriceForLevel(TotalUpgradeableLevelForThreshold());
}
void RecipeAccessor::AttemptUpgrade(int upgradeAmount) {
  upgrades_.UpgradeRecipe(Identifier(), {prices_.Currency(), isBoosted_ ? GourmetFactor() : 0}, upgradeAmount);
}
void RecipeAccessor::AttemptUpgradeWithHC(int upgradeAmount, const CurrencyValue& softCurrency,
                                          const CurrencyValue& hardCurrency) {
  upgrades_.UpgradeRecipeWithHC(Identifier(), upgradeAmount, softCurrency, hardCurrency);
}
void RecipeAccessor::GourmetBoostChanged(bool boostChange) {
  isBoosted_ = boostChange;
  DataChanged();
}

// Listeners. While there are none, nothing is worked out for them.

RecipeAccessor::Affordable RecipeAccessor::GetAffordable() const {
  int level = TotalUpgradeableLevelForThreshold();
  return {UnlockCanBeAfforded(), level > CurrentLevelState() || UpgradeCanBeAfforded(), level};
}
Subscription RecipeAccessor::RegisterToDataChange(Callback callback, InstantCall instantCall) {
  if (dataChanged_.isEmpty()) shown_ = GetAffordable();
  return Register(dataChanged_, std::move(callback), instantCall, Identifier());
}
void RecipeAccessor::OnBalanceChange() {
  if (!dataChanged_.isEmpty() && GetAffordable() != shown_) DataChanged();
}
void RecipeAccessor::DataChanged() {
  if (dataChanged_.isEmpty()) return;
  shown_ = GetAffordable();
  dataChanged_(Identifier());
}

// All recipes

RecipeContextAccessor::RecipeContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                             Factory<RecipeAccessor, std::string> make, zeph::IZephLogger& logger)
    : economicData_(economicData), recipes_(economicData.recipes, state.persistentRecipeData, make), logger_(logger) {}

RecipeAccessor& RecipeContextAccessor::Get(const std::string& recipeIdentifier) {
  if (!IsRecipeIdentifierValid(recipeIdentifier))
    logger_.E("Invalid recipe identifier " + NameForLog(recipeIdentifier));
  return recipes_.Get(recipeIdentifier);
}
RecipeAccessor& RecipeContextAccessor::Get(int recipeIndex) {
  if (!IsRecipeIndexValid(recipeIndex)) logger_.E("Invalid recipe index " + std::to_string(recipeIndex));
  return Get(economicData_.recipes.at(std::size_t(recipeIndex)).identifier);
}
bool RecipeContextAccessor::IsRecipeIndexValid(int index) const {
  return 0 <= index && index < int(economicData_.recipes.size());
}
int RecipeContextAccessor::GetRecipeIndex(const std::string& recipeIdentifier) const {
  return IsRecipeIdentifierValid(recipeIdentifier) ? IndexOf(economicData_.recipes, recipeIdentifier) : 0;
}
const std::string& RecipeContextAccessor::GetSignatureRecipe() const {
  return economicData_.recipes.back().identifier;
}

std::vector<RecipeAccessor*> RecipeContextAccessor::GetAllUnlockedRecipes() {
  return recipes_.Where([](auto& recipe) { return recipe.IsUnlocked(); });
}
std::vector<RecipeAccessor*> RecipeContextAccessor::GetAllLockedRecipes() {
  return recipes_.Where([](auto& recipe) { return !recipe.IsUnlocked(); });
}
int RecipeContextAccessor::GetUnlockedRecipeAmount() {
  int count = 0;
  recipes_.ForAll([&](auto& recipe) { count += recipe.IsUnlocked(); });
  return count;
}
RecipeAccessor* RecipeContextAccessor::GetFirstLockedRecipe() {
  auto locked = GetAllLockedRecipes();
  return locked.empty() ? nullptr : locked.front();
}
RecipeAccessor& RecipeContextAccessor::GetLastUnlockedRecipe() {
  RecipeAccessor* last = &recipes_.Get(GetAllRecipeIdentifiers().at(0));
  for (auto& identifier : GetAllRecipeIdentifiers()) {
    RecipeAccessor& recipe = recipes_.Get(identifier);
    if (!recipe.IsUnlocked()) break;
    last = &recipe;
  }
  return *last;
}
RecipeAccessor& RecipeContextAccessor::GetRecipeAccessorWithMaximumOrderPrice() {
  auto unlocked = GetAllUnlockedRecipes();
  return **std::ranges::max_element(
      unlocked, {}, [](const RecipeAccessor* recipe) { return recipe->GetFinalOrderPriceWithoutBoosts().Amount(); });
}
zeph::BigNum RecipeContextAccessor::GetMostExpensivePriceOfCurrentRecipes() {
  return GetRecipeAccessorWithMaximumOrderPrice().GetFinalOrderPriceWithoutBoosts().Amount();
}

}  // namespace ladle::world
