/*
 * Answers for one product's state, prices, thresholds and stock, and finds and counts products
 * across the whole content. ProductAccessor reads the content and the save directly but sends
 * purchases, upgrades and stock changes to controllers. It hears of changes through signals, which
 * the constructor filters and turns into the accessor's own events. Data listeners are told
 * through DataChanged, which also notes in shown_ the affordability they were last told about.
 */
#include "game/economy/accessors/product_accessor.hpp"

#include <algorithm>
#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/prerequisites.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/interfaces/controllers/stock_boost_stock_controller.hpp"
#include "game/world_core/interfaces/controllers/stock_controller.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

static std::string lineOf(const std::string& product, const EconomicData& economicData, zeph::IZephLogger& logger) {
  if (auto* line = LineThatMakes(product, economicData)) return line->identifier;
  std::string failure = "There is no product line match for this product : " + NameForLog(product);
  logger.E(failure);
  // Thrown while the constructor's members are being set, so no accessor comes to exist for a
  // product without a line.
  throw std::runtime_error(failure);
}

ProductAccessor::ProductAccessor(std::string identifier, const EconomicData& economicData,
                                 const PersistentStateData& state, const IVisualAccessor& visuals,
                                 EconomyContextAccessor& economy, const IPriceOverrideManager& overrides,
                                 IPurchaseController& purchases, IUpgradeController& upgrades, IStockController& stock,
                                 IStockBoostStockController& boostedStock, Lazy<RecipeContextAccessor> recipes,
                                 SignalBus& signals, zeph::IZephLogger& logger)
    : economicData_(economicData),
      data_(Require(economicData.products, identifier)),
      state_(state),
      record_(state.persistentProductData.Require(identifier)),
      visuals_(visuals),
      index_(IndexOf(economicData.products, identifier)),
      line_(lineOf(identifier, economicData, logger)),
      prices_(SpendableType::Product, identifier, economicData.currencyDefinitionData.softCurrency,
              data_.upgradeFunction, overrides),
      economy_(economy),
      purchases_(purchases),
      upgrades_(upgrades),
      stock_(stock),
      boostedStock_(boostedStock),
      recipes_(recipes),
      logger_(logger) {
  listening_ += prices_.RegisterToOverride([this] { DataChanged(); });
  listening_ += signals.on<ProductUnlockedEvent>([this](const ProductUnlockedEvent& event) {
    bool isThis = event.ProductIdentifier == Identifier();
    // Unlocking another product matters here only when it completes the dependencies: if this one
    // needs two, the first unlock passes silently and the second reports. This relies on the save
    // holding the unlock before the event arrives.
    bool isLastDependency =
        std::ranges::count(ProductDependenciesForUnlock(), event.ProductIdentifier) && DependenciesFulfilled();
    if (isThis || isLastDependency) DataChanged();
    if (isThis) unlocked_();
  });
  listening_ += signals.on<ProductUpgradeEvent>([this](const ProductUpgradeEvent& event) {
    if (event.ProductIdentifier != Identifier()) return;
    DataChanged();
    // The largest stock depends on the level, so stock listeners hear of an upgrade too.
    stockChanged_(Identifier());
    upgraded_(Identifier());
  });
  listening_ += signals.on<StockChangedEvent>([this](const StockChangedEvent& event) {
    if (event.ProductIdentifier != Identifier()) return;
    DataChanged();
    stockChanged_(Identifier());
  });
  listening_ += signals.on<CurrencyChangedEvent>([this](const CurrencyChangedEvent& event) {
    if (event.CurrencyIdentifier == prices_.Currency()) OnBalanceChange();
  });
  listening_ += signals.on<BoostedStockChangedEvent>([this](const BoostedStockChangedEvent& event) {
    if (event.ProductIdentifier != Identifier()) return;
    // Going from 0 to 5 reports true for a start, from 5 to 0 false for an end, and from 5 to 4 a
    // mere change of amount.
    if (event.PreviousAmount == 0 || event.CurrentAmount == 0)
      stockBoosted_(Identifier(), event.PreviousAmount == 0);
    else
      boostedStockChanged_(Identifier());
  });
}

