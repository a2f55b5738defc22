#pragma once
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/injected.hpp"

namespace ladle {
class SignalBus;
inline namespace data {
struct PersistentUniverseStateData;
}
namespace zeph::inline advertisements {
class IAdDataGetter;
}
}  // namespace ladle

/// What the save of the universe remembers of how the player uses the game.
namespace ladle::world {

inline namespace controllers {

class AnalyticsController final {
 public:
  INJECTED(AnalyticsController, (PersistentUniverseStateData & universeState));
  bool AppOpenedBefore() const;
  void SetAppOpenedBefore(bool value);
  bool FollowUsRewardClaimed() const;
  void SetFollowUsRewardClaimed(bool value);

 private:
  PersistentUniverseStateData& state_;
};

/// Asks for a review now and then, but not too often.
class UserReviewPrompterController final {
 public:
  INJECTED(UserReviewPrompterController, (PersistentUniverseStateData & universeState));
  void IncreaseUserReviewPromptedCount();
  int GetUserReviewPromptedCount() const;
  void SetLastPromptedTime(Utc time);
  Utc GetLastPromptedTime() const;

 private:
  PersistentUniverseStateData& state_;
};

/// Counts the advertisements that were watched for a reward today. A new day counts from the next load of a world.
class RestaurantAdsController final {
 public:
  INJECTED(RestaurantAdsController, (PersistentUniverseStateData & universeState, zeph::IAdDataGetter& advertisements,
                                     const Clock& clock, SignalBus& signals));
  int GetWatchedRewardedAdCount() const;
  void IncrementCount();

 private:
  bool WasToday(Utc moment) const;

  PersistentUniverseStateData& state_;
  const Clock& clock_;
  SignalBus& signals_;
  Subscription listening_;
};

}  // namespace controllers

inline namespace accessors {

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

class RestaurantAdsAccessor final {
 public:
  INJECTED(RestaurantAdsAccessor, (const RestaurantAdsController& controller)) : controller_(controller) {}
  int GetWatchedRewardedAdCount() const { return controller_.GetWatchedRewardedAdCount(); }

 private:
  const RestaurantAdsController& controller_;
};

}  // namespace accessors

}  // namespace ladle::world
