#pragma once
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/economy/service/customer_satisfaction_system.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Which of the ranges that end at these thresholds a satisfaction lies in; above them all, the last.
std::size_t SatisfactionRangeOf(const std::vector<float>& thresholds, float satisfaction);
/// In whole percent, halves to the even one.
int RoundedPercent(float share);
/// A satisfaction as the player reads it: within the percentages by which its range is called.
int SatisfactionPercent(const std::vector<float>& thresholds, float satisfaction);
/// The percentages by which a range is called: the end of the first ("30"), the beginning of the last ("70"), and both
/// of those between them ("31-69").
std::string SatisfactionRangeText(const std::vector<float>& thresholds, std::size_t range);

/// Explains how fast guests come at which satisfaction. Its children are the rows, lowest first, each with the labels
/// Range and Pace; those that the world has no range for are switched off.
class SatisfactionRanges final : public Component {
 public:
  void Fill();
  /// Switches on the child Current of this row alone.
  void Mark(std::size_t range);

 private:
  DESCRIBED(SatisfactionRanges);
  std::string explanationLow_, explanationMiddle_, explanationHigh_;
  const CustomerSatisfactionSystem* system_ = nullptr;
  WANTS(SatisfactionRanges, system_);
};

}  // namespace ladle::world::inline ui
