/*
 * Writes the boost flags into the save, only ever turning them on, and signals when boost
 * generation is first enabled.
 */
#include "game/economy/boosts/boost_controller.hpp"

#include "game/data/persistent_state_data.hpp"
#include "game/world_core/events/purchase_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

void BoostController::EnableBoostGeneration() {
  // The flag is set before the signal is fired, so a listener that reads the save already finds it
  // enabled.
  if (!std::exchange(state_.persistentBoostData.boostGenerationIsEnabled, true))
    signals_.fire(BoostGenerationEnabledEvent());
}

void BoostController::BoostUsed(const std::string& type) {
  PersistentBoostData& flags = state_.persistentBoostData;
  if (type == "CookBoost") flags.cookBoostUsed = true;
  if (type == "GourmetBoost") flags.gourmetBoostUsed = true;
  if (type == "CutterBoost") flags.cutterBoostUsed = true;
  if (type == "JukeboxBoost") flags.jukeboxBoostUsed = true;
  if (type == "VIPBoost") flags.vipBoostUsed = true;
  if (type == "StockBoost") flags.stockBoostUsed = true;
}

}  // namespace ladle::world
