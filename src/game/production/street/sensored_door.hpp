#pragma once
#include <string>
#include <vector>

#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "engine/world/box_collider.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"

namespace ladle::world {

/// Two leaves in a wall along x, which swing open for whoever enters the zone beside this with one of its tags, and
/// close after a while. They stay shut while the player decorates.
class SensoredDoor final : public Component, public ZoneListener {
 public:
  INJECT(SensoredDoor, (const IDecorationMode* decorations)) { decorations_ = decorations; }
  void StartOpeningSequence();

 private:
  DESCRIBED(SensoredDoor);
  void entered(BoxCollider& other) override;
  Tween Swing(Object& leaf, float yaw) const;

  Ref<Object> leftDoorTransform_, rightDoorTransform_;
  float openingDuration_ = 0.4f, delayBeforeClosing_ = 1.5f;
  std::vector<std::string> tags_{"BoostedNPC"};
  const IDecorationMode* decorations_ = nullptr;
  Tween openSequence_;
};

}  // namespace ladle::world
