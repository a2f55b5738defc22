/*
 * Starts, lengthens, records and reports the one timer during which guests pay double. The
 * controller changes the timer and fires a signal; the system hears it through the accessor, binds
 * to the timer's tracker and hands each tick back to the accessor, which tells its own listeners.
 * When the timer is realized, the controller stores its span for the universe, and the accessor
 * adds such spans to the current timer's. Both Initialize calls matter: without the controller's
 * no span is noted, and without the system's the remaining time stays at zero.
 */
#include "game/economy/boosts/revenue_boost.hpp"

#include <algorithm>

#include "game/data/economic_data.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/json.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

using namespace std::chrono_literals;

/// When guests paid double, as the universe's save keeps it for the restaurants that the player has left.
struct PastBoost {
  TimeStamp start, end;
  DESCRIBED(PastBoost);
};
FIELDS(PastBoost, start, end)

static const std::string pastBoosts = "PastRevenueBoosts";

// Nothing stored yet means an empty list, so callers need no special case for the first boost.
static std::vector<PastBoost> PastBoosts(const zeph::IPersistentDataStoreController& store) {
  std::vector<PastBoost> all;
  if (store.HasValue(zeph::PersistentScope::Universe, pastBoosts))
    std::ignore = fromJson(all, store.GetValue(zeph::PersistentScope::Universe, pastBoosts).text());
  return all;
}

// Without a timer this is the default time stamp, not the present, so callers that need to know
// whether one exists must ask separately.
static Utc EndOfTimer(const PersistentUniverseStateData& universeState) {
  auto* timer = Find(universeState.persistentUnlockTimeData, IRevenueBoostController::EventIdentifier());
  return timer ? timer->completionTime.DateTime() : TimeStamp().DateTime();
}

// Rounds to the nearest whole second: 0.33 minutes are 19.8 s and become 20 s.
static std::chrono::seconds FromMinutes(double minutes) {
  return std::chrono::round<std::chrono::seconds>(std::chrono::duration<double>(minutes * 60));
}

// The controller

RevenueBoostController::RevenueBoostController(const EconomicData& economicData,
                                               const PersistentUniverseStateData& universeState,
                                               zeph::IPersistentDataStoreController& store, const Clock& clock,
                                               IPersistentTimelineEventManager& timers,
                                               IPersistentTimelineEventManipulator& manipulator,
                                               IPersistentTimelineRealizationRegistry& registry, SignalBus& signals)
    : data_(economicData.boostsConfig),
      universeState_(universeState),
      store_(store),
      clock_(clock),
      timers_(timers),
      manipulator_(manipulator),
      registry_(registry),
      signals_(signals) {}

void RevenueBoostController::IncreaseRevenueDurationFromBoost() {
  auto increase = FromMinutes(data_.revenueBoostDurationIncreasePerUse);
  if (manipulator_.IsPersistentEventRunning(EventIdentifier())) {
    // What is left is taken a little too high, so the sum stays within the maximum. With a maximum
    // of 60 minutes and 3590.4 s left, this gives 3591 s and room for 9 s, even if an offer brings
    // 600. After an increase without limit the room can be negative, which Increase ignores. A
    // timer that is not running yet starts with the full increase, unchecked against the maximum.
    auto left = std::chrono::floor<std::chrono::seconds>(EndOfTimer(universeState_) - clock_.steadyUtc()) + 1s;
    increase = std::min<std::chrono::seconds>(increase, FromMinutes(data_.revenueBoostMaxDuration) - left);
  }
  Increase(increase);
}

void RevenueBoostController::IncreaseRevenueDurationWithoutLimit(float hours) {
  Increase(FromMinutes(hours * 60.0));
}

// With no timer running, the time is the length of a new one; otherwise it is added, and zero or
// less leaves the timer as it is.
void RevenueBoostController::Increase(std::chrono::seconds time) {
  if (!manipulator_.IsPersistentEventRunning(EventIdentifier()))
    timers_.RegisterPersistentEvent(EventIdentifier(), time, EventIdentifier(), "Revenue",
                                    {TimelineEventSystem::TimerStopPurpose::OnPause}, true);
  else if (time > 0s)
    manipulator_.IncreasePersistentEventTime(EventIdentifier(), time);
  // Fired last, because the system reacts by looking up the tracker, and the timer should be
  // registered by then. It is fired even when nothing was added.
  signals_.fireAbstract(RevenueBoostDurationIncreasedEvent());
}

