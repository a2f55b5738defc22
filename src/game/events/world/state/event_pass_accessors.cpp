/*
 * Answers what one event world's pass offers, what the player has reached and what he may still
 * claim, from the content and a read-only view of the save. Changes go through the controller and
 * payments through the economy, while signals from the bus are filtered by world and handed to the
 * pass's own listeners. The context accessor makes a pass when it is first asked for and keeps it,
 * so its callers share one per world.
 */
#include "game/events/world/state/event_pass_accessors.hpp"

#include <algorithm>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/events/world/state/event_world_controllers.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline accessors {

using enum EventPassRewardGroup;

QuorEventPassAccessor::QuorEventPassAccessor(std::string worldId, const UniverseData& universeData,
                                             const PersistentUniverseStateData& universeState,
                                             const EventWorldContextAccessor& events,
                                             IEventWorldPassController& controller, EconomyContextAccessor& economy,
                                             SignalBus& signals)
    : worldId_(std::move(worldId)),
      data_(Find(universeData.eventWorldPassData, worldId_)),
      saved_(universeState.persistentEventWorldData.Find(worldId_)),
      events_(events),
      controller_(controller),
      economy_(economy) {
  // Both checks come before the loop, because ThresholdDatas dereferences data_, and later methods
  // use saved_ without asking.
  if (!data_) throw EventWorldMissingWorldIdException(worldId_, "_universeData.EventWorldPassData");
  if (!saved_) throw EventWorldMissingWorldIdException(worldId_, "PersistentEventWorldPassData");
  for (const EventWorldThresholdData& step : ThresholdDatas()) thresholds_.push_back(step.threshold);

  // The bus carries the signals of all passes, so each handler compares the world before it tells
  // this pass's listeners.
  listening_ += signals.on<EventPassThresholdSurpassedEvent>([this](const EventPassThresholdSurpassedEvent& event) {
    if (event.WorldId == worldId_) OnThresholdSurpassed(event.Idx, event.Threshold);
  });
  listening_ += signals.on<EventPassRewardClaimedEvent>([this](const EventPassRewardClaimedEvent& event) {
    if (event.WorldId == worldId_) OnRewardClaimed(event.Idx, event.Threshold, event.RewardGroup);
  });
  listening_ += signals.on<EventPassPurchasedEvent>([this](const EventPassPurchasedEvent& event) {
    if (event.WorldId == worldId_) OnEventPassActivated();
  });
}

// What there is to win

const std::string& QuorEventPassAccessor::ProductId() const {
  return data_->eventPassProductId;
}
const std::vector<EventWorldThresholdData>& QuorEventPassAccessor::ThresholdDatas() const {
  return data_->eventWorldThresholdDatas;
}

const EventWorldThresholdRewardData& QuorEventPassAccessor::GetReward(int threshold, EventPassRewardGroup group) const {
  // The threshold is matched by value and is not an index: with steps at 5 and 10, asking for 7
  // throws, as does asking for 1.
  for (const EventWorldThresholdData& step : ThresholdDatas())
    if (step.threshold == threshold) return group == Free ? step.freeReward : step.passReward;
  throw EventWorldMissingThresholdException(worldId_, threshold);
}

// How far the player has come

auto QuorEventPassAccessor::Saved(int threshold) const -> const SavedThreshold& {
  for (const SavedThreshold& step : saved_->thresholds)
    if (step.threshold == threshold) return step;
  throw EventWorldMissingThresholdException(worldId_, threshold);
}

int QuorEventPassAccessor::CurrentSurpassedThresholdCount() const {
  return int(std::ranges::count_if(saved_->thresholds, &SavedThreshold::thresholdSurpassed));
}
bool QuorEventPassAccessor::IsThresholdSurpassed(int threshold) const {
  return Saved(threshold).thresholdSurpassed;
}

// Walks the saved steps up to the first that is not surpassed, so it relies on their ascending
// order. With 5 and 10 surpassed and 15 not, it gives 10 and 15; with none surpassed, null and 5;
// with all, 15 and null. An empty list gives two nulls, which AllThresholdsSurpassed reads as
// true.
auto QuorEventPassAccessor::GetCurrentSurpassingThresholds() const
    -> std::pair<const SavedThreshold*, const SavedThreshold*> {
  const SavedThreshold* behind = nullptr;
  for (const SavedThreshold& step : saved_->thresholds) {
    if (!step.thresholdSurpassed) return {behind, &step};
    behind = &step;
  }
  return {behind, nullptr};
}

void QuorEventPassAccessor::UnlockThreshold(int threshold) {
  controller_.UnlockThreshold(worldId_, threshold);
}
void QuorEventPassAccessor::UnlockWhatIsReached() {
  // Reaching a threshold exactly is enough: 10 missions unlock the steps at 5 and 10, but not 15.
  // The loop walks the saved list while the controller works on it, so UnlockThreshold must not
  // add or remove steps.
  for (const SavedThreshold& step : saved_->thresholds)
    if (!step.thresholdSurpassed && step.threshold <= saved_->missionsReached) UnlockThreshold(step.threshold);
}
bool QuorEventPassAccessor::IsEventPassActive() const {
  return saved_->passIsPurchased;
}
bool QuorEventPassAccessor::IsEventOpen() const {
  return saved_->state == EventWorldState::Active;
}
bool QuorEventPassAccessor::IsOnSale() const {
  if (IsEventPassActive() || !IsEventOpen()) return false;
  auto isWaiting = [](const SavedThreshold& step) { return step.thresholdSurpassed && !step.passRewardIsClaimed; };
  // Until the event is closing, further thresholds can still be reached, so the pass is worth
  // offering. After that it is offered only if a surpassed step has a pass reward waiting, which
  // buying would release at once.
  return !events_.Get(worldId_).IsClosing() || std::ranges::any_of(saved_->thresholds, isWaiting);
}
void QuorEventPassAccessor::ActivateEventPass() {
  controller_.ActivateEventPass(worldId_);
}

