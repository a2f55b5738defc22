#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// Cooks, waiters and cutters. They have numbers, not names: cook 0 is the first that was bought, and prices and levels
/// go by that number. Attempts to buy one throw when they are refused.
class WorkersContextAccessor final {
 public:
  INJECTED(WorkersContextAccessor,
           (const EconomicData& economicData, const PersistentStateData& state, const IVisualAccessor& visuals,
            const LevelAccessor& level, IPurchaseController& purchases, SignalBus& signals));

  // Cooks
  const CooksEconomicData& CooksData() const;
  const PersistentCooksData& CooksState() const;
  const ladle::CookVisualData& CookVisualData() const;
  int GetMaximumCookCount() const;
  int GetOwnedCookCount() const;
  bool AllCooksPurchased() const { return GetOwnedCookCount() == GetMaximumCookCount(); }
  const std::vector<CurrencyValue>& GetCookPurchasePrices() const;
  const std::vector<int>& GetCookUnlockLevels() const;
  float GetCookWalkSpeed() const;
  /// Of the next one; when there are all, of the first.
  const CurrencyValue& GetCurrentCookPurchasePrice() const;
  bool CanCookBePurchased(int id) const;
  bool IsWorldLevelEnoughForCook(int id) const;
  void AttemptCookPurchase(int screenSequenceID);
  void AttemptCookPurchaseWithHC(int screenSequenceID, const CurrencyValue& softCurrency,
                                 const CurrencyValue& hardCurrency);

  // Waiters
  const WaitersEconomicData& WaitersData() const;
  const PersistentWaitersData& WaitersState() const;
  const ladle::WaiterVisualData& WaiterVisualData() const;
  int GetMaximumWaiterCount() const;
  int GetOwnedWaiterCount() const;
  bool AllWaitersPurchased() const { return GetOwnedWaiterCount() == GetMaximumWaiterCount(); }
  const std::vector<CurrencyValue>& GetWaiterPurchasePrices() const;
  const std::vector<int>& GetWaiterUnlockLevels() const;
  float GetWaiterWalkSpeed() const;
  /// Seconds at a table.
  float GetWaiterTakeOrderTime() const;
  const CurrencyValue& GetCurrentWaiterPurchasePrice() const;
  bool CanWaiterBePurchased(int id) const;
  bool IsWorldLevelEnoughForWaiter(int id) const;
  void AttemptWaiterPurchase(int screenSequenceID);
  void AttemptWaiterPurchaseWithHC(int screenSequenceID, const CurrencyValue& softCurrency,
                                   const CurrencyValue& hardCurrency);

  // Cutters, who come with their product line
  const ladle::CutterVisualData& CutterVisualData() const;
  float GetCutterWalkingSpeed() const;

  /// When a cook or a waiter has joined.
  Subscription RegisterToDataChange(std::function<void()> callback, InstantCall instantCall = InstantCall::No) {
    return Register(dataChanged_, std::move(callback), instantCall);
  }

 private:
  const EconomicData& economicData_;
  const PersistentStateData& state_;
  const IVisualAccessor& visuals_;
  const LevelAccessor& level_;
  IPurchaseController& purchases_;
  Event<> dataChanged_;
  Subscriptions listening_;
};

/// The manager, who is seen in the restaurant while he looks after it.
class SupervisorAccessor final {
 public:
  INJECTED(SupervisorAccessor, (const IVisualAccessor& visuals)) : visuals_(visuals) {}

  const std::string& SupervisorManagerPrefabAddress() const;
  /// Never at the start of a session.
  bool ManagerActivated() const { return managerActivated_; }
  void ActivateManager() { managerActivated_ = true; }
  void DeactivateManager() { managerActivated_ = false; }

 private:
  const IVisualAccessor& visuals_;
  bool managerActivated_ = false;
};

}  // namespace ladle::world::inline accessors
