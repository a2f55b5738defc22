/*
 * Writes the player's profile and guest counts into the state objects of the universe and of the
 * current world. SetScore adds one increment to the counts of both, the other setters replace a
 * single field each, and FixData fills in a profile that has no name.
 */
#include "game/leaderboard/leaderboard_controller.hpp"

#include <limits>

#include "game/data/persistent_state_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/text.hpp"
#include "services/online/player_id.hpp"

namespace ladle::world {
namespace {

/// Sums are whole for as long as they can be, or the errors of a hundred thousand would show.
void Count(CurrencyValue& guests, int more) {
  // A double holds the sum of two ints exactly, so nothing overflows here: 100000 and 3 give
  // 100003. A sum that reaches 2147483647 is left to BigNum's own addition.
  const double whole = double(guests.Amount().ToInt()) + more;
  const bool fits = whole < std::numeric_limits<int>::max();
  guests = {guests.Identifier(), fits ? zeph::BigNum(whole) : guests.Amount() + zeph::BigNum(more)};
}

}  // namespace

LeaderboardController::LeaderboardController(PersistentUniverseStateData& universeState, zeph::IZephIDManager& ids,
                                             PersistentStateData& state, const universe::IWorldManager& world)
    : universeState_(universeState), ids_(ids), state_(state), world_(world) {}

void LeaderboardController::SetScore(int incrementAmount) {
  Count(universeState_.totalCustomerServedCount, incrementAmount);
  Count(state_.customerServedCount, incrementAmount);
  // Copied from the total, so it has to follow the first Count or it would lag one table behind.
  universeState_.leaderboardData.score = universeState_.totalCustomerServedCount.Amount().ToInt();
  // Added as double because an int addition past the maximum would be undefined.
  state_.score = saturate<int>(double(state_.score) + incrementAmount);
}

void LeaderboardController::SetUserDisplayName(const std::string& name) {
  universeState_.leaderboardData.name = name;
}
void LeaderboardController::SetUserPhotoURL(const std::string& url) {
  universeState_.leaderboardData.picture = url;
}
void LeaderboardController::SetFlag(int flag) {
  universeState_.leaderboardData.flag = flag;
}
void LeaderboardController::SetWorldId(const std::string& worldId) {
  universeState_.leaderboardData.worldId = worldId;
}

void LeaderboardController::FixData() {
  PersistentLeaderboardData& profile = universeState_.leaderboardData;
  // A name counts as proof of a profile, so the world id of a named player is left alone too.
  if (!world_.PortRequired() || !profile.name.empty()) return;
  profile.name = "chef_" + ids_.ZephID();
  if (!universeState_.unlockedWorlds.empty()) profile.worldId = universeState_.unlockedWorlds.front();
}

}  // namespace ladle::world
