#include "services/store/store_review.hpp"

#include "engine/device/device.hpp"
#include "kernel/service_failure.hpp"

namespace ladle {

Task<StoreReview::Request> LocalStoreReview::requestReviewFlow() {
  co_return co_await reach() ? Request{true, device_.storePage()} : Request{};
}

Task<bool> LocalStoreReview::launchReviewFlow(std::string reviewInfo) {
  co_return co_await reach() && device_.open(reviewInfo);
}

Task<bool> LocalStoreReview::reach() {
  try {
    co_await cross(*this, line_, device_, "the store");
    co_return true;
  } catch (const ServiceFailure&) {
    co_return false;
  }
}

}  // namespace ladle
