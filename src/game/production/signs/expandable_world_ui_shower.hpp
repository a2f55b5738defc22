#pragma once
#include <string_view>

#include "game/world_core/interfaces/timeline.hpp"
#include "game/world_core/taps/clickable.hpp"

namespace ladle::world {

/// A sign that tells more when it is tapped: until the next tap, or for eight seconds in which the player is here.
class ExpandableWorldUIShower : public ClickableMono {
 protected:
  DESCRIBED(ExpandableWorldUIShower);
  void OnObjectClicked() override;
  virtual void OnExpand() {}
  /// `closeType` is "Self" or "Time".
  virtual void OnShrink(std::string_view closeType) { (void)closeType; }
  /// Nothing happens unless it is expanded.
  void Shrink();

 private:
  void OnExpandTimedOut();

  ITimeline* timeline_ = nullptr;
  int timelineEventId_ = 0;
  bool expanded_ = false;
  WANTS(ExpandableWorldUIShower, timeline_);
};

}  // namespace ladle::world
