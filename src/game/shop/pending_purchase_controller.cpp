/*
 * Works on two records in the persistent state: the purchases that wait to be claimed, which come
 * and go, and the store's purchases, to which this code only adds. Removing a pending purchase
 * leaves the second record as it is.
 */
#include "game/shop/pending_purchase_controller.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/store_purchases.hpp"

namespace ladle::world {

// Each change counts as progress, so that a copy in the cloud that has not heard of it does not win.

void PendingPurchaseController::AddPendingPurchase(PersistentPendingPurchaseData purchase) {
  // A purchase without a transaction gets no such record, and a known transaction is not noted
  // twice, though the purchase still becomes pending. This copy must be made before the move
  // below.
  if (!purchase.lastTransactionID.empty() && !HasReceived(purchase.lastTransactionID))
    state_.storePurchasesData.Add(purchase);
  state_.pendingPurchasedItemsData.Add(std::move(purchase));
  ++state_.progressionCounter;
}

void PendingPurchaseController::RemovePendingPurchase(const std::string& productId) {
  const PersistentPendingPurchaseData* last = nullptr;
  // Runs to the end on purpose: of the products A, B, A it removes the third entry when asked for
  // A.
  for (auto& purchase : state_.pendingPurchasedItemsData)
    if (purchase.identifier == productId) last = &purchase;
  if (!last) return;
  state_.pendingPurchasedItemsData.Remove(*last);
  ++state_.progressionCounter;
}

std::vector<PersistentPendingPurchaseData> PendingPurchaseController::GetPendingPurchasedItems() const {
  return {state_.pendingPurchasedItemsData.begin(), state_.pendingPurchasedItemsData.end()};
}

bool PendingPurchaseController::HasReceived(const std::string& transactionId) const {
  return ladle::HasReceived(state_, transactionId);
}

}  // namespace ladle::world
