#pragma once
#include <compare>
#include <string>

#include "kernel/clock.hpp"
#include "kernel/describe.hpp"

namespace ladle::inline data {

/// A moment as saves keep it: universal time, "07/15/2023 14:03:09". Stamps compare as the texts that they are, the
/// month first. Where it matters what was earlier, compare their DateTime().
struct TimeStamp {
  std::string savedString;

  TimeStamp() = default;
  TimeStamp(Utc moment);
  /// Without a text it is the beginning of the year 1. Throws std::invalid_argument when the text is no date.
  Utc DateTime() const;

  auto operator<=>(const TimeStamp&) const = default;
  DESCRIBED(TimeStamp);
};

}  // namespace ladle::inline data
