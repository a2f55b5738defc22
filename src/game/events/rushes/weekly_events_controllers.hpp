#pragma once
#include <optional>
#include <span>

#include "foundation/forward.hpp"
#include "game/events/rushes/data/weekly_event_data.hpp"
#include "kernel/injection/injected.hpp"

/// The records of weekly events, which all worlds share. Nothing here fires a signal or saves.
namespace ladle::world::inline controllers {

class IWeeklyEventsController {
 public:
  virtual ~IWeeklyEventsController() = default;
  virtual void AddEventData(WeeklyEventType type) = 0;
  virtual const Records<PersistentWeeklyEventData>& GetAllEventDatas() const = 0;
};

using Thresholds = std::span<const EventThreshold>;

struct CurrentThreshold {
  int index = 0;  // how many are reached; but the last one's in the call that reaches it
  bool isNewlyReached = false, isCompletedNow = false;
  bool operator==(const CurrentThreshold&) const = default;
};

/// A rush without a record is an error in the log, and has nothing.
class IWeeklyRushEventsController {
 public:
  virtual ~IWeeklyRushEventsController() = default;

  /// The first that is started, if any.
  virtual std::optional<WeeklyEventType> GetWeeklyEventType() const = 0;
  virtual bool IsStarted(WeeklyEventType type) const = 0;
  /// A rush that ends with rewards waiting owes them from then on.
  virtual void SetStarted(WeeklyEventType type, bool value) = 0;
  /// Starts a run again where it has ended. What it owed then must have been paid, and counts as collected.
  virtual void Reopen(WeeklyEventType type) = 0;
  virtual bool IsAttended(WeeklyEventType type) const = 0;
  virtual void SetAttended(WeeklyEventType type, bool value) = 0;

  /// True when that has reached the last goal, at which the score stays.
  virtual bool IncreaseScore(WeeklyEventType type, Thresholds thresholds, int increase) = 0;
  virtual int GetScore(WeeklyEventType type) const = 0;
  /// Lets the rewards of all goals that are reached wait to be collected.
  virtual CurrentThreshold GetCurrentThreshold(WeeklyEventType type, Thresholds thresholds) = 0;
  virtual bool IsEventComplete(WeeklyEventType type) const = 0;

  virtual std::vector<int> GetRewardStates(WeeklyEventType type) const = 0;
  /// Marks one that waits as collected, and answers whether all are.
  virtual bool SetRewardState(WeeklyEventType type, int index) = 0;
  virtual bool HasClaimableReward(WeeklyEventType type) const = 0;
  virtual bool OwesRewards(WeeklyEventType type) const = 0;
  /// Their states stay as the rush has left them.
  virtual void SetOwedRewardsPaid(WeeklyEventType type) = 0;

  /// Clears all but whether it is started.
  virtual void RefreshPersistentData(WeeklyEventType type) = 0;
};

class WeeklyEventsController final : public IWeeklyEventsController {
 public:
  INJECTED(WeeklyEventsController, (PersistentUniverseStateData & state)) : records_(state.persistentWeeklyEventData) {}
  void AddEventData(WeeklyEventType type) override;
  const Records<PersistentWeeklyEventData>& GetAllEventDatas() const override { return records_; }

 private:
  Records<PersistentWeeklyEventData>& records_;
};

class WeeklyRushEventsController final : public IWeeklyRushEventsController {
 public:
  INJECTED(WeeklyRushEventsController, (PersistentUniverseStateData & state, zeph::IZephLogger& logger))
      : records_(state.persistentWeeklyEventData), logger_(logger) {}

  std::optional<WeeklyEventType> GetWeeklyEventType() const override;
  bool IsStarted(WeeklyEventType type) const override { return Record(type, "IsStarted")->started; }
  void SetStarted(WeeklyEventType type, bool value) override;
  void Reopen(WeeklyEventType type) override;
  bool IsAttended(WeeklyEventType type) const override { return Record(type, "IsAttended")->isAttended; }
  void SetAttended(WeeklyEventType type, bool value) override { Record(type, "SetAttended")->isAttended = value; }
  bool IncreaseScore(WeeklyEventType type, Thresholds thresholds, int increase) override;
  int GetScore(WeeklyEventType type) const override { return Record(type, "GetScore")->score; }
  CurrentThreshold GetCurrentThreshold(WeeklyEventType type, Thresholds thresholds) override;
  bool IsEventComplete(WeeklyEventType type) const override { return Record(type, "IsEventComplete")->eventComplete; }
  std::vector<int> GetRewardStates(WeeklyEventType type) const override;
  bool SetRewardState(WeeklyEventType type, int index) override;
  bool HasClaimableReward(WeeklyEventType type) const override;
  bool HasClaimedAllRewards(WeeklyEventType type) const;
  bool OwesRewards(WeeklyEventType type) const override;
  void SetOwedRewardsPaid(WeeklyEventType type) override { Record(type, "SetOwedRewardsPaid")->shouldClaim = false; }
  void RefreshPersistentData(WeeklyEventType type) override;

 private:
  /// An empty one that nobody keeps, where there is none.
  std::shared_ptr<PersistentWeeklyEventData> Record(WeeklyEventType type, const char* operation) const;
  void ReportMissing(WeeklyEventType type, const char* operation) const;

  Records<PersistentWeeklyEventData>& records_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline controllers
