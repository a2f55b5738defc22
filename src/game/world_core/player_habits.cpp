/*
 * Keeps small facts about the player in the universe's saved state: first opening, claimed
 * rewards, review prompts and rewarded advertisements watched. Most methods read or write that
 * state directly. The advertisement controller also settles the day's count when it is built,
 * hands it to the advertisement service, and from then on counts what the service reports.
 */
#include "game/world_core/player_habits.hpp"

#include <stdexcept>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "kernel/signals.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world {

AnalyticsController::AnalyticsController(PersistentUniverseStateData& universeState) : state_(universeState) {}

bool AnalyticsController::AppOpenedBefore() const {
  return state_.appOpenedBefore;
}
void AnalyticsController::SetAppOpenedBefore(bool value) {
  state_.appOpenedBefore = value;
}
bool AnalyticsController::FollowUsRewardClaimed() const {
  return state_.followUsRewardClaimed;
}
void AnalyticsController::SetFollowUsRewardClaimed(bool value) {
  state_.followUsRewardClaimed = value;
}

AnalyticsAccessor::AnalyticsAccessor(AnalyticsController& controller) : controller_(controller) {}

// Reviews

UserReviewPrompterController::UserReviewPrompterController(PersistentUniverseStateData& universeState)
    : state_(universeState) {}

void UserReviewPrompterController::IncreaseUserReviewPromptedCount() {
  ++state_.persistentUserReviewData.promptedCount;
}
int UserReviewPrompterController::GetUserReviewPromptedCount() const {
  return state_.persistentUserReviewData.promptedCount;
}
void UserReviewPrompterController::SetLastPromptedTime(Utc time) {
  state_.persistentUserReviewData.lastPromptedTime = time;
}
Utc UserReviewPrompterController::GetLastPromptedTime() const {
  return state_.persistentUserReviewData.lastPromptedTime.DateTime();
}

// Advertisements

RestaurantAdsController::RestaurantAdsController(PersistentUniverseStateData& universeState,
                                                 zeph::IAdDataGetter& advertisements, const Clock& clock,
                                                 SignalBus& signals)
    : state_(universeState), clock_(clock), signals_(signals) {
  auto& ads = state_.persistentAdsData;
  // Stays false when the stamp cannot be read, so the count then starts anew as on another day.
  bool wasToday = false;
  try {
    wasToday = WasToday(ads.timeStamp.DateTime());
  } catch (const std::invalid_argument&) {  // a stamp that is no date was of another day
  }
  if (!wasToday) ads = {0, clock_.utc()};
  // The service gets the count after the reset, so it does not start from another day's number.
  advertisements.SetRewardedVideoWatchedCount(ads.amount);
  listening_ = advertisements.RegisterToIncrement([this] { IncrementCount(); });
}

// Compares calendar days in the clock's zone, not spans of 24 hours. Two hours ahead of UTC, 21:30
// and 22:30 UTC are 23:30 and 00:30, thus different days.
bool RestaurantAdsController::WasToday(Utc moment) const {
  auto day = [this](Utc at) { return std::chrono::floor<std::chrono::days>(at + clock_.zone()); };
  return day(moment) == day(clock_.utc());
}

int RestaurantAdsController::GetWatchedRewardedAdCount() const {
  return state_.persistentAdsData.amount;
}
void RestaurantAdsController::IncrementCount() {
  auto& ads = state_.persistentAdsData;
  ++ads.amount;
  // The stamp follows the latest view, which is the day that the next construction compares with.
  ads.timeStamp = clock_.utc();
  // Fired last, so listeners that ask for the count find this view included.
  signals_.fire(RewardedAdWatchedEvent());
}

}  // namespace ladle::world
