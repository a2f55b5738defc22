#pragma once

#include "game/online/analytics_controller.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline accessors {

class AnalyticsAccessor final {
 public:
  INJECTED(AnalyticsAccessor, (AnalyticsController & controller));
  bool AppOpenedBefore() const { return controller_.AppOpenedBefore(); }
  void AppOpened() { controller_.SetAppOpenedBefore(true); }
  bool FollowUsRewardClaimed() const { return controller_.FollowUsRewardClaimed(); }
  void FollowUsClicked() { controller_.SetFollowUsRewardClaimed(true); }

  /// Until the world is loaded again.
  bool IsFirstSession() const { return isFirstSession_; }
  void FirstSession() { isFirstSession_ = true; }

 private:
  AnalyticsController& controller_;
  bool isFirstSession_ = false;
};

}  // namespace ladle::world::inline accessors
