/*
 * Works out when the player last left a world, and the hours between two moments.
 */
#include "game/economy/accessors/absence.hpp"

#include "game/world_core/interfaces/world_manager.hpp"

namespace ladle::world {

Utc LastLogOut(const universe::IWorldManager& world, const Clock& clock) {
  Utc left = world.PreviousLoadLastLogOutTimeStamp().DateTime();
  return left == TimeStamp().DateTime() ? clock.steadyUtc() : left;
}

// Parts of an hour are kept: 90 minutes give 1.5.
float HoursBetween(Utc from, Utc to) {
  return std::chrono::duration<float, std::ratio<3600>>(to - from).count();
}

}  // namespace ladle::world
