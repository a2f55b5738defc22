/*
 * Turns satisfaction thresholds into whole percentages that do not overlap, and fills the rows
 * that explain them. The range index links everything: SatisfactionRangeOf finds it, the texts are
 * built from it, and Fill and Mark use it as the index of a child row. At least one threshold is
 * needed wherever percentages are worked out.
 */
#include "game/screens/popups/satisfaction_ranges.hpp"

#include <algorithm>
#include <cmath>

#include "engine/scene/need.hpp"
#include "engine/ui/graphics/label.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(SatisfactionRanges, explanationLow_, explanationMiddle_, explanationHigh_)

std::size_t SatisfactionRangeOf(const std::vector<float>& thresholds, float satisfaction) {
  // The last threshold is not compared, so anything above the one before it lands in the last
  // range. With 0.3, 0.7 and 1, 0.3 gives range 0 and 0.71 gives range 2.
  std::size_t range = 0;
  while (range + 1 < thresholds.size() && thresholds[range] < satisfaction) ++range;
  return range;
}

int RoundedPercent(float share) {
  return int(std::nearbyint(share * 100));
}

/// The first and the last whole percentage of a range. A threshold belongs to the range below it, only the last range
/// begins with its own.
static std::pair<int, int> PercentagesOf(const std::vector<float>& thresholds, std::size_t range) {
  // With 0.3, 0.7 and 1, the ranges become 0 to 30, 31 to 69 and 70 to 100.
  const std::size_t last = thresholds.size() - 1;
  return {range == 0 ? 0 : RoundedPercent(thresholds.at(range - 1)) + (range < last),
          range == last ? 100 : RoundedPercent(thresholds.at(range)) - (range + 1 == last)};
}

int SatisfactionPercent(const std::vector<float>& thresholds, float satisfaction) {
  const auto [first, last] = PercentagesOf(thresholds, SatisfactionRangeOf(thresholds, satisfaction));
  // Cutting off decimals can leave the range: 0.305 lies in the second of those but gives 30,
  // which is raised to 31. If a narrow range has first above last, last wins, where std::clamp
  // would be undefined.
  return std::min(std::max(int(satisfaction * 100), first), last);
}

std::string SatisfactionRangeText(const std::vector<float>& thresholds, std::size_t range) {
  const auto [first, last] = PercentagesOf(thresholds, range);
  if (range == 0) return toText(last);
  return range + 1 == thresholds.size() ? toText(first) : toText(first) + "–" + toText(last);
}

void SatisfactionRanges::Fill() {
  std::vector<float> thresholds = system_->GetThresholds(), values = system_->GetValues();
  for (std::size_t i = 0; i < object().children().size(); ++i) {
    Object& row = *object().children()[i];
    row.setActive(i < thresholds.size());
    if (i >= thresholds.size()) continue;
    // With a single threshold the low text wins, as it is tested first.
    const std::string& key = i == 0                      ? explanationLow_
                             : i + 1 < thresholds.size() ? explanationMiddle_
                                                         : explanationHigh_;
    need<Label>(row, "Range").setKey(key, {{"amount", SatisfactionRangeText(thresholds, i)}});
    need<Label>(row, "Pace").setArguments({{"value", toText(values.at(i))}});
  }
}

void SatisfactionRanges::Mark(std::size_t range) {
  for (std::size_t i = 0; i < object().children().size(); ++i)
    Ref(object().children()[i]->find("Current"))->setActive(i == range);
}

}  // namespace ladle::world::inline ui
