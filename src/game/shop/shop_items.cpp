/*
 * Offers the shop's packs in two kinds, those bought for money and those bought for a currency.
 * Each context makes its items in its constructor, one for each entry of the universe data and in
 * that order, so an index is a position in the data. Items keep product identifiers and ask the
 * mapping for the amounts on every call. A currency pack is bought right here through the currency
 * controller, while a money pack only supplies identifiers, and its purchases pass through the
 * context to the pending list.
 */
#include "game/shop/shop_items.hpp"

#include <stdexcept>

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"

namespace ladle::world::inline accessors {
namespace {

// A wrong index is answered with the first item and a warning: with four items, both -1 and 4 give
// item 0. Null comes back only if there are no items at all, so callers must be ready for it. The
// vector keeps ownership, and the pointer lasts no longer than the item in it.
template <class Item>
Item* ItemAt(const std::vector<Owned<Item>>& items, int index, const std::string& owner, zeph::IZephLogger& logger) {
  if (index >= 0 && index < int(items.size())) return items[index].get();
  logger.W(owner + ": Requested shop item accessor with invalid index {0}. Returning the first one.", {index});
  if (!items.empty()) return items.front().get();
  logger.E(owner + ": No shop item accessors exists.");
  return nullptr;
}

}  // namespace

// A pack for money

const std::string& HCShopItemAccessor::PurchaseIdentifier() const {
  return data_.costProductId;
}
const std::string& HCShopItemAccessor::UnDiscountedCostProductIdentifier() const {
  return data_.unDiscountedCostProductId;
}
// The product whose price applies now: costProductId while the discount is on, otherwise the
// undiscounted one.
const std::string& HCShopItemAccessor::CostProductIdentifier() const {
  return IsDiscounted() ? PurchaseIdentifier() : UnDiscountedCostProductIdentifier();
}
bool HCShopItemAccessor::IsDiscounted() const {
  return data_.discounted;
}
const std::string& HCShopItemAccessor::RewardProductId() const {
  return data_.rewardProductId;
}
// Keeps the sign that the mapping gives, unlike the currency pack's RewardValue, which takes the
// absolute value.
CurrencyValue HCShopItemAccessor::RewardValue() const {
  return mapping_.GetSingleCurrencyValue(data_.rewardProductId);
}
const std::string& HCShopItemAccessor::PrefabAddress() const {
  return data_.prefabAddress;
}

// All of them

HCShopContextAccessor::HCShopContextAccessor(const UniverseData& universeData,
                                             Factory<HCShopItemAccessor, ShopItemData> make,
                                             IPendingPurchaseController& pending, zeph::IZephLogger& logger)
    : universeData_(universeData), pending_(pending), logger_(logger) {
  for (const ShopItemData& data : universeData.hcShopData) items_.push_back(make(data));
}

const HCShopItemAccessor* HCShopContextAccessor::GetShopItemAccessor(int index) const {
  return ItemAt(items_, index, "HCShopContextAccessor", logger_);
}

// Finds the first pack with this reward. Unlike the lookup by index it does not fall back to
// another pack: no match gives null, and nothing is logged.
const HCShopItemAccessor* HCShopContextAccessor::GetShopItemAccessor(const std::string& rewardProductId) const {
  for (auto& item : items_)
    if (item->RewardProductId() == rewardProductId) return item.get();
  return nullptr;
}

// Takes the first layout with enough room, not the tightest, so the data should list them from
// small to large. With room for 3, 6 and 9, four packs get the layout for 6, and ten get an empty
// string. For "DT" the address gains an ending, so a prefab is needed under that longer address
// too.
std::string ItemHolderAddress(const ShopVisualData& looks, int itemCount, const std::string& currencyId) {
  for (auto& holder : looks.shopItemsHolders)
    if (holder.itemCount >= itemCount) return holder.prefabAddress + (currencyId == "DT" ? "WithFreeItems" : "");
  return "";
}

std::string HCShopContextAccessor::GetItemHolderAddress(int itemCount, const std::string& currencyId) const {
  std::string address = ItemHolderAddress(universeData_.shopVisualData, itemCount, currencyId);
  // Here a missing layout is an error, whereas the free function above leaves that decision to its
  // caller.
  if (address.empty()) throw std::out_of_range("No layout of the shop has room for all packs of " + currencyId);
  return address;
}

const std::string& HCShopContextAccessor::GetFreeSCItemHolderAddress() const {
  return universeData_.shopVisualData.shopFreeSCItemHolderPrefabAddress;
}

const std::string& HCShopContextAccessor::GetDoubleRevenueIconAddress() const {
  return universeData_.shopVisualData.doubleRevenueIconAddress;
}

std::vector<PersistentPendingPurchaseData> HCShopContextAccessor::GetPendingPurchasedItems() const {
  return pending_.GetPendingPurchasedItems();
}

void HCShopContextAccessor::AddPendingPurchasedItem(PersistentPendingPurchaseData purchase) {
  // Logged first, because the next line moves the purchase away together with its identifier.
  logger_.I("HC SHOP CONTEXT ACCESSOR: Adding product to pending purchases " + purchase.identifier);
  pending_.AddPendingPurchase(std::move(purchase));
}

// A pack for a currency

SCShopItemAccessor::SCShopItemAccessor(ShopItemData data, const ShopMappingAccessor& mapping,
                                       ICurrencyController& currencies, EconomyContextAccessor& economy,
                                       const CurrencyDefinitionAccessor& definitions)
    : data_(std::move(data)), mapping_(mapping), currencies_(currencies) {
  // PurchaseCost below reads data_ and mapping_, which the initialiser list has already set.
  EconomyAccessor& coins = economy.Get(definitions.GetDefinedCurrency(DefinedCurrency::SoftCurrency));
  // Only a pack that costs the soft currency follows its changes. For a pack with any other cost
  // canAfford_ is not updated from here, and CanAffordPurchase has to be asked instead.
  if (coins.Identifier() == PurchaseCost().Identifier())
    listening_ = coins.RegisterToDataChange([this](auto&) { canAfford_(CanAffordPurchase()); });
}

// The data may hold a cost with either sign: -200 and 200 both mean 200. AttemptPurchase relies on
// this, since it negates the cost to take it away.
CurrencyValue SCShopItemAccessor::PurchaseCost() const {
  return mapping_.GetSingleCurrencyValue(data_.costProductId).Abs();
}
CurrencyValue SCShopItemAccessor::UnDiscountedPurchaseValue() const {
  return mapping_.GetSingleCurrencyValue(data_.unDiscountedCostProductId).Abs();
}
CurrencyValue SCShopItemAccessor::RewardValue() const {
  return mapping_.GetSingleCurrencyValue(data_.rewardProductId).Abs();
}
const std::string& SCShopItemAccessor::PrefabAddress() const {
  return data_.prefabAddress;
}
bool SCShopItemAccessor::CanAffordPurchase() const {
  return currencies_.CanAffordPurchase(PurchaseCost());
}

// Does nothing, and tells the caller nothing, if the player has too little. Otherwise the cost is
// taken first and the reward added after it: with 500 coins, a cost of 200 leaves 300 before the
// reward comes in.
void SCShopItemAccessor::AttemptPurchase() {
  if (!CanAffordPurchase()) return;
  currencies_.ChangeCurrency(-PurchaseCost());
  currencies_.ChangeCurrency(RewardValue());
}

SCShopContextAccessor::SCShopContextAccessor(const UniverseData& universeData,
                                             Factory<SCShopItemAccessor, ShopItemData> make, zeph::IZephLogger& logger)
    : logger_(logger) {
  for (const ShopItemData& data : universeData.scShopData) items_.push_back(make(data));
}

// Not const, unlike the lookup for money packs, because AttemptPurchase is called on the item
// itself. It can be null when the data holds no packs.
SCShopItemAccessor* SCShopContextAccessor::GetShopItemAccessor(int index) const {
  return ItemAt(items_, index, "SCShopContextAccessor", logger_);
}

}  // namespace ladle::world::inline accessors
