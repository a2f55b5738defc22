#pragma once
#include <string>
#include <vector>

#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/data/universe_data.hpp"
#include "game/shop/forward.hpp"
#include "game/shop/pending_purchase_controller.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

/// The packs that the universe's data lists: those for money, and those for a currency of the game.
namespace ladle::world::inline accessors {

/// A pack for money.
class HCShopItemAccessor final {
 public:
  INJECTED(HCShopItemAccessor, (ShopItemData data, const ShopMappingAccessor& mapping))
      : data_(std::move(data)), mapping_(mapping) {}

  // The store's names for it: at the lower price, at the full one, and at that which holds now
  const std::string& PurchaseIdentifier() const;
  const std::string& UnDiscountedCostProductIdentifier() const;
  const std::string& CostProductIdentifier() const;
  bool IsDiscounted() const;

  const std::string& RewardProductId() const;
  CurrencyValue RewardValue() const;
  /// Of its picture.
  const std::string& PrefabAddress() const;

 private:
  ShopItemData data_;
  const ShopMappingAccessor& mapping_;
};

/// All packs for money, the layouts that show them, and those purchases that wait for their claim.
class HCShopContextAccessor final {
 public:
  INJECTED(HCShopContextAccessor, (const UniverseData& universeData, Factory<HCShopItemAccessor, ShopItemData> make,
                                   IPendingPurchaseController& pending, zeph::IZephLogger& logger));

  const std::vector<Owned<HCShopItemAccessor>>& GetAllShopItemAccessors() const { return items_; }
  /// The first one stands in for an index that is not valid.
  const HCShopItemAccessor* GetShopItemAccessor(int index) const;
  const HCShopItemAccessor* GetShopItemAccessor(const std::string& rewardProductId) const;

  /// The first layout with room for so many. Throws when there is none.
  std::string GetItemHolderAddress(int itemCount, const std::string& currencyId) const;
  const std::string& GetFreeSCItemHolderAddress() const;
  const std::string& GetDoubleRevenueIconAddress() const;

  std::vector<PersistentPendingPurchaseData> GetPendingPurchasedItems() const;
  void AddPendingPurchasedItem(PersistentPendingPurchaseData purchase);
  void RemovePendingPurchasedItems(const std::string& identifier) { pending_.RemovePendingPurchase(identifier); }
  /// Whether the save has been given this purchase, claimed or not.
  bool HasReceived(const std::string& transactionId) const { return pending_.HasReceived(transactionId); }

 private:
  const UniverseData& universeData_;
  IPendingPurchaseController& pending_;
  zeph::IZephLogger& logger_;
  std::vector<Owned<HCShopItemAccessor>> items_;
};

/// The layout for so many packs of a currency; empty when there is none.
std::string ItemHolderAddress(const ShopVisualData& looks, int itemCount, const std::string& currencyId);

/// A pack that is paid with one currency and gives another. Signs in the data do not count.
class SCShopItemAccessor final {
 public:
  INJECTED(SCShopItemAccessor, (ShopItemData data, const ShopMappingAccessor& mapping, ICurrencyController& currencies,
                                EconomyContextAccessor& economy, const CurrencyDefinitionAccessor& definitions));

  CurrencyValue PurchaseCost() const;
  CurrencyValue UnDiscountedPurchaseValue() const;
  CurrencyValue RewardValue() const;
  const std::string& PrefabAddress() const;

  bool CanAffordPurchase() const;
  /// For a pack that costs coins, whenever those change.
  Event<bool>& CanAffordEventHandle() { return canAfford_; }
  /// Nothing when it is too dear.
  void AttemptPurchase();

 private:
  ShopItemData data_;
  const ShopMappingAccessor& mapping_;
  ICurrencyController& currencies_;
  Event<bool> canAfford_;
  Subscription listening_;
};

class SCShopContextAccessor final {
 public:
  INJECTED(SCShopContextAccessor, (const UniverseData& universeData, Factory<SCShopItemAccessor, ShopItemData> make,
                                   zeph::IZephLogger& logger));

  const std::vector<Owned<SCShopItemAccessor>>& GetAllShopItemAccessors() const { return items_; }
  /// The first one stands in for an index that is not valid.
  SCShopItemAccessor* GetShopItemAccessor(int index) const;

 private:
  zeph::IZephLogger& logger_;
  std::vector<Owned<SCShopItemAccessor>> items_;
};

}  // namespace ladle::world::inline accessors
