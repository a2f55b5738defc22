#include "game/economy/unlocks/unlock_timer_accessors.hpp"

#include "game/data/economic_data.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "game/world_core/interfaces/controllers/currency_controller.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

// Timers

UnlockTimerAccessor::UnlockTimerAccessor(const EconomicData& economicData, const PersistentStateData& state,
                                         const PersistentUniverseStateData& universeState,
                                         TimelineEventSystem::ITimelineEventTrackerHandler& trackers)
    : data_(economicData.unlockTimerData), state_(state), universeState_(universeState), trackers_(trackers) {}

std::vector<EventInfo> UnlockTimerAccessor::GetSavedTimers() const {
  std::vector<EventInfo> all;
  auto add = [&all](const std::vector<UnlockTimeData>& timers, bool isUniversal) {
    for (auto& timer : timers) {
      all.push_back({.RequestTime = timer.startTime.DateTime(),
                     .InvocationTime = timer.completionTime.DateTime(),
                     .Identifier = timer.identifier,
                     .ProgressionID = timer.progressionID,
                     .EventName = timer.eventName,
                     .IsUniversal = isUniversal});
      // A save does not say what stops a timer. What was paid for must not run out while the game is put away.
      if (timer.eventName == "Revenue" || timer.eventName == "OfflineManager")
        all.back().StopPurposes = {TimelineEventSystem::TimerStopPurpose::OnPause};
    }
  };
  add(state_.persistentUnlockTimeData, false);
  add(universeState_.persistentUnlockTimeData, true);
  return all;
}

bool UnlockTimerAccessor::IsRunning(UnlockType type, const std::string& id) const {
  return Find(state_.persistentUnlockTimeData, UnlockableEventKeyGenerator::Generate(type, id));
}

std::shared_ptr<TimelineEventSystem::ITimelineEventTracker> UnlockTimerAccessor::GetTracker(
    UnlockType type, const std::string& id) const {
  return trackers_.GetTracker(UnlockableEventKeyGenerator::Generate(type, id));
}

int UnlockTimerAccessor::GetTimerCompleteCostInHardCurrency(int remainingSeconds) const {
  int cost = 0, from = 0;
  for (std::size_t i = 0; i < data_.gemThresholds.size(); ++i) {
    int to = data_.gemThresholds[i] * 60, secondsPerGem = data_.secondsPerGemByThreshold.at(i);
    if (remainingSeconds < to) {
      int begun = (remainingSeconds - from + secondsPerGem - 1) / secondsPerGem;
      return data_.gemMultiplier * (cost + begun);
    }
    cost += (to - from) / secondsPerGem;
    from = to;
  }
  return data_.gemMultiplier * (cost + (remainingSeconds - from) / data_.secondsPerGemByThreshold.back());
}

float UnlockTimerAccessor::AdTimerReductionRate() const {
  return data_.adTimerReductionRate;
}

// What waits for a tap

UnlockReadyAccessor::UnlockReadyAccessor(const PersistentStateData& state, SignalBus& signals)
    : state_(state), signals_(signals) {}

const zeph::SerializableHashSet<std::string>& UnlockReadyAccessor::GetAllReadyToUnlocks() const {
  return state_.readyToUnlockHashedIdentifiers;
}
bool UnlockReadyAccessor::HasIdentifier(const std::string& hashedIdentifier) const {
  return state_.readyToUnlockHashedIdentifiers.Contains(hashedIdentifier);
}
Subscription UnlockReadyAccessor::RegisterToChangeInUnlockReady(
    std::function<void(const std::string& hashedIdentifier)> callback) {
  return signals_.on<ReadyToUnlockChangedEvent>(
      [callback = std::move(callback)](const ReadyToUnlockChangedEvent& event) { callback(event.HashedIdentifier); });
}

// Paying the rest in hard currency

UpgradeUnlockAccessor::UpgradeUnlockAccessor(const EconomicData& economicData, ICurrencyController& currencies)
    : data_(economicData.hcSpendEconomicData), currencies_(currencies) {}

const std::vector<int>& UpgradeUnlockAccessor::UpgradeCoefficients() const {
  return data_.upgradeHCCoefficient;
}
const std::vector<int>& UpgradeUnlockAccessor::UnlockCoefficients() const {
  return data_.unlockHCCoefficient;
}
bool UpgradeUnlockAccessor::CanAffordPurchase(const CurrencyValue& value) const {
  return currencies_.CanAffordPurchase(value);
}

}  // namespace ladle::world
