/*
 * Turns a moment into its saved text and back. The text is all that is stored, so DateTime()
 * parses it at each call.
 */
#include "game/data/values/time_stamp.hpp"

#include <stdexcept>

#include "kernel/text.hpp"

namespace ladle::inline data {

FIELDS(TimeStamp, savedString)

TimeStamp::TimeStamp(Utc moment) : savedString(dateText(moment)) {}

Utc TimeStamp::DateTime() const {
  auto moment = parseDate(savedString.empty() ? "01/01/0001" : savedString);
  if (!moment) throw std::invalid_argument("\"" + savedString + "\" is no date");
  return *moment;
}

}  // namespace ladle::inline data
