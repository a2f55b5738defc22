#pragma once
#include <string>

namespace ladle::world {

/// How others see the player.
class IPlayerProfile {
 public:
  virtual ~IPlayerProfile() = default;
  virtual void ChangeLeaderboardDisplayName(const std::string& name) = 0;
  /// The number of one of our pictures, or an address.
  virtual void ChangeLeaderboardPhotoURL(const std::string& url) = 0;
};

}  // namespace ladle::world
