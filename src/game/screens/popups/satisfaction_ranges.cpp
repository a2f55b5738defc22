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
  std::size_t range = 0;
  while (range + 1 < thresholds.size() && thresholds[range] < satisfaction) ++range;
  return range;
}

int RoundedPercent(float share) {
  return int(std::nearbyint(share * 100));
}

int SatisfactionPercent(const std::vector<float>& thresholds, float satisfaction) {
  const std::size_t range = SatisfactionRangeOf(thresholds, satisfaction), last = thresholds.size() - 1;
  int percent = int(satisfaction * 100);
  if (range > 0) percent = std::max(percent, RoundedPercent(thresholds[range - 1]) + (range < last));
  if (range + 1 == last) percent = std::min(percent, RoundedPercent(thresholds[range]) - 1);
  return percent;
}

std::string SatisfactionRangeText(const std::vector<float>& thresholds, std::size_t range) {
  int end = RoundedPercent(thresholds.at(range));
  if (range == 0) return toText(end);
  int beginning = RoundedPercent(thresholds[range - 1]);
  if (range + 1 == thresholds.size()) return toText(beginning);
  bool isBeforeLast = range + 2 == thresholds.size();
  return toText(beginning + 1) + "–" + toText(isBeforeLast ? end - 1 : end);
}

void SatisfactionRanges::Fill() {
  std::vector<float> thresholds = system_->GetThresholds(), values = system_->GetValues();
  for (std::size_t i = 0; i < object().children().size(); ++i) {
    Object& row = *object().children()[i];
    row.setActive(i < thresholds.size());
    if (i >= thresholds.size()) continue;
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
