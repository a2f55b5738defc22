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
  bool savesFollow = false;  // that player's saves are still to be taken along to the id that the user has now
  DESCRIBED(FormerPlayer);
};

namespace FormerPlayers {

/// He is about to sign in.
void Leave(Preferences& preferences, const std::string& player, const PersistentUniverseStateData& universe);
/// Nothing has come of that.
void Stay(Preferences& preferences);
/// He is that user now.
void Arrive(Preferences& preferences, const std::string& user);
/// That user has been this player, and may be another from now on. What he ordered before he was signed in says no more
/// than that.
void Remember(Preferences& preferences, const std::string& player, const std::string& user);
/// The same, and what is saved under that player's id goes with him, whenever the game may end meanwhile.
void Rename(Preferences& preferences, const std::string& player, const std::string& user);
void SavesHaveFollowed(Preferences& preferences, const FormerPlayer& player);
std::vector<FormerPlayer> Of(const Preferences& preferences, const std::string& user);
bool IsKnown(const Preferences& preferences, const std::string& player);

/// The restaurant that he has begun without the cloud gives way to the one that he has there.
void NoteReturn(Preferences& preferences);
/// Whether that has happened since this was last asked.
bool TakeNewsOfReturn(Preferences& preferences);

}  // namespace FormerPlayers

}  // namespace ladle::inline data
