#pragma once
#include <string>
#include <vector>

#include "kernel/injected.hpp"

namespace ladle::inline data {
struct PersistentStateData;
struct PersistentUniverseStateData;
}  // namespace ladle::inline data

namespace ladle::world {

inline namespace persistent_timers {
struct EventInfo;
}

inline namespace accessors {

/// What the player has already. Of what the world does not know he has nothing.
class UnlockAccessor final {
 public:
  INJECTED(UnlockAccessor, (const PersistentStateData& state));

  bool IsProductLineUnlocked(const std::string& identifier) const;
  bool IsProductUnlocked(const std::string& identifier) const;
  bool IsRecipeUnlocked(const std::string& identifier) const;
  bool IsTableUnlocked(int tableId) const;
  bool IsVIPBoostUnlocked() const;

 private:
  const PersistentStateData& state_;
};

class UnlockTimerAccessor final {
 public:
  INJECTED(UnlockTimerAccessor, (const PersistentStateData& state, const PersistentUniverseStateData& universeState));
  /// All timers that are kept: those of the world, then those that belong to no single world.
  std::vector<EventInfo> GetSavedTimers() const;

 private:
  const PersistentStateData& state_;
  const PersistentUniverseStateData& universeState_;
};

}  // namespace accessors

}  // namespace ladle::world
