#include "game/production/signs/expandable_world_ui_shower.hpp"

namespace ladle::world {

FIELDS_OF(ExpandableWorldUIShower, ClickableMono)

void ExpandableWorldUIShower::OnObjectClicked() {
  if (expanded_) return Shrink();
  expanded_ = true;
  constexpr float expandTimeoutTime = 8;
  auto timedOut = [sign = Ref<ExpandableWorldUIShower>(this)] {
    if (sign) sign->OnExpandTimedOut();
  };
  timelineEventId_ = timeline_->AddEvent(expandTimeoutTime, false, timedOut, {TimerStopPurpose::OnPause});
  OnExpand();
}

void ExpandableWorldUIShower::Shrink() {
  if (!std::exchange(expanded_, false)) return;
  if (timeline_->EventIdExists(timelineEventId_)) timeline_->RemoveEvent(timelineEventId_);
  OnShrink("Self");
}

void ExpandableWorldUIShower::OnExpandTimedOut() {
  expanded_ = false;
  OnShrink("Time");
}

}  // namespace ladle::world
