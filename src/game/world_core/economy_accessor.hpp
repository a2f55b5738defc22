#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "foundation/numbers/big_num.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// One currency: what the player has of it, and what it looks like. Signs of amounts don't count.
class EconomyAccessor final {
 public:
  INJECTED(EconomyAccessor,
           (std::string identifier, const PersistentStateData& state, const PersistentUniverseStateData& universeState,
            ICurrencyController& controller, IVisualAccessor& visuals, SignalBus& signals));

  const std::string& Identifier() const { return identifier_; }
  /// Also right when it was spent in another world.
  zeph::BigNum CurrentAmount() const;
  const std::string& Name() const;
  const std::string& IconAddress() const;
  /// Little and much look the same.
  const std::string& GetIconForAmountThreshold(zeph::BigNum) const { return IconAddress(); }

  bool CanAffordPurchase(zeph::BigNum amount) const;
  /// These change what the player has.
  void AddCurrency(zeph::BigNum amount);
  void RemoveCurrency(zeph::BigNum amount);

  /// So much of the balance is not shown yet, since it will fly to the counters when the player takes it.
  void HoldBack(zeph::BigNum amount);
  zeph::BigNum HeldBack() const { return heldBack_; }

  /// Calls back at once with the balance, and whenever the balance changes, or the part of it that is held back.
  Subscription RegisterToDataChange(std::function<void(const CurrencyChangedEvent&)> callback);

 private:
  std::string identifier_;
  std::shared_ptr<const PersistentCurrencyData> balance_;  // none when no save holds the currency
  ICurrencyController& controller_;
  IVisualAccessor& visuals_;
  zeph::BigNum heldBack_;
  Event<const CurrencyChangedEvent&> dataChanged_;
  Subscription listening_;
};

/// All currencies that count in this world: those that the content names and a save holds.
class EconomyContextAccessor final {
 public:
  INJECTED(EconomyContextAccessor,
           (const EconomicData& economicData, const UniverseData& universeData, const PersistentStateData& state,
            const PersistentUniverseStateData& universeState, Factory<EconomyAccessor, std::string> make,
            Lazy<IPurchaseController> purchases, zeph::IZephLogger& logger));

  const std::vector<std::string>& GetAllCurrencyIds() const { return identifiers_; }
  bool IsCurrencyIdentifierValid(const std::string& identifier) const;
  /// Any other one is an error in the log, and empty if no save holds it.
  EconomyAccessor& Get(const std::string& identifier);
  bool CanAfford(const CurrencyValue& value);

  /// Spends what boosts and the like cost.
  void ReduceToken(const CurrencyValue& value) { purchases_->PurchaseBoost(value); }
  void SetUserIsAPayer() { purchases_->SetUserIsAPayer(); }

 private:
  std::vector<std::string> identifiers_;
  std::map<std::string, Owned<EconomyAccessor>> generated_;
  Factory<EconomyAccessor, std::string> make_;
  Lazy<IPurchaseController> purchases_;
  zeph::IZephLogger& logger_;
};

enum class DefinedCurrency {
  SoftCurrency,
  HardCurrency,
  LevelSystemCurrency,
  StarSystemCurrency,
  GeneralBoostCurrency,
  DecorationCurrency
};
ENUM(DefinedCurrency, SoftCurrency, HardCurrency, LevelSystemCurrency, StarSystemCurrency, GeneralBoostCurrency,
     DecorationCurrency)

/// Which currency plays which part.
class CurrencyDefinitionAccessor final : public IInitializable {
 public:
  INJECTED(CurrencyDefinitionAccessor, (const EconomicData& economicData, EconomyContextAccessor& economy));

  const std::string& GetDefinedCurrency(DefinedCurrency definedCurrency) const;
  /// All but that of decorations.
  std::vector<std::string> GetDefinedCurrencies() const;
  /// Throws when one of them is not valid.
  void Initialize() override;

 private:
  const CurrencyDefinitionData& definitions_;
  EconomyContextAccessor& economy_;
};

}  // namespace ladle::world::inline accessors
