#pragma once
#include <optional>
#include <string>
#include <utility>

#include "engine/forward.hpp"
#include "kernel/injected.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"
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

/// Puts them into the cloud's stand-in, under "log-files/" unless the path is another. Gives up after six seconds.
class LocalLogSender final : public Lifetime, public IZephLogSender {
 public:
  INJECTED(LocalLogSender, (CloudStorage & cloud, const Device& device, std::string bucket))
      : cloud_(cloud), device_(device), bucket_(std::move(bucket)) {}

  Task<TaskResult> SendLogFiles(std::string userId, std::string filePath, std::string fileName, std::string value,
                                CancelToken token, UserIdFirst userIdFirst,
                                std::optional<std::string> pathOverride = {}) override;

 private:
  CloudStorage& cloud_;
  const Device& device_;
  std::string bucket_;
};

}  // namespace ladle::zeph::inline feedback
