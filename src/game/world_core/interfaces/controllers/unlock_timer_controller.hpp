#pragma once
#include <string>

#include "kernel/clock.hpp"

namespace ladle::world::inline controllers {

/// Writes timers into the save, so that they go on while the game is closed. Universal ones belong to no single world.
class IUnlockTimerController {
 public:
  virtual ~IUnlockTimerController() = default;

  virtual void AddUnlockTimer(const std::string& identifier, Utc requestTime, Utc invocationTime,
                              const std::string& prodID, const std::string& eventName, bool isUniversal) = 0;
  virtual void RemoveUnlockTimer(const std::string& identifier, bool isUniversal) = 0;
  virtual bool HasIdentifier(const std::string& identifier) const = 0;
  virtual void ReduceUnlockTimerInvocationTime(const std::string& identifier, Utc::duration amount) = 0;
  virtual void IncreaseUnlockTimerInvocationTime(const std::string& identifier, Utc::duration amount) = 0;
  virtual void PostponeUnlockTimer(const std::string& identifier, Utc::duration amount) = 0;
};

}  // namespace ladle::world::inline controllers
