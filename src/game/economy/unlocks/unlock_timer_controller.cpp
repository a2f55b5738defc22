#include "game/economy/unlocks/unlock_timer_controller.hpp"

#include "foundation/logging/logger.hpp"
#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/exceptions.hpp"

namespace ladle::world {

UnlockTimerController::UnlockTimerController(PersistentStateData& state, PersistentUniverseStateData& universeState,
                                             const Clock& clock, zeph::IZephLogger& logger)
    : state_(state), universeState_(universeState), clock_(clock), logger_(logger) {}

void UnlockTimerController::FixData() {
  const Utc now = clock_.steadyUtc();
  auto catchUp = [now](IPersistentData& save, std::vector<UnlockTimeData>& timers) {
    const Utc::duration ahead = save.stateTimeStamp.DateTime() - now;
    if (ahead <= ahead.zero()) return;
    for (UnlockTimeData& timer : timers) {
      timer.startTime = timer.startTime.DateTime() - ahead;
      timer.completionTime = timer.completionTime.DateTime() - ahead;
    }
    save.stateTimeStamp = now;  // the next world to be loaded finds the universe's timers moved
  };
  catchUp(state_, state_.persistentUnlockTimeData);
  catchUp(universeState_, universeState_.persistentUnlockTimeData);
}

void UnlockTimerController::AddUnlockTimer(const std::string& identifier, Utc requestTime, Utc invocationTime,
                                           const std::string& prodID, const std::string& eventName, bool isUniversal) {
  auto& timers = isUniversal ? universeState_.persistentUnlockTimeData : state_.persistentUnlockTimeData;
  timers.push_back({identifier, prodID, eventName, invocationTime, requestTime});
}

void UnlockTimerController::RemoveUnlockTimer(const std::string& identifier, bool isUniversal) {
  auto& timers = isUniversal ? universeState_.persistentUnlockTimeData : state_.persistentUnlockTimeData;
  if (!std::erase_if(timers, [&](auto& timer) { return timer.identifier == identifier; }))
    logger_.W("Attempted to remove an unlock timer (" + identifier + ") that wasn't registered.");
}

UnlockTimeData* UnlockTimerController::Find(const std::string& identifier) const {
  for (auto* timers : {&universeState_.persistentUnlockTimeData, &state_.persistentUnlockTimeData})
    for (auto& timer : *timers)
      if (timer.identifier == identifier) return &timer;
  return nullptr;
}

bool UnlockTimerController::HasIdentifier(const std::string& identifier) const {
  return Find(identifier);
}

void UnlockTimerController::ReduceUnlockTimerInvocationTime(const std::string& identifier, Utc::duration amount) {
  IncreaseUnlockTimerInvocationTime(identifier, -amount);
}

void UnlockTimerController::IncreaseUnlockTimerInvocationTime(const std::string& identifier, Utc::duration amount) {
  UnlockTimeData* timer = Find(identifier);
  if (!timer) throw ControllerException(*this, "There is no unlock timer \"" + identifier + "\"");
  timer->completionTime = timer->completionTime.DateTime() + amount;
}

void UnlockTimerController::PostponeUnlockTimer(const std::string& identifier, Utc::duration amount) {
  IncreaseUnlockTimerInvocationTime(identifier, amount);
  UnlockTimeData& timer = *Find(identifier);
  timer.startTime = timer.startTime.DateTime() + amount;
}

}  // namespace ladle::world
