#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/forward.hpp"
#include "kernel/lifetime.hpp"

namespace ladle::world::inline ui {

/// A face that follows the guests' satisfaction at its leisure, and starts when it becomes another.
class SatisfactionFace {
 public:
  /// The icon for up to each threshold, the lowest first. The last one stands for all that is above, too.
  using Emojis = std::vector<std::pair<float, std::string>>;

  /// Shows this value at once.
  void Begin(ImageView& image, Emojis emojis, float value);
  void SetTarget(float value) { targetValue_ = value; }
  /// For its owner's update(). False while it rests.
  bool Advance();

  float CurrentValue() const { return currentValue_; }
  float TargetValue() const { return targetValue_; }
  const Emojis& GetEmojis() const { return emojis_; }

 private:
  /// Whether that is another.
  bool ShowEmoji();

  Ref<ImageView> image_;
  Emojis emojis_;
  float currentValue_ = 0, targetValue_ = 0, valueVelocity_ = 0;
};

}  // namespace ladle::world::inline ui
