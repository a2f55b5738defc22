#pragma once
#include <functional>
#include <memory>
#include <string>

#include "flow/interfaces/persistent_data_store_controller.hpp"
#include "game/data/forward.hpp"
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/persistent_timeline.hpp"
#include "kernel/clock.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/factory.hpp"
#include "kernel/injection/injected.hpp"

/// Guests pay double while one timer runs, which all worlds share and which goes on while the game is closed.
namespace ladle::world {

inline namespace controllers {

class IRevenueBoostController {
 public:
  virtual ~IRevenueBoostController() = default;
  /// By what an offer brings. A running timer is filled up to the maximum at most, and never shortened.
  virtual void IncreaseRevenueDurationFromBoost() = 0;
  virtual void IncreaseRevenueDurationWithoutLimit(float hours) = 0;
  static std::string EventIdentifier() { return "REVENUE"; }
};

class RevenueBoostController final : public IRevenueBoostController,
                                     public IPersistentEventRealizer,
                                     public IInitializable,
                                     public IDisposable {
 public:
  INJECTED(RevenueBoostController,
           (const EconomicData& economicData, const PersistentUniverseStateData& universeState,
            zeph::IPersistentDataStoreController& store, const Clock& clock, IPersistentTimelineEventManager& timers,
            IPersistentTimelineEventManipulator& manipulator, IPersistentTimelineRealizationRegistry& registry,
            SignalBus& signals));

  void IncreaseRevenueDurationFromBoost() override;
  void IncreaseRevenueDurationWithoutLimit(float hours) override;

  void Initialize() override { registry_.RegisterListener(*this); }
  void Dispose() override { registry_.UnregisterListener(*this); }
  /// Notes when it ran, for the restaurants that the player has left.
  bool RealizeEvent(const EventInfo& info) override;

 private:
  void Increase(std::chrono::seconds time);

  const BoostsEconomicData& data_;
  const PersistentUniverseStateData& universeState_;
  zeph::IPersistentDataStoreController& store_;
  const Clock& clock_;
  IPersistentTimelineEventManager& timers_;
  IPersistentTimelineEventManipulator& manipulator_;
  IPersistentTimelineRealizationRegistry& registry_;
  SignalBus& signals_;
};

}  // namespace controllers

inline namespace accessors {

class RevenueBoostAccessor final {
 public:
  INJECTED(RevenueBoostAccessor, (const EconomicData& economicData, const PersistentUniverseStateData& universeState,
                                  const zeph::IPersistentDataStoreController& store,
                                  Lazy<IRevenueBoostController> controller, SignalBus& signals));

  // As of the last tick; there are two a second
  bool IsActive() const { return remainingTime_ > std::chrono::seconds(1); }
  Utc::duration RemainingTime() const { return remainingTime_; }
  /// Also while it is not active.
  int RevenueCoeff() const { return 2; }

  // Minutes
  float MaxDuration() const;
  float DurationIncrease() const;

  void AddDurationToRevenueFromBoost() { controller_->IncreaseRevenueDurationFromBoost(); }
  void AddDurationToRevenueWithDuration(float hours) { controller_->IncreaseRevenueDurationWithoutLimit(hours); }

  // As the save has it
  std::string RevenueEventIdentifier() const { return IRevenueBoostController::EventIdentifier(); }
  bool HasRevenueEventInData() const;
  /// The beginning of the year 1 when there is none.
  Utc GetInvocationTimeOfRevenueEvent() const;
  /// For how long it ran between these two, of the last week.
  Utc::duration TimeWithin(Utc from, Utc to) const;

  /// Calls back at once, and at each tick.
  Subscription RegisterToRemainingTimeChange(std::function<void(Utc::duration)> callback);
  Subscription RegisterToActiveStatusChanged(std::function<void()> callback);
  Subscription RegisterToRevenueBoostUsedEvent(std::function<void()> callback);

  /// For the system.
  void OnRemainingTimeChanged(Utc::duration remainingTime);

 private:
  const BoostsEconomicData& data_;
  const PersistentUniverseStateData& universeState_;
  const zeph::IPersistentDataStoreController& store_;
  Lazy<IRevenueBoostController> controller_;
  SignalBus& signals_;
  Utc::duration remainingTime_{};
  Event<Utc::duration> remainingTimeChanged_;
  Event<> activeStatusChanged_;
};

}  // namespace accessors

inline namespace systems {

/// Tells the accessor how the timer stands, from the world's load on.
class RevenueBoostSystem final : public IInitializable, public IDisposable {
 public:
  INJECTED(RevenueBoostSystem,
           (RevenueBoostAccessor & accessor, TimelineEventSystem::ITimelineEventTrackerHandler& trackers,
            universe::IWorldManager& world))
      : accessor_(accessor), trackers_(trackers), world_(world) {}

  void Initialize() override;
  void Dispose() override;

 private:
  void Follow();

  RevenueBoostAccessor& accessor_;
  TimelineEventSystem::ITimelineEventTrackerHandler& trackers_;
  universe::IWorldManager& world_;
  Subscriptions listening_;
  Subscription counting_;
};

}  // namespace systems

}  // namespace ladle::world
