#include "game/data/saves/store_purchases.hpp"

#include <algorithm>

#include "game/data/persistent_universe_state_data.hpp"
#include "services/store/store.hpp"

namespace ladle::inline data {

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
  for (const Purchase& purchase : other.storePurchasesData)
    if (!HasReceived(universe, purchase.lastTransactionID)) missing.push_back(purchase);
  return missing;
}

void FinishReceipts(Store& store, const PersistentUniverseStateData& universe) {
  for (const StoreReceipt& receipt : store.unfinished())
    if (HasReceived(universe, receipt.transactionId)) store.finish(receipt.transactionId);
}

void TakePurchases(PersistentUniverseStateData& universe, const PersistentUniverseStateData& other) {
  for (Purchase& purchase : PurchasesMissingIn(universe, other)) {
    universe.storePurchasesData.Add(purchase);
    purchase.wasClaimed |= !isAmong(other.pendingPurchasedItemsData, purchase.lastTransactionID);
    universe.pendingPurchasedItemsData.Add(std::move(purchase));
    ++universe.progressionCounter;
  }
  // These last, so they are there also where the purchase is from before the list.
  universe.isUserPayer |= other.isUserPayer;
  for (const PersistentEventWorldData& event : other.persistentEventWorldData)
    if (auto same = universe.persistentEventWorldData.Find(event.worldIdentifier))
      same->passIsPurchased |= event.passIsPurchased;
}

}  // namespace ladle::inline data
