#include "services/store/store_review.hpp"

#include "engine/device/device.hpp"

namespace ladle {

Task<StoreReview::Request> LocalStoreReview::requestReviewFlow() {
  co_return co_await reaches(*this, line_, device_) ? Request{true, device_.storePage()} : Request{};
}

Task<bool> LocalStoreReview::launchReviewFlow(std::string reviewInfo) {
  co_return co_await reaches(*this, line_, device_) && device_.open(reviewInfo);
}

}  // namespace ladle
