#include "game/economy/rewards/daily_reward_accessor.hpp"

#include "game/data/universe_data.hpp"
#include "game/world_core/interfaces/controllers/daily_reward_controller.hpp"

namespace ladle::world {

static const std::string identifier = "dailyRewardIdentifier";

DailyRewardAccessor::DailyRewardAccessor(IDailyRewardController& controller,
                                         TimelineEventSystem::ITimelineSystem& timeline,
                                         TimelineEventSystem::ITimelineEventTrackerHandler& trackers)
    : controller_(controller), timeline_(timeline), trackers_(trackers) {}

std::vector<DailyLoginReward> DailyRewardAccessor::GetSevenDailyRewards() const {
  return controller_.GetSevenDailyRewards();
}
int DailyRewardAccessor::GetDailyRewardClaimedCount() const {
  return controller_.GetDailyRewardClaimedCount();
}
Utc DailyRewardAccessor::GetNextClaimTime() const {
  return controller_.GetNextClaimTime();
}
Local DailyRewardAccessor::GetClaimTime() const {
  return controller_.GetClaimTime();
}
void DailyRewardAccessor::IncreaseClaimedRewardAmount(Utc nextTime) {
  controller_.IncreaseClaimedRewardAmount();
  controller_.SetNextClaimTime(nextTime);
}

Subscriptions DailyRewardAccessor::RegisterToCountdown(EndCallback callback, TickCallback tickCallback) {
  Subscriptions following;
  following += ended_.add(std::move(callback));
  // The timeline may keep the event for longer than this world lasts.
  timeline_.AddEvent(
      controller_.GetNextClaimTime(),
      [self = Ref<DailyRewardAccessor>(this)] {
        if (self) self->ended_({identifier});
      },
      identifier);
  following += ticked_.add(std::move(tickCallback));
  counting_ = trackers_.GetTracker(identifier)->BindToRemainingTime([this](Utc::duration left) { ticked_(left); });
  return following;
}

}  // namespace ladle::world
