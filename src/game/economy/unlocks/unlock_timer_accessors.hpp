#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/collections/serializable_hash_set.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/unlockable_event_key.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"

/// What the player has bought and does not have yet: it takes its time, which he can shorten, and most things then wait
/// for his tap. Keys are those of the UnlockableEventKeyGenerator.
namespace ladle::world::inline accessors {

class UnlockTimerAccessor final {
 public:
  INJECTED(UnlockTimerAccessor, (const EconomicData& economicData, const PersistentStateData& state,
                                 const PersistentUniverseStateData& universeState,
                                 TimelineEventSystem::ITimelineEventTrackerHandler& trackers));

  /// All timers that are kept, also others than these: those of the world, then those that belong to no single world.
  std::vector<EventInfo> GetSavedTimers() const;
  /// It is paid for, and its time is not over yet.
  bool IsRunning(UnlockType type, const std::string& id) const;
  std::shared_ptr<TimelineEventSystem::ITimelineEventTracker> GetTracker(UnlockType type, const std::string& id) const;

  /// What it costs to wait no longer. The more time is left, the less each minute of it.
  int GetTimerCompleteCostInHardCurrency(int remainingSeconds) const;
  /// The minutes that an advertisement saves.
  float AdTimerReductionRate() const;

 private:
  const UnlockTimerData& data_;
  const PersistentStateData& state_;
  const PersistentUniverseStateData& universeState_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
};

/// What waits for the player's tap.
class UnlockReadyAccessor final {
 public:
  INJECTED(UnlockReadyAccessor, (const PersistentStateData& state, SignalBus& signals));

  const zeph::SerializableHashSet<std::string>& GetAllReadyToUnlocks() const;
  bool HasIdentifier(const std::string& hashedIdentifier) const;
  /// Calls back with the key of what has begun or ceased to wait.
  Subscription RegisterToChangeInUnlockReady(std::function<void(const std::string& hashedIdentifier)> callback);

 private:
  const PersistentStateData& state_;
  SignalBus& signals_;
};

/// Soft currency that the player lacks for an unlock or an upgrade can be paid in hard currency.
class UpgradeUnlockAccessor final {
 public:
  INJECTED(UpgradeUnlockAccessor, (const EconomicData& economicData, ICurrencyController& currencies));

  // The more is missing, the later is the coefficient that counts.
  const std::vector<int>& UpgradeCoefficients() const;
  const std::vector<int>& UnlockCoefficients() const;
  bool CanAffordPurchase(const CurrencyValue& value) const;

 private:
  const HCSpendEconomicData& data_;
  ICurrencyController& currencies_;
};

}  // namespace ladle::world::inline accessors
