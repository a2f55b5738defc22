#pragma once
#include <chrono>
#include <string>
#include <string_view>

#include "kernel/describe.hpp"

namespace ladle::zeph::inline utility {

/// A length of time as data holds it: the sum of four whole numbers, none of which has to stay within its usual range.
struct SerializableTimespan {
  int days = 0, hours = 0, minutes = 0, seconds = 0;

  SerializableTimespan() = default;
  SerializableTimespan(int days, int hours, int minutes, int seconds)
      : days(days), hours(hours), minutes(minutes), seconds(seconds) {}
  /// Without the fraction of a second.
  SerializableTimespan(std::chrono::microseconds span);

  std::chrono::seconds ToTimeSpan() const;
  operator std::chrono::microseconds() const { return ToTimeSpan(); }
  /// True for what needs no waiting at all.
  bool LessThanAFrame() const { return ToTimeSpan() <= std::chrono::milliseconds(30); }

  DESCRIBED(SerializableTimespan);
};

/// Short texts such as "1d 2h 5s". Fractions of a second do not show, and a time of zero has no text.
namespace TimeSpanToStringConverter {

/// Those left empty are "s", "m", "h" and "d".
struct Suffixes {
  std::string_view seconds{}, minutes{}, hours{}, days{};
};

/// All units that are not zero: "1d 5m 3s".
std::string ConvertToString(std::chrono::microseconds span, const Suffixes& suffixes = {});
/// The same, but only from the `countLimit` units that begin with the largest one, zero or not: "1d 5m" for three.
std::string ConvertToStringLimited(std::chrono::microseconds span, int countLimit, const Suffixes& suffixes = {});
/// `countLimit` units from the largest one on, at least one, with two digits each: "01d 00h 05m".
std::string ConvertToStringAnchoredToMax(std::chrono::microseconds span, int countLimit, const Suffixes& suffixes = {});
/// The largest unit that is not zero: 4 for days, 1 for seconds, 0 for none.
int GetTimeSpanDigitCount(std::chrono::microseconds span);

}  // namespace TimeSpanToStringConverter

}  // namespace ladle::zeph::inline utility
