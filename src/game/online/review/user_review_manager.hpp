#pragma once
#include <string>

#include "foundation/errors/component_exception.hpp"
#include "foundation/forward.hpp"
#include "kernel/injection/container.hpp"
#include "kernel/task.hpp"

namespace ladle {
class StoreReview;
}

namespace ladle::zeph::inline user_review {

struct UserReviewException : ComponentException {
  UserReviewException(std::string_view message, int errorCode) : ComponentException("UserReview", message, errorCode) {}
};

/// Logs the failure that is being handled: `place` is "Class.Method", `step` what it was doing.
void LogReviewFailure(IZephLogger& logger, const std::string& place, const std::string& step);

/// The way to the store's dialog for a review. What the store refuses is false; what it throws reaches the caller.
class IZephUserReviewManager {
 public:
  virtual ~IZephUserReviewManager() = default;
  /// Prepares the dialog.
  virtual Task<bool> RequestReviewFlow() = 0;
  /// Shows it, with what the last request has brought.
  virtual Task<bool> LaunchReviewFlow() = 0;
};

class ZephUserReviewManager final : public Lifetime, public IZephUserReviewManager, public IDisposable {
 public:
  INJECTED(ZephUserReviewManager, (StoreReview & reviewManager)) : reviewManager_(reviewManager) {}

  Task<bool> RequestReviewFlow() override;
  Task<bool> LaunchReviewFlow() override;
  /// Those who wait get false.
  void Dispose() override { disposeCts_.cancel(); }

 private:
  StoreReview& reviewManager_;
  std::string playReviewInfo_;
  CancelSource disposeCts_;
};

class ZephUserReviewInstaller final : public Installer {
 public:
  void Install(Container& container) override;
};

}  // namespace ladle::zeph::inline user_review
