#pragma once
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

/// Repeats, ever faster, while a finger rests on the Button beside it. It waits a moment first, so that a finger that
/// has come to scroll does nothing.
class HoldRepeater final : public Component {
 public:
  Event<>& Repeated() { return repeated_; }
  /// In this hold. The button still clicks when the finger leaves; its owner passes over that click then.
  bool HasRepeated() const { return hasRepeated_; }
  /// Until the next finger.
  void Stop() { holding_.cancel(); }

 private:
  DESCRIBED(HoldRepeater);
  void created() override;
  void disabled() override { OnHeld(false); }
  void OnHeld(bool isHeld);
  Task<> Repeat(CancelToken token);

  float delay_ = 0.35f, period_ = 0.24f, shortestPeriod_ = 0.08f;
  float quickening_ = 0.82f;  // each period is this share of the one before

  bool hasRepeated_ = false;
  CancelSource holding_;
  Subscription listening_;
  Event<> repeated_;
};

}  // namespace ladle::world::inline ui
