#pragma once
#include <span>

#include "game/data/forward.hpp"

namespace ladle::world::inline systems {

/// How full the bars of a rush are. `current` is the number of goals that the score has reached.
struct WeeklyEventsThresholdSystem {
  /// Of the whole bar, of which each goal has a third.
  static int CalculateFillbarPercent(std::span<const EventThreshold> thresholds, int current, int score);
  /// Of the way from the last goal to the next.
  static int CalculateThresholdsPercent(std::span<const EventThreshold> thresholds, int current, int score);
};

}  // namespace ladle::world::inline systems
