#pragma once
#include "foundation/forward.hpp"
#include "game/events/rushes/event_rush_accessor.hpp"
#include "kernel/injection/injected.hpp"

namespace ladle::world::inline controllers {
class IWeeklyEventsController;
}

namespace ladle::world::inline accessors {

class CookRushEventAccessor;
class CustomerRushEventAccessor;
class CutRushEventAccessor;

class IOfferEventAccessor {
 public:
  virtual ~IOfferEventAccessor() = default;
  virtual void OnEventStarted(WeeklyEventAsset eventData) = 0;
  /// The first listener also hears of a start that came before him.
  virtual Subscription RegisterToEventStart(std::function<void(const WeeklyEventData&)> listener) = 0;
};

/// Tells that the weekend has begun. Its offer ends by itself.
class WeeklyOfferEventAccessor final : public IOfferEventAccessor {
 public:
  void OnEventStarted(WeeklyEventAsset eventData) override;
  Subscription RegisterToEventStart(std::function<void(const WeeklyEventData&)> listener) override;

 private:
  Event<const WeeklyEventData&> started_;
  WeeklyEventAsset unheard_;
};

/// Hands what the calendar's graphs say to the event that it is about.
class WeeklyEventsAccessor final {
 public:
  static constexpr WeeklyEventType Rushes[] = {WeeklyEventType::CustomerRush, WeeklyEventType::CutRush,
                                               WeeklyEventType::CookRush};

  INJECTED(WeeklyEventsAccessor,
           (CustomerRushEventAccessor & customers, CutRushEventAccessor& cuts, CookRushEventAccessor& dishes,
            WeeklyOfferEventAccessor& weekend, IWeeklyEventsController& controller, zeph::IZephLogger& logger));

  void StateChanged(WeeklyEventAsset eventData, bool isStarted);
  /// Throws for an event that is no rush.
  IEventRushAccessor& Rush(WeeklyEventType type) const { return *rushes_.at(std::size_t(type)); }

 private:
  void StateStarted(WeeklyEventAsset eventData);
  void StateEnded(WeeklyEventAsset eventData);

  std::array<IEventRushAccessor*, std::size(Rushes)> rushes_;
  WeeklyOfferEventAccessor& weekend_;
  IWeeklyEventsController& controller_;
  zeph::IZephLogger& logger_;
};

}  // namespace ladle::world::inline accessors
