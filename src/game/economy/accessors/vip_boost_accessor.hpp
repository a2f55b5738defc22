#pragma once
#include <functional>
#include <string>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

/// The table for VIPs. There is one in each restaurant, and who sits there pays more.
class VIPBoostAccessor final {
 public:
  INJECTED(VIPBoostAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                              const IVisualAccessor& visuals, IPurchaseController& purchases, SignalBus& signals));

  const std::string& CustomerAddress() const;
  const std::string& TableAddress() const;
  const std::string& DisabledTableAddress() const;
  const std::string& PreviewAddress() const;

  bool IsUnlocked() const;
  const CurrencyValue& UnlockCost() const;
  bool UnlockCanBeAfforded() const;
  /// Not when he has it already, waits for it, or cannot pay for it.
  bool CanBePurchased() const;
  /// Nothing happens when it cannot be purchased.
  void AttemptUnlock(int screenSequenceID);
  /// The same, but throws when he cannot pay for it.
  void AttemptUnlockWithHC(int screenSequenceID, const CurrencyValue& softCurrency, const CurrencyValue& hardCurrency);
  /// Calls back once: now, or when it is unlocked.
  Subscription RegisterToUnlock(std::function<void()> callback);

 private:
  const VIPBoostEconomicData& data_;
  const PersistentStateData& state_;
  const IVisualAccessor& visuals_;
  IPurchaseController& purchases_;
  EventOnce<> unlocked_;
  Subscription listening_;
};

}  // namespace ladle::world::inline accessors
