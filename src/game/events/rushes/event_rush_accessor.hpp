#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/events/rushes/data/weekly_event_data.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"

namespace ladle::world {

using WeeklyEventAsset = std::shared_ptr<const WeeklyEventData>;

inline namespace ui {

/// What the popup of all three rushes is opened with.
struct WeeklyEventCanvasData {
  WeeklyEventType EventType = WeeklyEventType::CustomerRush;
  std::string EventDataName;
  bool ForceClaim = false;  // the rush is over, and owes rewards
};

}  // namespace ui

inline namespace accessors {

/// One rush: a player who has joined it gets a point for each guest, cut or dish, and a reward at each of three goals.
class IEventRushAccessor {
 public:
  using Listener = std::function<void()>;
  using EventListener = std::function<void(const WeeklyEventData&)>;
  virtual ~IEventRushAccessor() = default;

  // For the calendar. Both may come again for the same run, in a later session or another world.
  virtual void OnEventStarted(WeeklyEventAsset eventData) = 0;
  virtual void OnEventEnded(WeeklyEventAsset eventData) = 0;
  virtual void SafeRemoveOldEvents() = 0;

  /// What the calendar has named last; until then the usual one of its kind.
  virtual const WeeklyEventData& CurrentWeeklyEventData() = 0;
  const std::string& GetCurrentWeeklyEventDataName() { return CurrentWeeklyEventData().name; }
  const std::vector<EventThreshold>& GetItemThresholds() { return CurrentWeeklyEventData().event.thresholds; }

  virtual bool IsRunning() const = 0;
  /// Any of the three.
  virtual bool IsThereStartedEvent() const = 0;
  virtual bool IsAttendedToEvent() const = 0;
  /// Only while it runs.
  virtual void SetAttendedToEvent() = 0;
  /// The player has seen its popup, and need not be told of it any more.
  virtual void SetInvited() = 0;
  /// The last goal is reached.
  virtual bool IsEventComplete() const = 0;

  virtual int GetScore() const = 0;
  /// Of the whole way, and of that to the next goal.
  virtual int GetFillbarPercent() = 0;
  virtual int GetThresholdsFillbarPercent() = 0;

  // Rewards. Whoever collects one pays it.
  virtual std::vector<int> GetRewardStates() const = 0;
  virtual bool HasClaimableReward() const = 0;
  virtual void SetRewardState(int index) = 0;
  /// For all that waited when the rush ended. After that none is claimable, whatever their states say.
  virtual void SetOwedRewardsPaid() = 0;

  /// Hears of a rush that runs already too, but never inside this call.
  virtual Subscription RegisterToEventStart(EventListener listener) = 0;
  virtual Subscription RegisterToEventEnd(EventListener listener) = 0;
  /// Calls back at once while it runs.
  virtual Subscription RegisterToRemainingTime(std::function<void(Utc::duration)> listener) = 0;
  virtual Subscription RegisterToEventAttend(Listener listener) = 0;
  /// For each point, whatever it was for.
  virtual Subscription RegisterToCustomerServe(Listener listener) = 0;
  virtual Subscription RegisterToRewardClaim(Listener listener) = 0;
  /// When the last of all rewards is collected.
  virtual Subscription RegisterToEventComplete(Listener listener) = 0;
};

}  // namespace accessors

}  // namespace ladle::world