bool RevenueBoostController::RealizeEvent(const EventInfo& info) {
  // Other timers are realized through the same registry; they are answered with true and left
  // alone.
  if (info.Identifier != EventIdentifier()) return true;
  std::vector<PastBoost> past = PastBoosts(store_);
  // Keeps the stored list to about a week: for a timer invoked on day 10, spans that ended before
  // day 3 are dropped.
  std::erase_if(past, [&](const PastBoost& boost) {
    const Utc end = boost.end.DateTime();  // later than this one if the clock was ahead then
    return end > info.InvocationTime || end < info.InvocationTime - 7 * 24h;
  });
  // Not from when he asked for it: pauses have moved it since.
  if (auto* timer = Find(universeState_.persistentUnlockTimeData, EventIdentifier()))
    past.push_back({timer->startTime, timer->completionTime});
  // Written back even when no timer was found, so the pruning is kept in that case too.
  store_.SetValue(zeph::PersistentScope::Universe, pastBoosts, toJson(past));
  return true;
}

// The accessor

RevenueBoostAccessor::RevenueBoostAccessor(const EconomicData& economicData,
                                           const PersistentUniverseStateData& universeState,
                                           const zeph::IPersistentDataStoreController& store,
                                           Lazy<IRevenueBoostController> controller, SignalBus& signals)
    : data_(economicData.boostsConfig),
      universeState_(universeState),
      store_(store),
      controller_(controller),
      signals_(signals) {}

float RevenueBoostAccessor::MaxDuration() const {
  return data_.revenueBoostMaxDuration;
}
float RevenueBoostAccessor::DurationIncrease() const {
  return data_.revenueBoostDurationIncreasePerUse;
}

bool RevenueBoostAccessor::HasRevenueEventInData() const {
  return Find(universeState_.persistentUnlockTimeData, RevenueEventIdentifier());
}
Utc RevenueBoostAccessor::GetInvocationTimeOfRevenueEvent() const {
  return EndOfTimer(universeState_);
}

// Adds up the overlap of each span with the period, and the floor of zero keeps spans outside it
// from subtracting. For 10:00 to 12:00, a boost from 11:30 to 13:00 counts 30 minutes, and one
// from 8:00 to 9:00 would give minus one hour but counts nothing. The current timer is taken up to
// its planned completion, so a period reaching into the future includes time still to come.
Utc::duration RevenueBoostAccessor::TimeWithin(Utc from, Utc to) const {
  Utc::duration sum{0};
  auto add = [&](const TimeStamp& start, const TimeStamp& end) {
    sum += std::max(std::min(to, end.DateTime()) - std::max(from, start.DateTime()), Utc::duration(0));
  };
  for (const PastBoost& boost : PastBoosts(store_)) add(boost.start, boost.end);
  if (auto* timer = Find(universeState_.persistentUnlockTimeData, RevenueEventIdentifier()))
    add(timer->startTime, timer->completionTime);
  return sum;
}

Subscription RevenueBoostAccessor::RegisterToRemainingTimeChange(std::function<void(Utc::duration)> callback) {
  // Before the first tick the immediate call brings zero, whatever the save says.
  return Register(remainingTimeChanged_, std::move(callback), InstantCall::Yes, remainingTime_);
}
Subscription RevenueBoostAccessor::RegisterToActiveStatusChanged(std::function<void()> callback) {
  return activeStatusChanged_.add(std::move(callback));
}
Subscription RevenueBoostAccessor::RegisterToRevenueBoostUsedEvent(std::function<void()> callback) {
  return signals_.on<RevenueBoostDurationIncreasedEvent>(std::move(callback));
}

// The new time is stored before anyone is called, so callbacks that ask IsActive get the new
// answer. A tick from 1.4 s to 0.9 s crosses the one-second limit and reports a status change,
// although the timer has not quite run out. The signal carries whole seconds, rounded down: 59.7 s
// goes out as 59.
void RevenueBoostAccessor::OnRemainingTimeChanged(Utc::duration remainingTime) {
  bool wasActive = IsActive();
  remainingTime_ = remainingTime;
  if (IsActive() != wasActive) activeStatusChanged_();
  remainingTimeChanged_(remainingTime);
  signals_.fire(RevenueBoostRemainingTimeChangedEvent(std::chrono::floor<std::chrono::seconds>(remainingTime)));
}

// The system

void RevenueBoostSystem::Initialize() {
  listening_ += accessor_.RegisterToRevenueBoostUsedEvent([this] { Follow(); });
  listening_ += world_.BindToWorldState([this](bool isActive) {
    if (isActive) Follow();  // another world may have started it meanwhile
  });
  // A timer from the save may be running already, and no signal would announce it.
  Follow();
}

void RevenueBoostSystem::Dispose() {
  // Listening ends first, so that no signal can call Follow and bind again after the count has
  // ended.
  listening_.clear();
  counting_.end();
}

// Asks for the tracker anew each time and puts the new binding in place of the old, so the system
// holds one at most. The callback captures this object, which is why Dispose has to end it.
void RevenueBoostSystem::Follow() {
  counting_ = trackers_.GetTracker(accessor_.RevenueEventIdentifier())->BindToRemainingTime([this](Utc::duration left) {
    accessor_.OnRemainingTimeChanged(left);
  });
}

}  // namespace ladle::world
