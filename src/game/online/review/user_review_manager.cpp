/*
 * Talks to the store's review service in two steps: a request fetches the review data, and a
 * launch uses it. Cancelling through Dispose ends either wait with false.
 */
#include "game/online/review/user_review_manager.hpp"

#include "foundation/logging/logger.hpp"
#include "kernel/console.hpp"
#include "services/store/store_review.hpp"

namespace ladle::zeph::inline user_review {

void LogReviewFailure(IZephLogger& logger, const std::string& place, const std::string& step) {
  // Reads the exception in flight, so this must be called from within a catch block.
  const std::string trace = console::trace(std::current_exception());
  const UserReviewException failure("Exception at " + place + " (" + step + "): " + trace, 139);
  logger.E("Exception at {0}: {1}", {place, trace}, std::make_exception_ptr(failure));
}

Task<bool> ZephUserReviewManager::RequestReviewFlow() {
  auto request = co_await reviewManager_.requestReviewFlow().endedBy(disposeCts_.token()).quietly();
  if (!request) co_return false;
  playReviewInfo_ = std::move(request->reviewInfo);
  co_return request->isSuccessful;
}

Task<bool> ZephUserReviewManager::LaunchReviewFlow() {
  // Nothing has been requested yet, or the request brought no data.
  if (playReviewInfo_.empty()) co_return false;
  // A wait that was cancelled yields no value, which counts as not launched.
  auto isLaunched = co_await reviewManager_.launchReviewFlow(playReviewInfo_).endedBy(disposeCts_.token()).quietly();
  co_return isLaunched.value_or(false);
}

void ZephUserReviewInstaller::Install(Container& container) {
  container.bind<ZephUserReviewManager>().andInterfaces().atStart();
}

}  // namespace ladle::zeph::inline user_review
