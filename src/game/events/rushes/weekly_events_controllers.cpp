/*
 * Keeps the score, progress and reward states of weekly events in records that outlast a single
 * run. Evaluate turns a score into reached goals and lets their rewards wait, and SetRewardState
 * then moves them on to collected one by one. When a run ends, SetStarted turns what still waits
 * into a debt, which stands until it is marked as paid or the last waiting reward is collected.
 * The two controllers work on the same records.
 */
#include "game/events/rushes/weekly_events_controllers.hpp"

#include <algorithm>

#include "foundation/logging/logger.hpp"
#include "kernel/contains.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline controllers {
namespace {

PersistentWeeklyEventData NewRecord(WeeklyEventType type, bool isStarted) {
  return {.eventId = type, .started = isStarted, .rewardStates = std::vector<int>(WeeklyEvent::ThresholdCount)};
}

// Returns how many goals are reached and lets newly reached rewards wait. With goals 10, 20, 30
// and a score of 25 on a fresh record, the first two wait and the index is 2. At 30 the third
// waits too, the rush is complete, and the index stays at 2 because the loop breaks. The next call
// at 30 gives index 3 and neither flag.
CurrentThreshold Evaluate(PersistentWeeklyEventData& record, Thresholds thresholds) {
  CurrentThreshold current;
  // The shorter of the two lists sets the limit, so neither is read past its end.
  const int count = int(std::min(thresholds.size(), record.rewardStates.size()));
  for (; current.index < count && record.score >= thresholds[current.index].goalValue; ++current.index) {
    int& state = record.rewardStates[current.index];
    if (state != FirstState) continue;
    state = CollectState;
    current.isNewlyReached = true;
    if (current.index + 1 < count) continue;
    record.eventComplete = current.isCompletedNow = true;
    break;
  }
  return current;
}

}  // namespace

void WeeklyEventsController::AddEventData(WeeklyEventType type) {
  records_.Add(NewRecord(type, false));
}

// The run

std::optional<WeeklyEventType> WeeklyRushEventsController::GetWeeklyEventType() const {
  for (const PersistentWeeklyEventData& record : records_)
    if (record.started) return record.eventId;
  return {};
}

void WeeklyRushEventsController::SetStarted(WeeklyEventType type, bool value) {
  const auto record = Record(type, "SetStarted");
  // The debt is worked out only when a started run stops. Paid debts keep their waiting states, so
  // working it out on a second stop would owe them again.
  if (std::exchange(record->started, value) && !value) record->shouldClaim = HasClaimableReward(type);
}

void WeeklyRushEventsController::Reopen(WeeklyEventType type) {
  const auto record = Record(type, "Reopen");
  record->started = true;
  // Rewards paid as a debt still stand as waiting. Without this the new run would let them be
  // collected twice.
  std::ranges::replace(record->rewardStates, int(CollectState), int(CompleteState));
  record->allRewardsClaimed = HasClaimedAllRewards(type);
}

void WeeklyRushEventsController::RefreshPersistentData(WeeklyEventType type) {
  if (const auto record = records_.Find(type)) *record = NewRecord(type, record->started);
}

bool WeeklyRushEventsController::IncreaseScore(WeeklyEventType type, Thresholds thresholds, int increase) {
  const auto record = Record(type, "IncreaseScore");
  // Added in 64 bits and then clamped, so a score of 2147483000 plus 1000 becomes 2147483647 and
  // does not overflow.
  record->score = saturate<int>(std::int64_t(record->score) + increase);
  if (!Evaluate(*record, thresholds).isCompletedNow) return false;
  // Cuts off what goes beyond the last goal: 28 plus 5 with a last goal of 30 leaves 30.
  record->score = thresholds.back().goalValue;
  return true;
}

CurrentThreshold WeeklyRushEventsController::GetCurrentThreshold(WeeklyEventType type, Thresholds thresholds) {
  // More than a query, as Evaluate may change reward states and complete the rush.
  return Evaluate(*Record(type, "GetCurrentThreshold"), thresholds);
}

// Rewards

std::vector<int> WeeklyRushEventsController::GetRewardStates(WeeklyEventType type) const {
  return Record(type, "GetRewardStates")->rewardStates;
}

bool WeeklyRushEventsController::SetRewardState(WeeklyEventType type, int index) {
  const auto record = records_.Find(type);
  // The cast turns a negative index into a huge one, so one comparison rejects both ends.
  // Requiring CollectState keeps a reward from being taken twice.
  if (!record || std::size_t(index) >= record->rewardStates.size() || record->rewardStates[index] != CollectState) {
    ReportMissing(type, "SetRewardStates");
    return false;
  }
  record->rewardStates[index] = CompleteState;
  if (!HasClaimableReward(type)) record->shouldClaim = false;
  return record->allRewardsClaimed = HasClaimedAllRewards(type);
}

bool WeeklyRushEventsController::HasClaimableReward(WeeklyEventType type) const {
  const auto record = records_.Find(type);
  return record && contains(record->rewardStates, int(CollectState));
}

bool WeeklyRushEventsController::HasClaimedAllRewards(WeeklyEventType type) const {
  const auto record = records_.Find(type);
  // A missing record counts as having nothing left to claim.
  return !record || std::ranges::all_of(record->rewardStates, [](int state) { return state == CompleteState; });
}

bool WeeklyRushEventsController::OwesRewards(WeeklyEventType type) const {
  // The first test is true only if a record exists, so the second may use it unchecked.
  return HasClaimableReward(type) && records_.Find(type)->shouldClaim;
}

// Records

std::shared_ptr<PersistentWeeklyEventData> WeeklyRushEventsController::Record(WeeklyEventType type,
                                                                              const char* operation) const {
  if (auto record = records_.Find(type)) return record;
  ReportMissing(type, operation);
  // Lets callers use the result without a null check. What they write to it is lost.
  return std::make_shared<PersistentWeeklyEventData>();
}

void WeeklyRushEventsController::ReportMissing(WeeklyEventType type, const char* operation) const {
  logger_.E(std::string("WeeklyRushEventsController ") + operation +
            "() couldn't find required weekly event data. Event type: " + toText(int(type)));
}

}  // namespace ladle::world::inline controllers
