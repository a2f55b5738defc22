/*
 * Pairs a world with a player as a key that can be compared and hashed, so that it fits unordered
 * containers.
 */
#pragma once
#include <functional>
#include <string>

#include "kernel/describe.hpp"

namespace ladle::inline data {

/// Names one loaded world of one player.
struct WorldSessionIdentifier {
  std::string worldIdentifier, userIdentifier;
  bool operator==(const WorldSessionIdentifier&) const = default;
  DESCRIBED(WorldSessionIdentifier);
};

}  // namespace ladle::inline data

template <>
struct std::hash<ladle::WorldSessionIdentifier> {
  std::size_t operator()(const ladle::WorldSessionIdentifier& session) const {
    // Uses the same two texts as the comparison, so equal sessions hash alike. The factor makes
    // the order count: a pair with its texts swapped generally gets another hash.
    return hash<std::string>()(session.worldIdentifier) * 397 ^ hash<std::string>()(session.userIdentifier);
  }
};
