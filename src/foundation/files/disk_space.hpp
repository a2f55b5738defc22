#pragma once
#include <string>
#include <system_error>

namespace ladle::zeph::inline util {

/// Whether a write has failed for lack of room, be it the disk's or the share of it that the game may have.
bool IsOutOfSpace(std::error_code cause);

/// Whether the folder has no room for another megabyte. It finds out by writing one, since what the system calls free
/// knows nothing of quotas: ask when something has failed, not before.
bool IsDiskFull(const std::string& folder);

}  // namespace ladle::zeph::inline util
