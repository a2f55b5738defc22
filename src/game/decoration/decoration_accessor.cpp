/*
 * Answers two separate unlock questions: skins are asked of the unlock controller, spots are
 * looked up in the persistent universe state. Both are held by reference and must outlive the
 * accessor.
 */
#include "game/decoration/decoration_accessor.hpp"

#include <algorithm>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/interfaces/unlock_controller.hpp"

namespace ladle::world {

DecorationAccessor::DecorationAccessor(const IUnlockController& unlocks,
                                       const PersistentUniverseStateData& universeState)
    : unlocks_(unlocks), universeState_(universeState) {}

bool DecorationAccessor::IsDecorationUnlocked(const std::string& skinId) const {
  return unlocks_.IsDecorationUnlocked(skinId);
}
bool DecorationAccessor::IsDecorationSpotUnlocked(const std::string& clusterID) const {
  auto& unlocked = universeState_.persistentDecorationSpotUnlockData;
  // An ID that is missing from the list means locked.
  return std::find(unlocked.begin(), unlocked.end(), clusterID) != unlocked.end();
}

}  // namespace ladle::world
