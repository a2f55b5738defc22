/*
 * Passes the start and end of weekly events on to the rush or the weekend offer they concern. A
 * start first makes sure that the type has a record, and an end for a type without one is only
 * logged. Rushes hear of both, the weekend only of its start, which is held back until somebody
 * listens.
 */
#include "game/events/rushes/weekly_events_accessor.hpp"

#include "foundation/logging/logger.hpp"
#include "game/events/rushes/rush_accessors.hpp"
#include "game/events/rushes/weekly_events_controllers.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline accessors {

void WeeklyOfferEventAccessor::OnEventStarted(WeeklyEventAsset eventData) {
  // Only one unheard start is kept, so a later one replaces it.
  if (started_.isEmpty())
    unheard_ = std::move(eventData);
  else
    started_(*eventData);
}

Subscription WeeklyOfferEventAccessor::RegisterToEventStart(std::function<void(const WeeklyEventData&)> listener) {
  // Emptied before the listener is called, so a held start is told once. The listener is added
  // only afterwards.
  if (auto eventData = std::exchange(unheard_, nullptr)) listener(*eventData);
  return started_.add(std::move(listener));
}

// Rush() uses the type's number as an index into rushes_, so the accessors must stand in the order
// of the enum.
WeeklyEventsAccessor::WeeklyEventsAccessor(CustomerRushEventAccessor& customers, CutRushEventAccessor& cuts,
                                           CookRushEventAccessor& dishes, WeeklyOfferEventAccessor& weekend,
                                           IWeeklyEventsController& controller, zeph::IZephLogger& logger)
    : rushes_{&customers, &cuts, &dishes}, weekend_(weekend), controller_(controller), logger_(logger) {}

void WeeklyEventsAccessor::StateChanged(WeeklyEventAsset eventData, bool isStarted) {
  isStarted ? StateStarted(std::move(eventData)) : StateEnded(std::move(eventData));
}

void WeeklyEventsAccessor::StateStarted(WeeklyEventAsset eventData) {
  const WeeklyEventType type = eventData->event.eventType;
  // Must come before the event is passed on, since the rushes' controller finds no score or
  // rewards without a record.
  if (!controller_.GetAllEventDatas().Find(type)) controller_.AddEventData(type);
  if (eventData->event.IsRushEvent())
    Rush(type).OnEventStarted(eventData);
  else
    weekend_.OnEventStarted(eventData);
}

void WeeklyEventsAccessor::StateEnded(WeeklyEventAsset eventData) {
  const WeeklyEventType type = eventData->event.eventType;
  if (!controller_.GetAllEventDatas().Find(type))
    logger_.E("WeeklyEventsAccessor StateEnded() couldn't find required weekly event data. Event type: " +
              toText(int(type)));
  else if (eventData->event.IsRushEvent())
    Rush(type).OnEventEnded(eventData);
}

}  // namespace ladle::world::inline accessors
