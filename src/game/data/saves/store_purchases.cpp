#include "game/data/saves/store_purchases.hpp"

#include <algorithm>

#include "kernel/json.hpp"
#include "services/store/store.hpp"

namespace ladle::inline data {

FIELDS_OF(StoreOrder, PersistentPendingPurchaseData, player, user)

using Purchase = PersistentPendingPurchaseData;

static bool isAmong(const Records<Purchase>& purchases, const std::string& transactionId) {
  return std::ranges::count(purchases, transactionId, &Purchase::lastTransactionID) > 0;
}

bool HasReceived(const PersistentUniverseStateData& universe, const std::string& transactionId) {
  return isAmong(universe.storePurchasesData, transactionId) ||
         isAmong(universe.pendingPurchasedItemsData, transactionId);  // of before, see below
}

void NoteOldPurchases(PersistentUniverseStateData& universe) {
  Records<Purchase>& pending = universe.pendingPurchasedItemsData;
  for (const Purchase& purchase : Records(pending)) {
    const std::string& transaction = purchase.lastTransactionID;
    if (!transaction.empty() && !isAmong(universe.storePurchasesData, transaction))
      universe.storePurchasesData.Add(purchase);
  }
  Records<Purchase> waiting;
  for (std::size_t i = 0; i < pending.size(); ++i)  // such a record kept an open receipt from bringing its goods again
    if (!pending[i].identifier.starts_with("claimed ")) waiting.Add(pending.Share(i));
  pending = std::move(waiting);
}

std::vector<Purchase> PurchasesMissingIn(const PersistentUniverseStateData& universe,
                                         const PersistentUniverseStateData& other) {
  std::vector<Purchase> missing;
  for (const Purchase& purchase : other.storePurchasesData) {
    if (HasReceived(universe, purchase.lastTransactionID)) continue;
    missing.push_back(purchase);
    missing.back().wasClaimed |= !isAmong(other.pendingPurchasedItemsData, purchase.lastTransactionID);
  }
  return missing;
}

void FinishReceiptsOf(const std::string& deletedUser, Store& store) {
  if (deletedUser.empty()) return;
  for (const StoreReceipt& receipt : store.unfinished()) {
    StoreOrder order;
    if (fromJson(order, receipt.note).empty() && order.user == deletedUser) store.finish(receipt.transactionId);
  }
}

void AddPurchases(PersistentUniverseStateData& universe, const std::vector<Purchase>& purchases) {
  for (const Purchase& purchase : purchases) {
    if (HasReceived(universe, purchase.lastTransactionID)) continue;
    universe.storePurchasesData.Add(purchase);
    universe.pendingPurchasedItemsData.Add(purchase);
    universe.isUserPayer = true;
    ++universe.progressionCounter;
  }
}

void TakePurchases(PersistentUniverseStateData& universe, const PersistentUniverseStateData& other) {
  AddPurchases(universe, PurchasesMissingIn(universe, other));
  // These last, so they are there also where the purchase is from before the list.
  universe.isUserPayer |= other.isUserPayer;
  for (const PersistentEventWorldData& event : other.persistentEventWorldData)
    if (auto same = universe.persistentEventWorldData.Find(event.worldIdentifier))
      same->passIsPurchased |= event.passIsPurchased;
}

}  // namespace ladle::inline data
