/*
 * Declares the part that all three rushes share and the three classes that differ in their type
 * and in the signal they count. The base calls Follow with the event's goal and a callback, and
 * keeps the subscription it gets for as long as points count. Initialize ties it to the calendar's
 * cleaning, the calendar's start and end calls drive it, and Dispose cancels its tasks and ends
 * its own subscriptions. Listeners register through the events at the bottom of the class.
 */
#pragma once
#include "foundation/forward.hpp"
#include "game/events/rushes/event_rush_accessor.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline controllers {
class IWeeklyRushEventsController;
}

namespace ladle::world::inline ui {
class IUIElementGate;
}

namespace ladle::world::inline accessors {

class QuorEventTimerAccessor;
class WeeklyRunsAccessor;

/// What all three rushes work with.
struct RushAccessorServices {
  INJECTED(RushAccessorServices,
           (SignalBus & signals, IWeeklyRushEventsController& controller, QuorEventTimerAccessor& calendar,
            WeeklyRunsAccessor& runs, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
            const ITutorialManager* tutorials, const IUIElementGate* gate, const universe::IWorldManager& world,
            Invitations& invitations, Owned<zeph::ITrackableAssetProvider> assets));

  // These references and pointers own nothing, so what they name must outlive this object; only
  // assets is owned.
  SignalBus& signals;
  IWeeklyRushEventsController& controller;
  QuorEventTimerAccessor& calendar;
  WeeklyRunsAccessor& runs;
  IUICanvasManager& canvases;
  const CanvasUIsAccessor& screens;
  const ITutorialManager* tutorials;
  const IUIElementGate* gate;
  const universe::IWorldManager& world;
  Invitations& invitations;
  Owned<zeph::ITrackableAssetProvider> assets;
};

/// Runs a rush in a world. Its popup comes by itself when nothing else has the player's attention: once for a new
/// run, and after the end for as long as rewards are owed. The next run waits until those are paid.
class RushEventAccessor : public Lifetime, public IEventRushAccessor, public IInitializable, public IDisposable {
 public:
  void Initialize() override;
  void Dispose() override;

  void OnEventStarted(WeeklyEventAsset eventData) override;
  void OnEventEnded(WeeklyEventAsset eventData) override;
  void SafeRemoveOldEvents() override;
  const WeeklyEventData& CurrentWeeklyEventData() override;

  // Stays false while a start waits for old rewards to be claimed, although the calendar has
  // already called.
  bool IsRunning() const override { return isRunning_; }
  bool IsThereStartedEvent() const override;
  bool IsAttendedToEvent() const override;
  void SetAttendedToEvent() override;
  void SetInvited() override;
  bool IsEventComplete() const override;
  int GetScore() const override;
  int GetFillbarPercent() override;
  int GetThresholdsFillbarPercent() override;

  std::vector<int> GetRewardStates() const override;
  bool HasClaimableReward() const override;
  void SetRewardState(int index) override;
  void SetOwedRewardsPaid() override;

  Subscription RegisterToEventStart(EventListener listener) override;
  Subscription RegisterToEventEnd(EventListener listener) override { return ended_.add(std::move(listener)); }
  Subscription RegisterToRemainingTime(std::function<void(Utc::duration)> listener) override;
  Subscription RegisterToEventAttend(Listener listener) override { return attended_.add(std::move(listener)); }
  Subscription RegisterToCustomerServe(Listener listener) override { return scored_.add(std::move(listener)); }
  Subscription RegisterToRewardClaim(Listener listener) override { return claimed_.add(std::move(listener)); }
  Subscription RegisterToEventComplete(Listener listener) override { return completed_.add(std::move(listener)); }

 protected:
  // The services are kept by reference and shared, so they must outlive each accessor.
  RushEventAccessor(WeeklyEventType type, RushAccessorServices& services) : type_(type), with_(services) {}

 private:
  /// Has `count` called for what this rush counts, if that is its goal.
  virtual Subscription Follow(SignalBus& signals, EventGoalType goal, Listener count) = 0;

  // Called first at each edge, so that tokens taken afterwards belong to the new one.
  void EndTasks();
  // The token is taken by value and passed on to the tasks it begins, so they all stop together at
  // the next edge.
  Task<> Start(WeeklyEventAsset eventData, CancelToken token);
  // Needs data_ to be set, because it reports the event's name.
  void BeginAnew();
  Task<> NoticeStart(CancelToken token);
  // Needs data_ as well, since the goal type is read from it.
  void SubscribeEvents();
  void OnScoreIncrease();
  int ReachedGoals();

  Task<> Announce(CancelToken token);
  Task<> ForceClaimRewards(CancelToken token);
  /// Whether the popup is still wanted, once the player has been free for a moment.
  Task<bool> WaitForPlayer(std::function<bool()> isWanted, CancelToken token, const Invitations* invitations = nullptr);

  // Picks this rush's own record in the controller and in the runs, which are shared by all three.
  const WeeklyEventType type_;
  RushAccessorServices& with_;
  // Null until an edge or the first question for the data. Sharing it keeps the data alive after
  // the provider has released the asset.
  WeeklyEventAsset data_;
  // isInvited_ is read from the runs at each start and spares a second note of the same
  // invitation.
  bool isRunning_ = false, isInvited_ = false;
  // Zero until the calendar has first told the time.
  Utc::duration remainingTime_{};

  Event<const WeeklyEventData&> started_, ended_;
  Event<Utc::duration> remainingTimeChanged_;
  Event<> attended_, scored_, claimed_, completed_;
  // Ending counting_ stops the points, timing_ the countdown; cleaning_ lasts from Initialize to
  // Dispose, across runs.
  Subscription counting_, timing_, cleaning_;
  // Source of the tokens for starts, notices and popups; replaced at each edge, since a cancelled
  // one cannot be used again.
  CancelSource untilNextEdge_;
};

class CustomerRushEventAccessor final : public RushEventAccessor {
 public:
  INJECTED(CustomerRushEventAccessor, (RushAccessorServices & services))
      : RushEventAccessor(WeeklyEventType::CustomerRush, services) {}

 private:
  Subscription Follow(SignalBus& signals, EventGoalType goal, Listener count) override;
};

// Scores only if the event's data names ProductCut as its goal.
class CutRushEventAccessor final : public RushEventAccessor {
 public:
  INJECTED(CutRushEventAccessor, (RushAccessorServices & services))
      : RushEventAccessor(WeeklyEventType::CutRush, services) {}

 private:
  Subscription Follow(SignalBus& signals, EventGoalType goal, Listener count) override;
};

// Scores only if the event's data names RecipeCook as its goal.
class CookRushEventAccessor final : public RushEventAccessor {
 public:
  INJECTED(CookRushEventAccessor, (RushAccessorServices & services))
      : RushEventAccessor(WeeklyEventType::CookRush, services) {}

 private:
  Subscription Follow(SignalBus& signals, EventGoalType goal, Listener count) override;
};

}  // namespace ladle::world::inline accessors
