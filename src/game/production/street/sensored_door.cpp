#include "game/production/street/sensored_door.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/scene.hpp"
#include "engine/world/crowd.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

FIELDS(SensoredDoor, leftDoorTransform_, rightDoorTransform_, openingDuration_, delayBeforeClosing_, reach_)

Task<> SensoredDoor::Watch() {
  constexpr float pause = 0.1f;
  while (true) {
    co_await seconds(pause);
    if (scene().part<Crowd>().isAnybodyNear(object().position(), reach_)) StartOpeningSequence();
    if (openFor_ <= 0) continue;
    openFor_ -= pause;
    if (openFor_ <= 0) Swing(0);
  }
}

void SensoredDoor::StartOpeningSequence() {
  if (decorations_ && decorations_->Visibility()) return;
  if (std::exchange(openFor_, openingDuration_ + delayBeforeClosing_) <= 0) Swing(90);
}

void SensoredDoor::Swing(float yaw) {
  openSequence_.kill();
  openSequence_ = Sequence(*this)
                      .append(turnLocalTo(*leftDoorTransform_, {0, -yaw, 0}, openingDuration_).ease(Ease::OutBack))
                      .join(turnLocalTo(*rightDoorTransform_, {0, yaw, 0}, openingDuration_).ease(Ease::OutBack))
                      .play(scene());
}

}  // namespace ladle::world
