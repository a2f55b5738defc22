#pragma once
#include <string>

#include "engine/device/preferences.hpp"

/// Signing in to another account changes first the device's user, then its player id. A game that ends in between would
/// begin with one player's saves and the other's document, so a note says which user the id is still that of.
namespace ladle::zeph::inline authentication::AccountSwitch {

constexpr const char* LeavingKey = "LeavingAccount";

inline void Begin(Preferences& preferences, const std::string& user) {
  if (!preferences.has(LeavingKey)) preferences.set(LeavingKey, user);
}
inline void End(Preferences& preferences) {
  preferences.remove(LeavingKey);
}
/// Whether the player id on the device may be that of somebody else than this user.
inline bool WasCutShort(const Preferences& preferences, const std::string& user) {
  return preferences.has(LeavingKey) && preferences.text(LeavingKey) != user;
}

}  // namespace ladle::zeph::inline authentication::AccountSwitch
