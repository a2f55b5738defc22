#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/economy/accessors/item_accessors.hpp"
#include "game/economy/accessors/upgrade_prices.hpp"
#include "game/economy/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// How a product is made ready.
enum class ProductPreparationType { Cut, Unpack, Peel };

/// One product: what lines make and cooks use up. Everything is as the save says at the moment of asking; attempts go
/// to the controllers, and what they refuse is logged there.
class ProductAccessor final {
 public:
  using Callback = std::function<void(const std::string& identifier)>;

  INJECTED(ProductAccessor,
           (std::string identifier, const EconomicData& economicData, const PersistentStateData& state,
            const IVisualAccessor& visuals, EconomyContextAccessor& economy, const IPriceOverrideManager& overrides,
            IPurchaseController& purchases, IUpgradeController& upgrades, IStockController& stock,
            IStockBoostStockController& boostedStock, Lazy<RecipeContextAccessor> recipes, SignalBus& signals,
            zeph::IZephLogger& logger));

  const std::string& Identifier() const;
  int ProductIndex() const { return index_; }
  const std::string& BelongingProductLine() const { return line_; }
  /// A recipe that needs it twice comes twice.
  std::vector<RecipeAccessor*> GetRecipesOfProduct() const;
  /// Throws std::runtime_error when the content says something else.
  world::ProductPreparationType ProductPreparationType() const;
  bool IsUnpack() const { return ProductPreparationType() != world::ProductPreparationType::Cut; }

  // Looks; the name is a key
  const std::string& ProductName() const;
  const std::string& IconAddress() const;
  const std::string& PrefabAddress() const;
  const std::string& StockPrefabAddress() const;
  /// One for each amount that a recipe may need.
  const std::vector<std::string>& IngredientIconAddresses() const;

  // Unlocking
  bool IsUnlocked() const;
  CurrencyValue GetPurchasePrice() const;
  CurrencyValue UnlockPrice() const { return GetPurchasePrice(); }
  const CurrencyValue& UnlockHCCost() const;
  bool UnlockCanBeAfforded() const;
  const std::vector<std::string>& ProductDependenciesForUnlock() const;
  bool DependenciesFulfilled() const;
  /// For sale, affordable, and not on its way already.
  bool CanBePurchased() const;
  /// Pays for it, or logs an error when that cannot be.
  void AttemptPurchase();
  void AttemptPurchaseWithHC(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);

  // Upgrading: each level is a threshold
  int CurrentLevelState() const;
  int LevelStateCount() const;
  bool ReachedMaxUpgrade() const { return CurrentLevelState() >= LevelStateCount(); }
  /// Nothing at the highest level.
  CurrencyValue GetCurrentUpgradePrice() const;
  bool UpgradeCanBeAfforded() const;
  const CurrencyValue& CurrencyRewardOnMax() const;
  /// Pays for the next level, or logs an error when that cannot be.
  void AttemptUpgrade();
  void AttemptUpgradeWithHC(const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);
  /// While this product is on sale, its upgrades are cheaper.
  void ProductSaleBoostChanged(bool boostChange);
  bool IsBoosted() const { return isBoosted_; }

  const std::vector<int>& Thresholds() const;
  bool IsThresholdIndexValid(int index) const;
  int ActiveThresholdState() const;
  bool ReachedMaxThreshold() const;
  int GetSurpassedThresholdState() const;
  int GetNextThresholdState() const;

  // What a shelf holds and what a minute brings, now and at the next level
  const std::vector<int>& StockByThreshold() const;
  int GetCurrentMaxStock() const;
  int GetNextMaxStock() const;
  const std::vector<float>& ProductionByThreshold() const;
  float GetCurrentProduction() const;
  float GetNextProduction() const;

  // Stock. What a boost has brought lies beside the shelf and is used first.
  int OwnedAmount() const;
  bool HasBoostedStockProduct() const;
  int GetBoostedProductAmount() const;
  /// What cooks can take: both together.
  int InStock() const { return OwnedAmount() + GetBoostedProductAmount(); }
  /// A dish on the menu needs it, and its shelf is nearly empty.
  bool RunsShort() const;
  void AddStock(int amount);
  /// All of it or nothing.
  void SpendIngredient(int amount);

  /// Calls back at once, and whenever something has changed that one sees of a product.
  Subscription RegisterToDataChange(Callback callback);
  /// Calls back once: now, or when it is unlocked.
  Subscription RegisterToUnlock(std::function<void()> callback);
  Subscription RegisterToUpgrade(Callback callback) { return upgraded_.add(std::move(callback)); }
  /// Also when an upgrade has made room for more.
  Subscription RegisterToStockChange(Callback callback) { return stockChanged_.add(std::move(callback)); }
  Subscription RegisterToBoostedStockChange(Callback callback) { return boostedStockChanged_.add(std::move(callback)); }
  /// When the first boosted stock has come, and when the last is gone.
  Subscription RegisterToStockBoosted(std::function<void(const std::string& identifier, bool isBoosted)> callback) {
    return stockBoosted_.add(std::move(callback));
  }

 private:
  struct Affordable {
    bool unlock = false, upgrade = false;
    bool operator==(const Affordable&) const = default;
  };
  Affordable GetAffordable() const { return {UnlockCanBeAfforded(), UpgradeCanBeAfforded()}; }
  const ProductVisualData& Looks() const;
  float SaleFactor() const;
  void OnBalanceChange();
  void DataChanged();

  const EconomicData& economicData_;
  const ProductEconomicData& data_;
  const PersistentStateData& state_;
  std::shared_ptr<const PersistentProductData> record_;
  const IVisualAccessor& visuals_;
  int index_;
  std::string line_;
  UpgradePrices prices_;
  EconomyContextAccessor& economy_;
  IPurchaseController& purchases_;
  IUpgradeController& upgrades_;
  IStockController& stock_;
  IStockBoostStockController& boostedStock_;
  Lazy<RecipeContextAccessor> recipes_;
  zeph::IZephLogger& logger_;

  bool isBoosted_ = false;
  Affordable shown_;  // to those who listen
  Event<const std::string&> dataChanged_, upgraded_, stockChanged_, boostedStockChanged_;
  Event<const std::string&, bool> stockBoosted_;
  EventOnce<> unlocked_;
  Subscriptions listening_;
};

/// All products of the world.
class ProductContextAccessor final {
 public:
  INJECTED(ProductContextAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                    Factory<ProductAccessor, std::string> make, zeph::IZephLogger& logger));

  const std::vector<std::string>& GetAllProductIdentifiers() const { return products_.Identifiers(); }
  bool IsProductIdentifierValid(const std::string& identifier) const { return products_.Has(identifier); }
  /// Throws std::out_of_range when there is no such product.
  ProductAccessor& Get(const std::string& productIdentifier);
  void ForAllProductAccessors(const std::function<void(ProductAccessor&)>& action) { products_.ForAll(action); }

  // By the place in the content
  ProductAccessor& Get(int productIndex);
  bool IsProductIndexValid(int index) const;
  /// 0 for a product that is not there.
  int GetProductIndex(const std::string& identifier) const;

  int GetUnlockedProductAmount();
  int GetUpgradeableProducts();
  /// Guests could be served more if there were more of something.
  bool IsAnyShort();
  /// How many products have boosted stock.
  int GetBoostedStockAmount() const;
  /// Up to so many unlocked products, those whose next upgrade costs most.
  std::vector<ProductAccessor*> GetMostExpensiveProducts(int amount);

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  ItemAccessors<ProductAccessor> products_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline accessors
