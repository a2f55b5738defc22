#pragma once
#include <utility>

#include "game/world_core/interfaces/timeline.hpp"

namespace ladle::world::inline ui {

/// For a screen that covers the restaurant: while it is open, the offers of boosts do not run out behind it.
/// The timeline counts stops, and a screen may be opened or closed twice in a row; this stops and resumes it once.
class RestaurantCover {
 public:
  RestaurantCover() = default;
  explicit RestaurantCover(ITimeline& timeline) : timeline_(&timeline) {}

  bool IsOpen() const { return isOpen_; }
  void Open() {
    if (!std::exchange(isOpen_, true)) timeline_->StopTimeline(TimerStopPurpose::BoostPopupOpen);
  }
  void Close() {
    if (std::exchange(isOpen_, false)) timeline_->ResumeTimeline(TimerStopPurpose::BoostPopupOpen);
  }

 private:
  ITimeline* timeline_ = nullptr;
  bool isOpen_ = false;
};

}  // namespace ladle::world::inline ui
