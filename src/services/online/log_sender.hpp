#pragma once
#include <optional>
#include <string>

#include "kernel/task.hpp"
#include "services/online/authentication.hpp"

namespace ladle::zeph::inline feedback {

/// Which of the two folders lies in the other.
enum class UserIdFirst : bool { No, Yes };

/// Brings a player's log files to those who can help him.
class IZephLogSender {
 public:
  virtual ~IZephLogSender() = default;
  /// Never throws; what went wrong has been logged.
  virtual Task<TaskResult> SendLogFiles(std::string userId, std::string filePath, std::string fileName,
                                        std::string value, CancelToken token, UserIdFirst userIdFirst,
                                        std::optional<std::string> pathOverride = {}) = 0;
};

}  // namespace ladle::zeph::inline feedback
