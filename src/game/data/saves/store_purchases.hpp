#pragma once
#include <string>
#include <vector>

#include "game/data/persistent_universe_state_data.hpp"

namespace ladle {
class Store;
}

/// A universe's save knows what the store has given it. So whichever copy of it is kept, on this device or another,
/// what the player has paid for is there, and there once.
namespace ladle::inline data {

/// The store keeps this with the receipt: a purchase belongs to whoever has ordered it, whoever plays on this device
/// when it is approved.
struct StoreOrder : PersistentPendingPurchaseData {
  std::string player{}, user{};  // his id, and the cloud's; empty in receipts of before, which go to whoever is there
  DESCRIBED(StoreOrder);
};

bool HasReceived(const PersistentUniverseStateData& universe, const std::string& transactionId);
/// For a save of before, which only knew what still waited.
void NoteOldPurchases(PersistentUniverseStateData& universe);

/// What only the other copy was given.
std::vector<PersistentPendingPurchaseData> PurchasesMissingIn(const PersistentUniverseStateData& universe,
                                                              const PersistentUniverseStateData& other);

/// A preference: the last account of this device that its owner has deleted, here or on another one. What he bought in
/// it goes to nobody, also if the store approves it later.
constexpr const char* DeletedUserKey = "DeletedUser";
void FinishReceiptsOf(const std::string& deletedUser, Store& store);

/// What was bought elsewhere, and is not known here yet, waits here for its claim.
void AddPurchases(PersistentUniverseStateData& universe, const std::vector<PersistentPendingPurchaseData>& purchases);
/// For the copy that takes the other's place.
void TakePurchases(PersistentUniverseStateData& universe, const PersistentUniverseStateData& other);

}  // namespace ladle::inline data
