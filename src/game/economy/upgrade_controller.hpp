/*
 * Declares how products and recipes are upgraded, either against a boost value or with a price
 * split into soft and hard currency. Both kinds are turned into the same private Item, so pricing,
 * checking and spending are declared once for the two of them.
 */
#pragma once
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/upgrade_controller.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline controllers {

class UpgradeController final : public IUpgradeController {
 public:
  INJECTED(UpgradeController, (const EconomicData& economicData, PersistentStateData& state,
                               ICurrencyController& currencies, const IPriceOverrideManager& overrides,
                               SignalBus& signals, zeph::IAttributionManager& attribution, zeph::IZephLogger& logger));

  // The upgrade methods return nothing, so a caller that has to know beforehand asks here, with
  // the same boost value that it will then pass on.
  bool CanProductBeUpgraded(const std::string& identifier, const CurrencyValue& boostValue) const override;
  void UpgradeProduct(const std::string& identifier, const CurrencyValue& boostValue) override;
  void UpgradeProductWithHC(const std::string& identifier, const CurrencyValue& softCurrency,
                            const CurrencyValue& hardCurrency) override;

  bool CanRecipeBeUpgraded(const std::string& identifier, const CurrencyValue& boostValue) const override;
  void UpgradeRecipe(const std::string& identifier, const CurrencyValue& boostValue, int upgradeAmount) override;
  void UpgradeRecipeWithHC(const std::string& identifier, int upgradeAmount, const CurrencyValue& softCurrency,
                           const CurrencyValue& hardCurrency) override;

 private:
  /// A product or a recipe, with its price and its place in the save.
  struct Item;
  // Item is still incomplete here, which is enough to declare a return type; its definition must
  // come before the bodies that build or use one.
  Item Product(const std::string& identifier) const;
  Item Recipe(const std::string& identifier) const;

  // The level is passed apart from the item, so a step other than the item's present one can be
  // priced.
  CurrencyValue PriceOfStep(const Item& item, int level, const CurrencyValue& boostValue) const;
  bool CanBeUpgraded(const Item& item, const CurrencyValue& boostValue) const;
  bool CanBeUpgradedWithHC(const Item& item, const CurrencyValue& softCurrency,
                           const CurrencyValue& hardCurrency) const;
  void Spend(const CurrencyValue& price);
  void IncreaseTotalUpgradeCountAndEvent();

  // References, so what they refer to must outlive the controller.
  const EconomicData& economicData_;
  PersistentStateData& state_;
  ICurrencyController& currencies_;
  const IPriceOverrideManager& overrides_;
  SignalBus& signals_;
  zeph::IAttributionManager& attribution_;
  zeph::IZephLogger& logger_;
  int totalUpgradeCount_ = 0;  // of products, since the restaurant began
};

}  // namespace ladle::world::inline controllers
