#pragma once
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {

/// Keeps the list of what is paid for and not claimed yet, which all worlds share, and notes what has ever been there
/// under a transaction of the store. It does not save.
class IPendingPurchaseController {
 public:
  virtual ~IPendingPurchaseController() = default;
  virtual void AddPendingPurchase(PersistentPendingPurchaseData purchase) = 0;
  /// The last of this product, if there is one.
  virtual void RemovePendingPurchase(const std::string& productId) = 0;
  /// Copies, the oldest first.
  virtual std::vector<PersistentPendingPurchaseData> GetPendingPurchasedItems() const = 0;
  virtual bool HasReceived(const std::string& transactionId) const = 0;
};

class PendingPurchaseController final : public IPendingPurchaseController {
 public:
  INJECTED(PendingPurchaseController, (PersistentUniverseStateData & state)) : state_(state) {}

  void AddPendingPurchase(PersistentPendingPurchaseData purchase) override;
  void RemovePendingPurchase(const std::string& productId) override;
  std::vector<PersistentPendingPurchaseData> GetPendingPurchasedItems() const override;
  bool HasReceived(const std::string& transactionId) const override;

 private:
  PersistentUniverseStateData& state_;
};

}  // namespace ladle::world::inline controllers
