/*
 * Turns a score into percentages for two bars, one for the whole way and one for the step to the
 * next goal. In both, current is the number of goals already reached.
 */
#include "game/events/rushes/threshold_system.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline systems {

static float ShareOfStep(std::span<const EventThreshold> thresholds, int current, int score) {
  const int goal = thresholds[current].goalValue, previous = current > 0 ? thresholds[current - 1].goalValue : 0;
  // With goals 10 and 30, a score of 20 gives 10 / 20 = 0.5. A step without width counts as full,
  // which avoids dividing by zero.
  return goal > previous ? float(score - previous) / float(goal - previous) : 1;
}

int WeeklyEventsThresholdSystem::CalculateFillbarPercent(std::span<const EventThreshold> thresholds, int current,
                                                         int score) {
  if (current >= std::ssize(thresholds)) return 100;
  constexpr float third = 33.333332f;
  // Each goal takes a third of the bar, however far apart the goals are.
  const float from = float(current) * third, to = float(current + 1) * third;
  const float within = (to - from) * ShareOfStep(thresholds, current, score);
  return saturate<int>(from + within);
}

int WeeklyEventsThresholdSystem::CalculateThresholdsPercent(std::span<const EventThreshold> thresholds, int current,
                                                            int score) {
  if (current >= std::ssize(thresholds)) return 100;
  return saturate<int>(ShareOfStep(thresholds, current, score) * 100);
}

}  // namespace ladle::world::inline systems
