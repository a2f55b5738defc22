#pragma once
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline controllers {

class PurchaseController final : public IPurchaseController, public IInitializable {
 public:
  INJECTED(PurchaseController,
           (const EconomicData& economicData, PersistentStateData& state, PersistentUniverseStateData& universeState,
            ICurrencyController& currencies, IUnlockController& unlocks, const IUnlockReadyController& ready,
            const IUnlockTimerController& timers, const IPriceOverrideManager& overrides,
            IPersistentTimelineEventManager& timeline, zeph::IAdMediationAdapter& advertisements, SignalBus& signals,
            zeph::IZephLogger& logger));

  void Initialize() override;

  void PurchaseProductLine(const std::string& identifier, int screenID) override;
  void PurchaseProductLineWithHC(const std::string& identifier, int screenID, const CurrencyValue& softCurrency,
                                 const CurrencyValue& hardCurrency) override;

  bool CanProductBePurchased(const std::string& identifier) const override;
  void PurchaseProduct(const std::string& identifier) override;
  void PurchaseProductWithHC(const std::string& identifier, const CurrencyValue& softCurrency,
                             const CurrencyValue& hardCurrency) override;

  bool CanRecipeBePurchased(const std::string& identifier) const override;
  void PurchaseRecipe(const std::string& identifier) override;
  void PurchaseRecipeWithHC(const std::string& identifier, const CurrencyValue& softCurrency,
                            const CurrencyValue& hardCurrency) override;

  bool CanTableBePurchased(int tableId) const override;
  void PurchaseTable(int tableId, int screenID) override;
  void PurchaseTableWithHC(int tableId, int screenID, const CurrencyValue& softCurrency,
                           const CurrencyValue& hardCurrency) override;

  void PurchaseVIPTable(int screenID) override;
  void PurchaseVIPTableWithHC(int screenID, const CurrencyValue& softCurrency,
                              const CurrencyValue& hardCurrency) override;
  bool VIPTableUnlockCanBeAfforded() const override;
  bool VIPTableIsInTimeline() const override;

  bool CanCookBePurchased() const override;
  void PurchaseCook(int screenID) override;
  void PurchaseCookWithHC(int screenID, const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency) override;
  bool CanWaiterBePurchased() const override;
  void PurchaseWaiter(int screenID) override;
  void PurchaseWaiterWithHC(int screenID, const CurrencyValue& softCurrency,
                            const CurrencyValue& hardCurrency) override;

  bool CanBoostBePurchased(const CurrencyValue& value) const override;
  void PurchaseBoost(const CurrencyValue& value) override;
  void SetUserIsAPayer() override;

 private:
  /// One thing that can be bought, as it stands now.
  struct Item;
  Item ProductLine(const std::string& identifier) const;
  Item Product(const std::string& identifier) const;
  Item Recipe(const std::string& identifier) const;
  Item Table(int tableId) const;
  Item VIPTable() const;
  Item Cook() const;
  Item Waiter() const;
  Item Staff(UnlockType type, int owned, int most, const std::vector<CurrencyValue>& prices,
             const std::vector<zeph::SerializableTimespan>& unlockTimes) const;
  Item Known(Item item) const;
  /// What a tutorial says, or else the usual price.
  CurrencyValue PriceOf(SpendableType type, const std::string& identifier, const CurrencyValue& price) const;

  bool CanBePurchased(const Item& item) const;
  void Purchase(const Item& item, int screenID);
  void PurchaseWithHC(const Item& item, int screenID, const CurrencyValue& softCurrency,
                      const CurrencyValue& hardCurrency);
  void Refuse(const Item& item, const char* message) const;
  void Deliver(const Item& item, int screenID, const CurrencyValue& cost);
  void Unlock(const Item& item);

  const EconomicData& economicData_;
  PersistentStateData& state_;
  PersistentUniverseStateData& universeState_;
  ICurrencyController& currencies_;
  IUnlockController& unlocks_;
  const IUnlockReadyController& ready_;
  const IUnlockTimerController& timers_;
  const IPriceOverrideManager& overrides_;
  IPersistentTimelineEventManager& timeline_;
  zeph::IAdMediationAdapter& advertisements_;
  SignalBus& signals_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
