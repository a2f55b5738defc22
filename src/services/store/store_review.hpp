#pragma once
#include <string>

#include "engine/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"
#include "services/line/service_line.hpp"

namespace ladle {

/// The store's own dialog for a review. Whether it shows one is the store's secret.
class StoreReview {
 public:
  struct Request {
    bool isSuccessful = false;
    std::string reviewInfo{};  // empty where the store gave none
  };

  virtual ~StoreReview() = default;
  virtual Task<Request> requestReviewFlow() = 0;
  virtual Task<bool> launchReviewFlow(std::string reviewInfo) = 0;
};

/// Stands in for it, and opens the game's page in the store.
class LocalStoreReview final : public Lifetime, public StoreReview {
 public:
  INJECTED(LocalStoreReview, (Device & device)) : device_(device) {}

  ServiceLine& line() { return line_; }

  Task<Request> requestReviewFlow() override;
  Task<bool> launchReviewFlow(std::string reviewInfo) override;

 private:
  Device& device_;
  ServiceLine line_;
};

}  // namespace ladle