const std::string& ProductAccessor::Identifier() const {
  return record_->identifier;
}
std::vector<RecipeAccessor*> ProductAccessor::GetRecipesOfProduct() const {
  std::vector<RecipeAccessor*> found;
  for (auto& identifier : recipes_->GetAllRecipeIdentifiers()) {
    RecipeAccessor& recipe = recipes_->Get(identifier);
    auto times = std::ranges::count(recipe.IngredientProducts(), Identifier(), &Ingredient::productIdentifier);
    // A recipe is added once for each ingredient entry that names the product, so one that lists
    // it twice appears twice.
    found.insert(found.end(), std::size_t(times), &recipe);
  }
  return found;
}
world::ProductPreparationType ProductAccessor::ProductPreparationType() const {
  int type = data_.productPreparationType;
  if (0 <= type && type <= 2) return world::ProductPreparationType(type);
  throw std::runtime_error("WrongData: PreparationType should be between 0-2. Preparation type of " + Identifier() +
                           " is " + std::to_string(type));
}

// Looks

const ProductVisualData& ProductAccessor::Looks() const {
  return OrEmpty(visuals_.GetProductVisualData(Identifier()));
}
const std::string& ProductAccessor::ProductName() const {
  return Looks().name;
}
const std::string& ProductAccessor::IconAddress() const {
  return Looks().iconAddress;
}
const std::string& ProductAccessor::PrefabAddress() const {
  return Looks().prefabAddress;
}
const std::string& ProductAccessor::StockPrefabAddress() const {
  return Looks().stockPrefabAddress;
}
const std::vector<std::string>& ProductAccessor::IngredientIconAddresses() const {
  return Looks().menuIconAddresses;
}

// Unlocking

bool ProductAccessor::IsUnlocked() const {
  return record_->isUnlocked;
}
CurrencyValue ProductAccessor::GetPurchasePrice() const {
  return prices_.ToUnlock(data_.unlockPrice);
}
const CurrencyValue& ProductAccessor::UnlockHCCost() const {
  return data_.unlockPriceHC;
}
bool ProductAccessor::UnlockCanBeAfforded() const {
  return IsUnlocked() || economy_.CanAfford(GetPurchasePrice().Abs());
}
const std::vector<std::string>& ProductAccessor::ProductDependenciesForUnlock() const {
  return data_.productDependencyForUnlock;
}
bool ProductAccessor::DependenciesFulfilled() const {
  return HasDependencies(state_, data_);
}
bool ProductAccessor::CanBePurchased() const {
  return purchases_.CanProductBePurchased(Identifier());
}
void ProductAccessor::AttemptPurchase() {
  purchases_.PurchaseProduct(Identifier());
}
void ProductAccessor::AttemptPurchaseWithHC(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency) {
  purchases_.PurchaseProductWithHC(Identifier(), softCurrency, hardCurrency);
}

// Upgrading

int ProductAccessor::CurrentLevelState() const {
  return record_->currentLevelState;
}
int ProductAccessor::LevelStateCount() const {
  return data_.levelStateCount;
}
float ProductAccessor::SaleFactor() const {
  return isBoosted_ ? economicData_.boostsConfig.boostedProductSalePriceMultiplier : 1;
}
CurrencyValue ProductAccessor::GetCurrentUpgradePrice() const {
  // GetMostExpensiveProducts relies on this 0 to rank finished products last.
  if (ReachedMaxUpgrade()) return {prices_.Currency(), 0};
  return prices_.At(CurrentLevelState(), SaleFactor());
}
bool ProductAccessor::UpgradeCanBeAfforded() const {
  // Without the first test the price of 0 would make a finished product look affordable.
  return !ReachedMaxUpgrade() && economy_.CanAfford(GetCurrentUpgradePrice().Abs());
}
const CurrencyValue& ProductAccessor::CurrencyRewardOnMax() const {
  return data_.currencyRewardOnMax;
}
void ProductAccessor::AttemptUpgrade() {
  // The amount carries the sale factor only during a boost, and is 0 otherwise, where SaleFactor
  // itself would give 1.
  upgrades_.UpgradeProduct(Identifier(), {prices_.Currency(), isBoosted_ ? SaleFactor() : 0});
}
void ProductAccessor::AttemptUpgradeWithHC(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency) {
  upgrades_.UpgradeProductWithHC(Identifier(), softCurrency, hardCurrency);
}
void ProductAccessor::ProductSaleBoostChanged(bool boostChange) {
  // Set first, because listeners who ask for the upgrade price get it through SaleFactor.
  isBoosted_ = boostChange;
  DataChanged();
}