// Rewards

bool QuorEventPassAccessor::IsRewardClaimed(int threshold, EventPassRewardGroup group) const {
  return group == Free ? Saved(threshold).freeRewardIsClaimed : Saved(threshold).passRewardIsClaimed;
}

std::vector<CurrencyValue> QuorEventPassAccessor::RewardsToCome(Due due) const {
  std::vector<CurrencyValue> rewards;
  auto add = [&](int threshold, EventPassRewardGroup group) {
    const EventWorldThresholdRewardData& reward = GetReward(threshold, group);
    if (reward.Type() == EventPassRewardType::Currency && !IsRewardClaimed(threshold, group))
      rewards.push_back(reward.currencyValue);
  };
  for (int threshold : thresholds_) {
    // Due::AtOnce keeps the surpassed thresholds and Due::Later the others.
    if (IsThresholdSurpassed(threshold) != (due == Due::AtOnce)) continue;
    add(threshold, Pass);
    // A free reward at a surpassed threshold is his without the pass, so it is not counted as
    // something that the pass would bring.
    if (due == Due::Later) add(threshold, Free);
  }
  return rewards;
}

std::vector<std::pair<int, EventPassRewardGroup>> QuorEventPassAccessor::ClaimableRewards() const {
  std::vector<std::pair<int, EventPassRewardGroup>> claimable;
  for (const SavedThreshold& step : saved_->thresholds) {
    // Stops at the first step not surpassed, which again needs ascending order. With 5 and 10
    // surpassed, only the free reward at 5 claimed and no pass, the result is the free reward at
    // 10; with the pass it is the pass reward at 5, then both at 10.
    if (!step.thresholdSurpassed) break;
    if (!step.freeRewardIsClaimed) claimable.emplace_back(step.threshold, Free);
    if (!step.passRewardIsClaimed && IsEventPassActive()) claimable.emplace_back(step.threshold, Pass);
  }
  return claimable;
}

void QuorEventPassAccessor::ClaimReward(int threshold, EventPassRewardGroup group) {
  // Both lookups and the type check come before the payment, so a threshold missing from save or
  // content, or a reward that can't be paid, throws while nothing is yet paid or marked as
  // claimed.
  const EventWorldThresholdRewardData& reward = GetReward(Saved(threshold).threshold, group);
  if (reward.Type() != EventPassRewardType::Currency)
    throw std::logic_error("A reward of the type " + reward.type + " is not implemented");
  economy_.Get(reward.currencyValue.Identifier()).AddCurrency(reward.currencyValue.Amount());
  controller_.ClaimReward(worldId_, threshold, group);
}

const std::vector<CurrencyValue>& QuorEventPassAccessor::MissionPrizes() const {
  return saved_->missionPrizes;
}

std::vector<CurrencyValue> QuorEventPassAccessor::RewardsOnEventEnd() const {
  // Works on a copy, so adding the pass's rewards leaves the saved prizes as they are.
  std::vector<CurrencyValue> rewards = MissionPrizes();
  for (auto [threshold, group] : ClaimableRewards()) rewards.push_back(GetReward(threshold, group).currencyValue);
  return rewards;
}

void QuorEventPassAccessor::ClaimAllRewardsOnEventEnd() {
  // The list is complete before the first claim, so the flags that change during the loop don't
  // disturb it.
  for (auto [threshold, group] : ClaimableRewards()) ClaimReward(threshold, group);
  // A listener pays the prizes itself by claiming the missions. Paying here as well would give
  // them twice, so this happens only when nobody listens.
  if (claimMissions_.isEmpty())
    for (const CurrencyValue& prize : MissionPrizes()) economy_.Get(prize.Identifier()).AddCurrency(prize.Amount());
  claimMissions_();
  // Must follow the payment, which reads the saved prizes. The listeners below come last, when
  // everything has been paid.
  controller_.NoteMissions(worldId_, saved_->missionsReached, {});
  allRewardsClaimed_(worldId_);
}

// All passes

bool QuorEventPassContextAccessor::IsEventWorld(const std::string& worldId) const {
  return Find(universeData_.eventWorldPassData, worldId);
}
bool QuorEventPassContextAccessor::IsCurrentEventWorld() const {
  return IsEventWorld(world_.WorldIdentifier());
}

QuorEventPassAccessor& QuorEventPassContextAccessor::Get(const std::string& worldId) {
  auto found = accessors_.find(worldId);
  // If make_ throws, nothing has been stored, and the next call tries again. A stored pass stays
  // where it is when others are added, so the references given out remain valid.
  if (found == accessors_.end()) found = accessors_.emplace(worldId, make_(worldId)).first;
  return *found->second;
}

QuorEventPassAccessor& QuorEventPassContextAccessor::GetCurrent() {
  return Get(world_.WorldIdentifier());
}

std::vector<QuorEventPassAccessor*> QuorEventPassContextAccessor::GetAll() {
  std::vector<QuorEventPassAccessor*> all;
  // Makes each pass that has not been asked for yet, so one that is missing from the save makes
  // the whole call throw.
  for (const EventWorldPassData& pass : universeData_.eventWorldPassData) all.push_back(&Get(pass.worldIdentifier));
  return all;
}

}  // namespace ladle::world::inline accessors
