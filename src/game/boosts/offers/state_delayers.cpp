/*
 * Holds boosts in the offered and active states by acting as the delayer of each. Entering a state
 * sets a flag or a timer, and ReadyToContinue waits, frame by frame, until that is cleared by an
 * answer, by the time running out or by the state's end. Timers are withdrawn when a state ends
 * early, so that an old one cannot cut a later turn short.
 */
#include "game/boosts/offers/state_delayers.hpp"

#include "game/world_core/interfaces/timeline.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline systems {

using enum BoostStateEnum;
using enum TimerStopPurpose;

static void Withdraw(ITimeline& timeline, std::optional<int>& timer) {
  // The slot is emptied as it is read, so a second call finds nothing to remove.
  if (auto id = std::exchange(timer, {})) timeline.RemoveEvent(*id);
}

// Offered

void OfferOfferedStateDelayerSystem::Initialize() {
  for (int number = 0; number < BoostCount; ++number) {
    auto id = BoostId(number);
    registered_ += ListenToBoost(registrator_, id, {BoostOffered},
                                 {.started = [this, id](auto, auto& data) { Begin(id, data); },
                                  .ended = [this, id](auto, auto&) { Answer(id, false); },
                                  .delayer = this});
  }
}

void OfferOfferedStateDelayerSystem::Begin(BoostId id, const IBoostData& data) {
  // A boost already accepted, by a trial or a resumed debt, never stands as an offer.
  if (data.IsAccepted) return AcceptBoost(id);
  Offer& offer = offers_[int(id)];
  offer.isStanding = true;
  offer.isAccepted = false;
  if (data.OfferTimeoutTime < 0) return;
  // The reference stays good because the offers lie in a fixed array. Resetting the whole entry
  // leaves it unaccepted and forgets the event that has just fired.
  offer.timeOut = timeline_.AddEvent(data.OfferTimeoutTime, false, [&offer] { offer = {}; }, {OnPause, BoostPopupOpen});
}

void OfferOfferedStateDelayerSystem::Answer(BoostId id, bool isAccepted) {
  Offer& offer = offers_[int(id)];
  Withdraw(timeline_, offer.timeOut);  // or it would end a later offer
  offer.isStanding = false;
  offer.isAccepted = isAccepted;
}

std::optional<float> OfferOfferedStateDelayerSystem::TimeLeft(BoostId id) const {
  const std::optional<int>& timeOut = offers_[int(id)].timeOut;
  if (!timeOut) return {};
  return std::chrono::duration<float>(timeline_.GetRemainingTimeForEventId(*timeOut)).count();
}

Task<> OfferOfferedStateDelayerSystem::ReadyToContinue(int id, BoostStateEnum) {
  co_await nextFrameWhen([this, id] { return !offers_[id].isStanding; });
}

// Active

void OfferActiveStateDelayerSystem::Initialize() {
  for (BoostId id : timedBoosts) {
    auto begin = [this, &timer = timers_[int(id)]](auto, const IBoostData& data) {
      timer = timeline_.AddEvent(data.BoostDuration, false, [&timer] { timer.reset(); }, {OnPause});
    };
    registered_ += ListenToBoost(registrator_, id, {BoostActive},
                                 {.started = begin, .ended = [this, id](auto, auto&) { End(id); }, .delayer = this});
  }
}

// Does nothing for a boost without a running timer, such as a delivery.
void OfferActiveStateDelayerSystem::End(BoostId id) {
  Withdraw(timeline_, timers_[int(id)]);
}

Task<> OfferActiveStateDelayerSystem::ReadyToContinue(int id, BoostStateEnum) {
  // An empty slot means done, so the timer must be set before this first looks.
  co_await nextFrameWhen([this, id] { return !timers_[id]; });
}

}  // namespace ladle::world::inline systems
