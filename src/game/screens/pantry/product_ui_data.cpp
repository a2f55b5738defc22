/*
 * Copies what a row needs from a product into a plain snapshot and tells whether it differs from
 * the one before. The first snapshot is taken on construction; after that each change of the
 * product's data calls FetchData, and the listener is called only if the comparison finds a
 * difference. By then Data() already returns the new values.
 */
#include "game/screens/pantry/product_ui_data.hpp"

#include <tuple>

#include "game/economy/accessors/product_accessor.hpp"

namespace ladle::world::inline ui {

bool ProductUIData::operator==(const ProductUIData& other) const {
  // The tuple holds references, so nothing is copied for the comparison.
  auto plain = [](const ProductUIData& data) {
    return std::tie(data.ProductIdentifier, data.ProductName, data.ProductIcon, data.ReachedMaxUpgrade, data.IsUnlocked,
                    data.IsBoosted, data.UpgradeCanBeAfforded, data.UnlockCanBeAfforded, data.DependenciesFulfilled,
                    data.ActiveThresholdState, data.ThresholdLength, data.CurrentLevel, data.CurrentProduction,
                    data.NextProduction, data.CurrentMaxStock, data.NextMaxStock);
  };
  // Currency values count as equal when both the identifier and the amount agree.
  auto same = [&](CurrencyValue ProductUIData::* value) {
    const CurrencyValue &mine = this->*value, &theirs = other.*value;
    return mine.Identifier() == theirs.Identifier() && mine.Amount() == theirs.Amount();
  };
  return plain(*this) == plain(other) && same(&ProductUIData::CurrentUpgradePrice) &&
         same(&ProductUIData::UnlockPrice) && same(&ProductUIData::MaxReward);
}

bool ProductUIDataConstructor::FetchData() {
  const ProductAccessor& product = *product_;
  // The threshold state is the number of surpassed thresholds less one: three surpassed give 2,
  // none gives -1. The row adds the one again.
  ProductUIData now{
      .ProductIdentifier = product.Identifier(),
      .ProductName = product.ProductName(),
      .ProductIcon = product.IconAddress(),
      .ReachedMaxUpgrade = product.ReachedMaxUpgrade(),
      .IsUnlocked = product.IsUnlocked(),
      .IsBoosted = product.IsBoosted(),
      .UpgradeCanBeAfforded = product.UpgradeCanBeAfforded(),
      .UnlockCanBeAfforded = product.UnlockCanBeAfforded(),
      .DependenciesFulfilled = product.DependenciesFulfilled(),
      .ActiveThresholdState = product.GetSurpassedThresholdState() - 1,
      .ThresholdLength = int(product.Thresholds().size()),
      .CurrentLevel = product.CurrentLevelState(),
      .CurrentProduction = product.GetCurrentProduction(),
      .NextProduction = product.GetNextProduction(),
      .CurrentMaxStock = product.GetCurrentMaxStock(),
      .NextMaxStock = product.GetNextMaxStock(),
      .CurrentUpgradePrice = product.GetCurrentUpgradePrice(),
      .UnlockPrice = product.UnlockPrice(),
      .UnlockPriceHC = product.UnlockHCCost(),
      .MaxReward = product.CurrencyRewardOnMax(),
  };
  // The new snapshot is stored in any case. If only UnlockPriceHC has changed, the result is
  // false, yet Data() holds the new price.
  return std::exchange(data_, now) != now;
}

Subscription ProductUIDataConstructor::RegisterToEvents(std::function<void()> dataChanged) {
  return product_->RegisterToDataChange([this, dataChanged = std::move(dataChanged)](const std::string&) {
    if (FetchData()) dataChanged();
  });
}

}  // namespace ladle::world::inline ui
