#pragma once
#include <compare>
#include <string>
#include <string_view>

#include "kernel/describe.hpp"

namespace ladle::world::inline game_time {

/// A time of day in the restaurant, to the minute. After the last one comes the first: 23:59 + 00:02 is 00:01, and any
/// numbers of hours and minutes make one. In data it is "07:30".
class GameTime {
 public:
  static constexpr int minutesOfDay = 24 * 60;

  constexpr GameTime(int hours = 0, int minutes = 0)
      : total_(((hours % 24 * 60 + minutes) % minutesOfDay + minutesOfDay) % minutesOfDay) {}
  static GameTime parse(std::string_view text);
  std::string text() const;

  constexpr int hours() const { return total_ / 60; }
  constexpr int minutes() const { return total_ % 60; }
  constexpr int TotalMinutes() const { return total_; }

  constexpr GameTime AddMinute() const { return {0, total_ + 1}; }
  constexpr GameTime operator-() const { return {0, -total_}; }
  constexpr GameTime operator+(GameTime other) const { return {0, total_ + other.total_}; }
  constexpr GameTime operator-(GameTime other) const { return {0, total_ - other.total_}; }
  constexpr auto operator<=>(const GameTime&) const = default;

  /// From one time forward to the other, over midnight where need be; both ends count.
  static constexpr bool IsInBetween(GameTime time, GameTime floor, GameTime ceil) {
    return (time - floor).total_ <= (ceil - floor).total_;
  }
  /// What part of the way it is, from 0 to 1. Also 0 when it does not lie between them.
  static constexpr float Normalize(GameTime floor, GameTime ceil, GameTime time) {
    if (floor == ceil || !IsInBetween(time, floor, ceil)) return 0;
    return float((time - floor).total_) / float((ceil - floor).total_);
  }

 private:
  int total_;
};

}  // namespace ladle::world::inline game_time
