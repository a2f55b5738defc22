#pragma once
#include <functional>
#include <string>

#include "game/data/values/currency_value.hpp"
#include "game/economy/forward.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline ui {

/// All that a row shows of a product, as it was at one moment.
struct ProductUIData {
  std::string ProductIdentifier, ProductName, ProductIcon;  // the name is a key of the world's table
  bool ReachedMaxUpgrade = false, IsUnlocked = false, IsBoosted = false;
  bool UpgradeCanBeAfforded = false, UnlockCanBeAfforded = false, DependenciesFulfilled = false;
  int ActiveThresholdState = 0, ThresholdLength = 0, CurrentLevel = 0;
  float CurrentProduction = 0, NextProduction = 0;
  int CurrentMaxStock = 0, NextMaxStock = 0;
  CurrencyValue CurrentUpgradePrice, UnlockPrice, UnlockPriceHC, MaxReward;

  /// Whether a row looks the same for both; the price in gems is not on it.
  bool operator==(const ProductUIData& other) const;
};

/// Keeps the data of one product's row, and tells when it has changed. It listens only while its line is shown.
class ProductUIDataConstructor final {
 public:
  explicit ProductUIDataConstructor(ProductAccessor& product) : product_(&product) { FetchData(); }

  const ProductUIData& Data() const { return data_; }
  /// Whether it differs from before.
  bool FetchData();
  /// The constructor must stay where it is for as long as the subscription lasts.
  Subscription RegisterToEvents(std::function<void()> dataChanged);

 private:
  ProductAccessor* product_;
  ProductUIData data_;
};

}  // namespace ladle::world::inline ui
