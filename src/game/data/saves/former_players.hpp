#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "game/data/persistent_universe_state_data.hpp"

namespace ladle::inline data {

/// Whoever signs in leaves a restaurant without an account for good: nobody can enter it again. What he has paid for
/// there, or only ordered, is still his. So this device's preferences keep whom a user of the cloud has been on it
/// before.
struct FormerPlayer {
  std::string player, user{};  // his id there, and who he is now; nobody yet while he signs in
  std::vector<PersistentPendingPurchaseData> purchases{};
  DESCRIBED(FormerPlayer);
};

namespace FormerPlayers {

/// He is about to sign in.
void Leave(Preferences& preferences, const std::string& player, const PersistentUniverseStateData& universe);
/// He has become that user; or he has stayed, if that is empty.
void Settle(Preferences& preferences, const std::string& user);
/// He has begun without the cloud, which knows him by another id. His orders bear the one that he had.
void Rename(Preferences& preferences, const std::string& player, const std::string& user);
std::vector<FormerPlayer> Of(const Preferences& preferences, const std::string& user);

}  // namespace FormerPlayers

}  // namespace ladle::inline data