// Thresholds

const std::vector<int>& ProductAccessor::Thresholds() const {
  return data_.thresholds;
}
bool ProductAccessor::IsThresholdIndexValid(int index) const {
  return 0 <= index && index < int(Thresholds().size());
}
int ProductAccessor::ActiveThresholdState() const {
  // Levels count from 1 and the tables from 0: level 3 reads entry 2. Level 0 shares the first
  // entry with level 1.
  return std::max(CurrentLevelState() - 1, 0);
}
bool ProductAccessor::ReachedMaxThreshold() const {
  return ActiveThresholdState() + 1 >= int(Thresholds().size());
}
int ProductAccessor::GetSurpassedThresholdState() const {
  // Throws std::out_of_range when the level goes beyond the table or the table is empty.
  return Thresholds().at(std::size_t(ActiveThresholdState()));
}
int ProductAccessor::GetNextThresholdState() const {
  // The bool adds 1 or 0, so the last threshold is its own next. With five thresholds, level 4
  // reads entry 4, and so does level 5.
  return Thresholds().at(std::size_t(ActiveThresholdState() + !ReachedMaxThreshold()));
}

const std::vector<int>& ProductAccessor::StockByThreshold() const {
  return data_.stockByThreshold;
}
int ProductAccessor::GetCurrentMaxStock() const {
  return StockByThreshold().at(std::size_t(ActiveThresholdState()));
}
int ProductAccessor::GetNextMaxStock() const {
  // The end is judged by the number of thresholds, so stockByThreshold must have at least as many
  // entries.
  return StockByThreshold().at(std::size_t(ActiveThresholdState() + !ReachedMaxThreshold()));
}
const std::vector<float>& ProductAccessor::ProductionByThreshold() const {
  return data_.productionPerThreshold;
}
float ProductAccessor::GetCurrentProduction() const {
  float production = ProductionByThreshold().at(std::size_t(ActiveThresholdState()));
  // An entry of 0 or less counts as 1.
  return production > 0 ? production : 1;
}
float ProductAccessor::GetNextProduction() const {
  auto next = std::size_t(ActiveThresholdState() + 1);
  // Goes by the length of its own table, and stays at the current production after the last entry.
  return next < ProductionByThreshold().size() ? ProductionByThreshold()[next] : GetCurrentProduction();
}

// Stock

int ProductAccessor::OwnedAmount() const {
  return record_->ownedAmount;
}
bool ProductAccessor::HasBoostedStockProduct() const {
  return state_.persistentBoostedStockData.Find(Identifier()) != nullptr;
}
int ProductAccessor::GetBoostedProductAmount() const {
  auto boosted = state_.persistentBoostedStockData.Find(Identifier());
  return boosted ? boosted->amount : 0;
}
bool ProductAccessor::RunsShort() const {
  // Short means less than a third: with room for 30, 9 is short and 10 is not. The recipes come
  // last, as finding them goes through the whole list.
  return IsUnlocked() && 3 * InStock() < GetCurrentMaxStock() &&
         std::ranges::any_of(GetRecipesOfProduct(), &RecipeAccessor::IsOnDeck);
}
void ProductAccessor::AddStock(int amount) {
  stock_.AddStock(Identifier(), amount);
}
void ProductAccessor::SpendIngredient(int amount) {
  // Boosted stock is used up first: of 5 with 2 boosted, 2 come from there and 3 from the ordinary
  // stock.
  int boosted = std::min(amount, GetBoostedProductAmount()), rest = amount - boosted;
  // Checked before either stock is touched, so a refusal takes nothing at all.
  if (rest > 0 && !stock_.CanAffordToLose(Identifier(), rest))
    return logger_.E("Not enough ingredient, check before spend!");
  if (boosted > 0) boostedStock_.RemoveStock(Identifier(), boosted);
  if (rest > 0) stock_.RemoveStock(Identifier(), rest);
}

// Listeners

