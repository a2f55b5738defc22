#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"

namespace ladle {
class Store;
}

/// A universe's save knows what the store has given it. So whichever copy of it is kept, on this device or another,
/// what the player has paid for is there, and there once.
namespace ladle::inline data {

bool HasReceived(const PersistentUniverseStateData& universe, const std::string& transactionId);
/// For a save of before, which only knew what still waited.
void NoteOldPurchases(PersistentUniverseStateData& universe);

/// What only the other copy was given.
std::vector<PersistentPendingPurchaseData> PurchasesMissingIn(const PersistentUniverseStateData& universe,
                                                              const PersistentUniverseStateData& other);

/// For an account that is being left, or deleted, with what was bought in it: an open receipt would bring that to the
/// next one too.
void FinishReceipts(Store& store, const PersistentUniverseStateData& universe);

/// For the copy that takes the other's place: what was bought there alone waits here for its claim.
void TakePurchases(PersistentUniverseStateData& universe, const PersistentUniverseStateData& other);

}  // namespace ladle::inline data
