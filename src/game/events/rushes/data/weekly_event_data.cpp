/*
 * Lists the fields by which weekly events and their files are described.
 */
#include "game/events/rushes/data/weekly_event_data.hpp"

#include "kernel/class.hpp"

namespace ladle::inline data {

FIELDS(WeeklyEvent, eventType, goalType, thresholds, buttonPrefabAddress, offerID)
FIELDS(WeeklyEventData, name, event)

}  // namespace ladle::inline data
