#pragma once
#include <optional>
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "foundation/numbers/time_span.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/exceptions.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/controllers/purchase_controller.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"

namespace ladle::world::inline controllers {

class PurchaseController final : public IPurchaseController, public IInitializable {
 public:
  using Price = const CurrencyValue&;
  INJECTED(PurchaseController,
           (const EconomicData& economicData, PersistentStateData& state, PersistentUniverseStateData& universeState,
            ICurrencyController& currencies, IUnlockController& unlocks, const IUnlockReadyController& ready,
            const IUnlockTimerController& timers, const IPriceOverrideManager& overrides,
            IPersistentTimelineEventManager& timeline, zeph::IAdMediationAdapter& advertisements, SignalBus& signals,
            zeph::IZephLogger& logger));

  void Initialize() override;

  void PurchaseProductLine(const std::string& id, int screen) override { Purchase(ProductLine(id), screen); }
  void PurchaseProductLineWithHC(const std::string& id, int screen, Price soft, Price hard) override {
    PurchaseWithHC(ProductLine(id), screen, soft, hard);
  }

  bool CanProductBePurchased(const std::string& id) const override { return CanBePurchased(Product(id)); }
  void PurchaseProduct(const std::string& id) override { Purchase(Product(id), 0); }
  void PurchaseProductWithHC(const std::string& id, Price soft, Price hard) override {
    PurchaseWithHC(Product(id), 0, soft, hard);
  }

  bool CanRecipeBePurchased(const std::string& id) const override { return CanBePurchased(Recipe(id)); }
  void PurchaseRecipe(const std::string& id) override { Purchase(Recipe(id), 0); }
  void PurchaseRecipeWithHC(const std::string& id, Price soft, Price hard) override {
    PurchaseWithHC(Recipe(id), 0, soft, hard);
  }

  bool CanTableBePurchased(int id) const override { return CanBePurchased(Table(id)); }
  void PurchaseTable(int id, int screen) override { Purchase(Table(id), screen); }
  void PurchaseTableWithHC(int id, int screen, Price soft, Price hard) override {
    PurchaseWithHC(Table(id), screen, soft, hard);
  }

  void PurchaseVIPTable(int screen) override { Purchase(VIPTable(), screen); }
  void PurchaseVIPTableWithHC(int screen, Price soft, Price hard) override {
    PurchaseWithHC(VIPTable(), screen, soft, hard);
  }
  bool VIPTableUnlockCanBeAfforded() const override;
  bool VIPTableIsInTimeline() const override { return VIPTable().obstacle == Refusal::Reason::OnItsWay; }

  bool CanCookBePurchased() const override { return CanBePurchased(Cook()); }
  void PurchaseCook(int screen) override { Purchase(Cook(), screen); }
  void PurchaseCookWithHC(int screen, Price soft, Price hard) override { PurchaseWithHC(Cook(), screen, soft, hard); }

  bool CanWaiterBePurchased() const override { return CanBePurchased(Waiter()); }
  void PurchaseWaiter(int screen) override { Purchase(Waiter(), screen); }
  void PurchaseWaiterWithHC(int screen, Price soft, Price hard) override {
    PurchaseWithHC(Waiter(), screen, soft, hard);
  }

  bool CanBoostBePurchased(const CurrencyValue& value) const override;
  void PurchaseBoost(const CurrencyValue& value) override;
  void SetUserIsAPayer() override;

 private:
  /// One thing that can be bought, as it stands now.
  struct Item {
    UnlockType type;
    std::string identifier;  // or its number
    CurrencyValue price;
    zeph::SerializableTimespan unlockTime;
    std::optional<Refusal::Reason> obstacle{};  // besides the price
    std::string key{};                          // of its timer
  };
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
  void PurchaseWithHC(const Item& item, int screenID, Price softCurrency, Price hardCurrency);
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
