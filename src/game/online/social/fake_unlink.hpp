#pragma once
#include "engine/device/preferences.hpp"

/// Unlinking the social account only changes what this device shows. The account keeps the identity, so the player
/// still finds his restaurant by it.
namespace ladle::world::FakeUnlink {

constexpr const char* Key = "FakeUnlink";

inline bool IsFakeUnlinked(const Preferences& preferences) {
  return preferences.integer(Key) == 1;
}
inline void Set(Preferences& preferences, bool value) {
  preferences.set(Key, value ? 1 : 0);
}

}  // namespace ladle::world::FakeUnlink