Subscription ProductAccessor::RegisterToDataChange(Callback callback) {
  // While nobody listens shown_ is not kept up to date, so the first listener needs a new value.
  if (dataChanged_.isEmpty()) shown_ = GetAffordable();
  return Register(dataChanged_, std::move(callback), InstantCall::Yes, Identifier());
}
Subscription ProductAccessor::RegisterToUnlock(std::function<void()> callback) {
  return RegisterOnce(unlocked_, IsUnlocked(), std::move(callback));
}
void ProductAccessor::OnBalanceChange() {
  // Listeners hear of a new balance only when it changes what can be afforded, not at each coin.
  if (!dataChanged_.isEmpty() && GetAffordable() != shown_) DataChanged();
}
void ProductAccessor::DataChanged() {
  if (dataChanged_.isEmpty()) return;
  shown_ = GetAffordable();
  dataChanged_(Identifier());
}

// All products

ProductContextAccessor::ProductContextAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                               Factory<ProductAccessor, std::string> make, zeph::IZephLogger& logger)
    : economicData_(economicData),
      state_(state),
      products_(economicData.products, state.persistentProductData, make),
      logger_(logger) {}

ProductAccessor& ProductContextAccessor::Get(const std::string& productIdentifier) {
  // The log does not end the call: for an unknown product products_.Get throws std::out_of_range.
  if (!IsProductIdentifierValid(productIdentifier))
    logger_.E("Invalid product identifier :" + NameForLog(productIdentifier));
  return products_.Get(productIdentifier);
}
ProductAccessor& ProductContextAccessor::Get(int productIndex) {
  if (!IsProductIndexValid(productIndex)) logger_.E("Invalid product index " + std::to_string(productIndex));
  // The index follows the content, not the save. An index out of range throws here, and a product
  // that the save lacks fails in the other Get.
  return Get(economicData_.products.at(std::size_t(productIndex)).identifier);
}
bool ProductContextAccessor::IsProductIndexValid(int index) const {
  return 0 <= index && index < int(economicData_.products.size());
}
int ProductContextAccessor::GetProductIndex(const std::string& identifier) const {
  // An unknown identifier gives 0, which is also the index of the first product.
  return IsProductIdentifierValid(identifier) ? IndexOf(economicData_.products, identifier) : 0;
}

int ProductContextAccessor::GetUnlockedProductAmount() {
  // Where asks each product and so makes the accessors that are not there yet, which is why this
  // method is not const.
  return int(products_.Where([](auto& product) { return product.IsUnlocked(); }).size());
}
int ProductContextAccessor::GetUpgradeableProducts() {
  return int(
      products_.Where([](auto& product) { return product.IsUnlocked() && !product.ReachedMaxUpgrade(); }).size());
}
bool ProductContextAccessor::IsAnyShort() {
  return !products_.Where([](auto& product) { return product.RunsShort(); }).empty();
}
int ProductContextAccessor::GetBoostedStockAmount() const {
  // Counts the entries, not the pieces in them.
  return int(state_.persistentBoostedStockData.size());
}

// Picks unlocked products with the highest upgrade prices, in no order of price. The first ones
// fill the list, finished or not; later ones replace the cheapest. With an amount of 2 and prices
// of 50, 0 for a finished one, 30 and 40, the list goes from 50 and 0 to 50 and 30, then to 50 and
// 40.
std::vector<ProductAccessor*> ProductContextAccessor::GetMostExpensiveProducts(int amount) {
  auto price = [](const ProductAccessor* product) { return product->GetCurrentUpgradePrice().Amount(); };
  std::vector<ProductAccessor*> found;
  for (ProductAccessor* product : products_.Where([](auto& product) { return product.IsUnlocked(); })) {
    if (int(found.size()) < amount) {
      found.push_back(product);
      continue;
    }
    // An amount of 0 leaves the list empty, and min_element would then give an end that must not
    // be read.
    if (found.empty() || product->ReachedMaxUpgrade()) continue;
    auto place = std::ranges::min_element(found, {}, price);
    // A product that costs no more than the cheapest can still take the place of a finished one.
    if (!(price(product) > price(*place))) place = std::ranges::find_if(found, &ProductAccessor::ReachedMaxUpgrade);
    if (place != found.end()) *place = product;
  }
  return found;
}

}  // namespace ladle::world
