/*
 * Splits a length of time into days, hours, minutes and seconds and writes them as short text. The
 * converter functions take microseconds, which unitsOf turns into an array, largest unit first,
 * through the implicit SerializableTimespan constructor. Positions in that array then decide which
 * units are written, and add appends them one by one.
 */
#include "foundation/numbers/time_span.hpp"

#include <algorithm>
#include <array>

#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::zeph::inline utility {

CLASS_SPACE("Utility")

using namespace std::chrono;

FIELDS(SerializableTimespan, days, hours, minutes, seconds)

SerializableTimespan::SerializableTimespan(microseconds span) {
  auto whole = duration_cast<std::chrono::seconds>(span).count();
  days = saturate<int>(whole / 86400);
  hours = static_cast<int>(whole / 3600 % 24);
  minutes = static_cast<int>(whole / 60 % 60);
  seconds = static_cast<int>(whole % 60);
}

seconds SerializableTimespan::ToTimeSpan() const {
  // The fields hide the chrono types of the same names in here, so these have to be qualified in
  // full.
  return std::chrono::days(days) + std::chrono::hours(hours) + std::chrono::minutes(minutes) +
         std::chrono::seconds(seconds);
}

namespace TimeSpanToStringConverter {

namespace {

/// Days, hours, minutes and seconds.
using Units = std::array<int, 4>;

Units unitsOf(const SerializableTimespan& span) {
  return {span.days, span.hours, span.minutes, span.seconds};
}
bool isShown(int count) {
  return count != 0;
}

void add(std::string& text, const Units& units, std::size_t unit, std::size_t digits, const Suffixes& suffixes) {
  const std::string_view given[] = {suffixes.days, suffixes.hours, suffixes.minutes, suffixes.seconds};
  std::string number = toText(units[unit]);
  if (!text.empty()) text += ' ';
  // The minimum keeps the unsigned subtraction from wrapping when the number is longer than
  // `digits`, as 100 days are with two digits.
  text.append(digits - std::min(digits, number.size()), '0');
  text += number;
  text += given[unit].empty() ? std::string_view("dhms").substr(unit, 1) : given[unit];
}

}  // namespace

std::string ConvertToString(microseconds span, const Suffixes& suffixes) {
  return ConvertToStringLimited(span, 4, suffixes);
}

std::string ConvertToStringLimited(microseconds span, int countLimit, const Suffixes& suffixes) {
  Units units = unitsOf(span);
  // The position behind the last unit allowed. For 2h 0m 5s and a limit of 2 it is 4 - 3 + 2 = 3:
  // the zero minutes use up a place, and the text is "2h".
  int end = 4 - GetTimeSpanDigitCount(span) + std::clamp(countLimit, 0, 4);
  std::string text;
  for (int unit = 0; unit < std::min(end, 4); ++unit)
    if (isShown(units[unit])) add(text, units, unit, 1, suffixes);
  return text;
}

std::string ConvertToStringAnchoredToMax(microseconds span, int countLimit, const Suffixes& suffixes) {
  Units units = unitsOf(span);
  auto first = std::find_if(units.begin(), units.end(), isShown) - units.begin();
  // For a time of zero `first` is already 4, so the loop does not run and the text stays empty.
  auto end = std::min<std::ptrdiff_t>(4, first + std::clamp(countLimit, 1, 4));
  std::string text;
  for (auto unit = first; unit < end; ++unit) add(text, units, unit, 2, suffixes);
  return text;
}

int GetTimeSpanDigitCount(microseconds span) {
  Units units = unitsOf(span);
  return static_cast<int>(units.end() - std::find_if(units.begin(), units.end(), [](int count) { return count > 0; }));
}

}  // namespace TimeSpanToStringConverter

}  // namespace ladle::zeph::inline utility
