#include "engine/motion/object_tweens.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/world/crowd.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {

/// Two leaves in a wall along x, which swing open for whoever comes near, and close a while after the last has gone.
/// They stay shut while the player decorates.
class SensoredDoor final : public Component {
 public:
  /// Leaves that are open stay so for longer.
  void StartOpeningSequence();

 private:
  DESCRIBED(SensoredDoor);
  void started() override { Watch().forget(); }
  Task<> Watch();
  void Swing(float yaw);

  Ref<Object> leftDoorTransform_, rightDoorTransform_;
  float openingDuration_ = 0.4f, delayBeforeClosing_ = 1.5f, reach_ = 3;

  const IDecorationMode* decorations_ = nullptr;
  float openFor_ = 0;  // seconds from now
  Tween openSequence_;
  WANTS(SensoredDoor, maybe(decorations_));
};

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
