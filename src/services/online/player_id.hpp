#pragma once
#include <string>

#include "kernel/task.hpp"

namespace ladle::zeph::inline authentication {

/// Whether the cloud's user id is taken in place of the player id on the device.
enum class OverrideLocal : bool { No, Yes };
/// Whether the player is asked to try again until the cloud has told which id it has.
enum class ForceRemoteData : bool { No, Yes };

/// A start goes on without the cloud after a second; a player who has asked for something waits for a slow one, too.
enum class WhoWaits : bool { Start, Player };

/// Who the player is for the game, whatever he signs in with. His saves carry this name. It is there from the first
/// start, also without a network; the cloud keeps one for each user, and that one wins.
class IZephIDManager {
 public:
  virtual ~IZephIDManager() = default;
  virtual const std::string& ZephID() const = 0;
  bool ZephIDValid() const { return !ZephID().empty(); }
  /// Whether another device of this user would be told this id.
  virtual bool IsKnownToCloud() const = 0;

  // For whoever signs in. The cloud's user id is empty while nobody is signed in.
  virtual Task<bool> IsZephIDExistInLocal() = 0;
  /// Takes the one on the device.
  virtual Task<> SetZephID() = 0;
  virtual Task<> EraseSavedZephID() = 0;
  /// Nobody is there any more. What the device has of him is left to the caller.
  virtual void Forget() = 0;
  /// Finds or makes an id, and keeps it in both places. False when it was cancelled.
  virtual Task<bool> RefreshZephID(CancelToken token, std::string cloudUserId, OverrideLocal overrideLocal,
                                   ForceRemoteData forceRemoteData) = 0;
  /// Takes this id, and gives it to a user who has none.
  virtual Task<> PushLocalZephID(CancelToken token, std::string cloudUserId, std::string zephIdToUse,
                                 WhoWaits whoWaits) = 0;
};

}  // namespace ladle::zeph::inline authentication
