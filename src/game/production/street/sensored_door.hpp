#pragma once
#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/task.hpp"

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

}  // namespace ladle::world
