#pragma once
#include <string>

#include "engine/device/preferences.hpp"
#include "game/data/saves/former_players.hpp"

/// Signing in to another account changes first the device's user, then its player id. A game that ends in between would
/// begin with one player's saves and the other's document, so a note says to which user the id still belongs. A second
/// note stays until the device has the saves of that account: a game that began without them would be an empty
/// restaurant in their place.
namespace ladle::zeph::inline authentication::AccountSwitch {

constexpr const char *LeavingKey = "LeavingAccount", *AwaitedKey = "AwaitedAccount";

inline void Begin(Preferences& preferences, const std::string& user) {
  if (!preferences.has(LeavingKey)) preferences.set(LeavingKey, user);
}
/// Whether the player id on the device may be that of somebody else than this user.
inline bool WasCutShort(const Preferences& preferences, const std::string& user) {
  return preferences.has(LeavingKey) && preferences.text(LeavingKey) != user;
}
/// The player id is this user's now.
inline void End(Preferences& preferences, const std::string& user) {
  const bool isAnother = WasCutShort(preferences, user);
  isAnother ? FormerPlayers::Arrive(preferences, user) : FormerPlayers::Stay(preferences);
  if (isAnother) preferences.set(AwaitedKey, user);
  preferences.remove(LeavingKey);
}

inline bool AwaitsSaves(const Preferences& preferences, const std::string& user) {
  return !user.empty() && preferences.text(AwaitedKey) == user;
}
/// Until he has the saves of the other account.
inline bool IsUnderWay(const Preferences& preferences) {
  return preferences.has(LeavingKey) || preferences.has(AwaitedKey);
}
inline void SavesHaveCome(Preferences& preferences) {
  preferences.remove(AwaitedKey);
}

}  // namespace ladle::zeph::inline authentication::AccountSwitch
