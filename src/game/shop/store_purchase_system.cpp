#include "game/shop/store_purchase_system.hpp"

#include <algorithm>
#include <tuple>

#include "engine/device/preferences.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/saves/former_players.hpp"
#include "game/data/saves/store_purchases.hpp"
#include "game/shop/offer_interfaces.hpp"
#include "game/shop/purchase_realizer_system.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/console.hpp"
#include "kernel/json.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "services/online/attribution.hpp"
#include "services/online/authentication.hpp"

namespace ladle::world::inline systems {

using Pending = PersistentPendingPurchaseData;

constexpr const char* toldKey = "ToldOfReceipt";  // the last one that is for another account

StorePurchaseSystem::StorePurchaseSystem(Store& store, HCShopContextAccessor& shop, const ShopMappingAccessor& mapping,
                                         IPurchaseRealizer& realizer, EconomyContextAccessor& economy,
                                         IBoughtOffers* offers, universe::IWorldManager& world,
                                         const zeph::IAuthenticationManager& authentication, Preferences& preferences,
                                         zeph::IAttributionManager& attribution, SignalBus& signals)
    : store_(store),
      shop_(shop),
      mapping_(mapping),
      realizer_(realizer),
      economy_(economy),
      offers_(offers),
      world_(world),
      authentication_(authentication),
      preferences_(preferences),
      attribution_(attribution),
      signals_(signals) {}

// Whose it is

std::string StorePurchaseSystem::NoteOf(const Pending& goods) const {
  const zeph::AuthUserInfo* user = authentication_.GetActiveUser();
  return toJson(StoreOrder{goods, world_.UserIdentifier(), user ? user->userId : ""});
}

/// He may have ordered in a restaurant that he has left for this one, or that he began before the cloud gave him back
/// his own. Or he had no account yet, and has deleted the game since: nobody will ever be that player again.
bool StorePurchaseSystem::IsHis(const std::string& note) const {
  StoreOrder order;
  std::ignore = fromJson(order, note);  // whoever takes it over tells what is wrong
  if (order.player.empty() || order.player == world_.UserIdentifier()) return true;
  if (order.user.empty() && !FormerPlayers::IsKnown(preferences_, order.player)) return true;
  const zeph::AuthUserInfo* user = authentication_.GetActiveUser();
  if (!user) return false;
  if (order.user == user->userId) return true;
  const std::vector<FormerPlayer> before = FormerPlayers::Of(preferences_, user->userId);
  return std::ranges::count(before, order.player, &FormerPlayer::player) > 0;
}

std::string StorePurchaseSystem::NewsForAnother() const {
  std::string newest;
  for (const StoreReceipt& receipt : store_.unfinished())
    if (!IsHis(receipt.note)) newest = receipt.transactionId;
  return newest == preferences_.text(toldKey) ? "" : newest;
}

void StorePurchaseSystem::NoteAsTold(const std::string& transactionId) {
  preferences_.set(toldKey, transactionId);
}

// From the store into the save

Task<StoreAnswer> StorePurchaseSystem::Buy(std::string costProductId, Pending goods) {
  const StorePrice price = store_.priceOf(costProductId).value_or(StorePrice{});
  goods.paidPrice = float(price.amount);
  goods.paidCurrency = price.currencyCode;
  StoreAnswer answer = co_await store_.buy(std::move(costProductId), NoteOf(goods));
  if (answer.verdict == StoreAnswer::Verdict::Approved) TakeOver(answer.receipt);
  answered_(goods, answer);
  co_return answer;
}

bool StorePurchaseSystem::IsBeingPaid(const Pending& goods) const {
  return std::ranges::any_of(store_.unanswered(), [&](const std::string& note) {
    Pending ordered;  // at whatever price
    return fromJson(ordered, note).empty() && ordered.identifier == goods.identifier &&
           ordered.offerID == goods.offerID && IsHis(note);
  });
}

void StorePurchaseSystem::TakeOverReceipts() {
  FinishReceiptsOf(preferences_.text(DeletedUserKey), store_);
  for (const StoreReceipt& receipt : store_.unfinished())
    if (IsHis(receipt.note))
      TakeOver(receipt);
    else
      othersReceipts_.insert(receipt.transactionId);
  for (const Pending& goods : shop_.GetPendingPurchasedItems()) ShowAsPaid(goods);  // some come from another device
}

bool StorePurchaseSystem::HasNewReceipts() const {
  return std::ranges::any_of(store_.unfinished(), [this](const StoreReceipt& receipt) {
    return !takenOver_.contains(receipt.transactionId) && !othersReceipts_.contains(receipt.transactionId);
  });
}

void StorePurchaseSystem::TakeOver(const StoreReceipt& receipt) {
  if (!takenOver_.insert(receipt.transactionId).second) return;
  if (!shop_.HasReceived(receipt.transactionId)) {
    Pending goods;
    if (JsonProblems problems = fromJson(goods, receipt.note, receipt.transactionId); !problems.empty())
      return console::warn(problems.front());  // the store keeps it, for a version that can read it
    goods.lastTransactionID = receipt.transactionId;
    shop_.AddPendingPurchasedItem(goods);
    economy_.SetUserIsAPayer();
    ShowAsPaid(goods);
    becamePending_();
  }
  FinishWhenSafe(receipt.transactionId).forget();
}

void StorePurchaseSystem::ShowAsPaid(const Pending& goods) {
  if (goods.isOffer && offers_) offers_->OfferPurchased(goods.offerID);
}

/// The device alone may be lost, or its save may yet yield to another. The cloud only gets what the device has.
Task<> StorePurchaseSystem::FinishWhenSafe(std::string transactionId) {
  co_await world_.DataSaver().SaveDataToLocal();
  for (double pause = 5; !co_await world_.DataSaver().QueueSaveDataToServer(); pause = std::min(2 * pause, 60.0))
    co_await seconds(pause, TimeKind::Real);
  store_.finish(transactionId);
}

// From the save to the player

static std::optional<Pending> LastOf(const std::vector<Pending>& pending, const std::string& productId) {
  auto last = std::ranges::find(pending.rbegin(), pending.rend(), productId, &Pending::identifier);
  return last == pending.rend() ? std::nullopt : std::optional(*last);
}

bool StorePurchaseSystem::IsPending(const std::string& productId) const {
  return LastOf(shop_.GetPendingPurchasedItems(), productId).has_value();
}

bool StorePurchaseSystem::Claim(const std::string& productId) {
  const auto last = LastOf(shop_.GetPendingPurchasedItems(), productId);
  if (!last) return false;

  bool isGranted = false;  // becomes true inside the call below, or never
  auto settle = [this, &isGranted, purchase = *last] {
    isGranted = true;
    Pending rest = purchase;
    std::erase_if(rest.contents, [&](auto& content) { return mapping_.IsGivenHere(purchase, content); });
    shop_.RemovePendingPurchasedItems(purchase.identifier);
    Report(purchase);
    rest.wasClaimed = true;
    if (!rest.contents.empty()) shop_.AddPendingPurchasedItem(std::move(rest));
    if (purchase.isOffer && offers_) offers_->ActivateOffer(purchase.offerID);
  };
  const ProductKind kind = last->isOffer ? ProductKind::MultiContent : ProductKind::SingleCurrency;
  realizer_.RealizePurchase(productId, kind, settle).forget();
  return isGranted;
}

bool StorePurchaseSystem::Claim(const std::string& productId, const std::function<void()>& grant) {
  const auto last = LastOf(shop_.GetPendingPurchasedItems(), productId);
  if (!last) return false;
  grant();
  if (!last->wasClaimed) ReportRevenue(*last, productId);
  shop_.RemovePendingPurchasedItems(productId);
  world_.DataSaver().SaveDataToLocal().forget();
  return true;
}

// What it has brought. Wherever and whenever he has ordered, all that he pays for comes through here.

/// The price that he has paid, or would pay now if he has ordered in an older version.
StorePrice StorePurchaseSystem::ReportRevenue(const Pending& purchase, const std::string& costProductId) {
  StorePrice price{purchase.paidPrice, purchase.paidCurrency};
  if (price.currencyCode.empty()) price = store_.priceOf(costProductId).value_or(StorePrice{});
  attribution_.SendAttributionRevenueEvent(float(price.amount), price.currencyCode, purchase.lastTransactionID);
  return price;
}

void StorePurchaseSystem::Report(const Pending& purchase) {
  if (purchase.wasClaimed) return;
  if (purchase.isOffer) return ReportOffer(purchase);
  const HCShopItemAccessor* pack = shop_.GetShopItemAccessor(purchase.identifier);
  if (!pack) return;
  const StorePrice price = ReportRevenue(purchase, pack->CostProductIdentifier());
  signals_.fire(ShopPurchaseHappenedEvent{AnalyticsContentOf(*pack),
                                          toText(float(price.amount)) + "-" + price.currencyCode,
                                          fromText<int>(purchase.purchaseType).value_or(-1)});
  signals_.fire(ShopPurchaseEvent{pack->UnDiscountedCostProductIdentifier(), pack->IsDiscounted(), float(price.amount),
                                  price.currencyCode, ShopItemType::Single});
}

void StorePurchaseSystem::ReportOffer(const Pending& purchase) {
  const StorePrice price = ReportRevenue(purchase, purchase.identifier);
  signals_.fire(ShopOfferProgressionEvent(purchase.offerID, ShopOfferAnalyticsProgressionState::Purchase,
                                          purchase.isFromPopup ? 0 : 1, purchase.isDiscounted,
                                          toText(float(price.amount)) + "-" + price.currencyCode, -1));
  signals_.fire(ShopPurchaseEvent{purchase.offerID, purchase.isDiscounted, float(price.amount), price.currencyCode,
                                  purchase.isFromPopup ? ShopItemType::Offer : ShopItemType::Bundle});
}

std::string AnalyticsContentOf(const HCShopItemAccessor& item) {
  return "ProductID: " + item.UnDiscountedCostProductIdentifier() +
         ". IsDiscounted: " + (item.IsDiscounted() ? "True" : "False");
}

}  // namespace ladle::world::inline systems
