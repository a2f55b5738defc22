#pragma once
#include <functional>
#include <set>
#include <string>

#include "engine/forward.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "services/forward.hpp"
#include "services/store/store.hpp"

namespace ladle::world::inline systems {

/// Takes what costs money from the press to the goods. From the store's approval on it is always written down
/// somewhere: in the store's receipt until the save is in the cloud too, and in a pending record until it has the
/// goods. Saves know which receipts they have had, and receipts who has ordered. So wherever the game is killed, and
/// whoever plays by then, the next start of the buyer gives the goods once.
class StorePurchaseSystem final : public Lifetime {
 public:
  INJECTED(StorePurchaseSystem, (Store & store, HCShopContextAccessor& shop, const ShopMappingAccessor& mapping,
                                 IPurchaseRealizer& realizer, EconomyContextAccessor& economy, IBoughtOffers* offers,
                                 universe::IWorldManager& world, const zeph::IAuthenticationManager& authentication,
                                 Preferences& preferences, zeph::IAttributionManager& attribution, SignalBus& signals));

  /// Has the player pay the price of `costProductId`. When that is approved the goods are pending, under the receipt's
  /// transaction; otherwise nothing has changed.
  Task<StoreAnswer> Buy(std::string costProductId, PersistentPendingPurchaseData goods);
  /// Tells of each Buy(), also when the screen that asked is gone.
  Event<const PersistentPendingPurchaseData&, const StoreAnswer&>& Answered() { return answered_; }
  /// The store has not answered yet, whichever world asked it.
  bool IsBeingPaid(const PersistentPendingPurchaseData& goods) const;
  /// Makes pending what the store has approved while no world was there to hear it. What somebody else has ordered on
  /// this device waits until he is back.
  void TakeOverReceipts();
  /// The store has approved something of which this world has not heard, since the one that ordered it is gone.
  bool HasNewReceipts() const;
  /// Whether this player has ordered it: the note of an order, or of a receipt.
  bool IsHis(const std::string& note) const;
  /// The last receipt that waits for another player, if nobody has been told of it yet.
  std::string NewsForAnother() const;
  void NoteAsTold(const std::string& transactionId);
  /// Tells of either way, before the record is saved.
  Event<>& BecamePending() { return becamePending_; }

  bool IsPending(const std::string& productId) const;
  /// Grants a pending purchase of the product, activates it if it is an offer, and begins the save. False when nothing
  /// was granted: then it stays pending.
  bool Claim(const std::string& productId);
  /// The same for goods that the shop does not know: `grant` hands them out.
  bool Claim(const std::string& productId, const std::function<void()>& grant);

 private:
  std::string NoteOf(const PersistentPendingPurchaseData& goods) const;
  void TakeOver(const StoreReceipt& receipt);
  void ShowAsPaid(const PersistentPendingPurchaseData& goods);
  Task<> FinishWhenSafe(std::string transactionId);
  StorePrice ReportRevenue(const PersistentPendingPurchaseData& purchase, const std::string& costProductId);
  void Report(const PersistentPendingPurchaseData& purchase);
  void ReportOffer(const PersistentPendingPurchaseData& purchase);

  Store& store_;
  HCShopContextAccessor& shop_;
  const ShopMappingAccessor& mapping_;
  IPurchaseRealizer& realizer_;
  EconomyContextAccessor& economy_;
  IBoughtOffers* offers_;
  universe::IWorldManager& world_;
  const zeph::IAuthenticationManager& authentication_;
  Preferences& preferences_;
  zeph::IAttributionManager& attribution_;
  SignalBus& signals_;
  Event<const PersistentPendingPurchaseData&, const StoreAnswer&> answered_;
  Event<> becamePending_;
  std::set<std::string> takenOver_, othersReceipts_;  // by their transactions; a late sign-in may make the others his
};

/// How analytics name a pack: "ProductID: gems-1. IsDiscounted: False".
std::string AnalyticsContentOf(const HCShopItemAccessor& item);

}  // namespace ladle::world::inline systems
