#include "game/production/street/sensored_door.hpp"

#include "engine/motion/object_tweens.hpp"
#include "kernel/contains.hpp"

namespace ladle::world {

FIELDS(SensoredDoor, leftDoorTransform_, rightDoorTransform_, openingDuration_, delayBeforeClosing_, tags_)

void SensoredDoor::entered(BoxCollider& other) {
  if (contains(tags_, other.object().tag())) StartOpeningSequence();
}

Tween SensoredDoor::Swing(Object& leaf, float yaw) const {
  return turnLocalTo(leaf, {0, yaw, 0}, openingDuration_).ease(Ease::OutBack);
}

void SensoredDoor::StartOpeningSequence() {
  if (decorations_ && decorations_->Visibility()) return;
  openSequence_.kill();
  openSequence_ = Sequence(*this)
                      .append(Swing(*leftDoorTransform_, -90))
                      .join(Swing(*rightDoorTransform_, 90))
                      .wait(delayBeforeClosing_)
                      .append(Swing(*leftDoorTransform_, 0))
                      .join(Swing(*rightDoorTransform_, 0))
                      .play(scene());
}

}  // namespace ladle::world
