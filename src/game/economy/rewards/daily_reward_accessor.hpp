#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/event_timeline.hpp"
#include "kernel/event.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world {

inline namespace events {
/// The next reward can be claimed. Only those who follow the countdown are told.
struct DailyRewardEvent {
  std::string DailyRewardIdentifier;
};
}  // namespace events

inline namespace accessors {

/// The rewards for coming back each day, and the countdown to the next one.
class DailyRewardAccessor final : public Lifetime {
 public:
  using EndCallback = std::function<void(const DailyRewardEvent&)>;
  using TickCallback = TimelineEventSystem::TimelineTick;

  INJECTED(DailyRewardAccessor, (IDailyRewardController & controller, TimelineEventSystem::ITimelineSystem& timeline,
                                 TimelineEventSystem::ITimelineEventTrackerHandler& trackers));

  std::vector<DailyLoginReward> GetSevenDailyRewards() const;
  int GetDailyRewardClaimedCount() const;
  Utc GetNextClaimTime() const;
  Local GetClaimTime() const;
  void IncreaseClaimedRewardAmount(Utc nextTime);

  /// Begins the countdown to the next claim if none runs, and follows it: calls back at once with the time that is
  /// left, then with each tick, and at the end.
  Subscriptions RegisterToCountdown(EndCallback callback, TickCallback tickCallback);

  /// For whoever begins the next countdown once the player has claimed his reward.
  Subscription RegisterAgainToClaim(std::function<void()> callback) { return claimed_.add(std::move(callback)); }
  void OnClaimedReward() { claimed_(); }

 private:
  IDailyRewardController& controller_;
  TimelineEventSystem::ITimelineSystem& timeline_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
  Event<const DailyRewardEvent&> ended_;
  Event<> claimed_;
  Event<Utc::duration> ticked_;
  Subscription counting_;
};

}  // namespace accessors

}  // namespace ladle::world
