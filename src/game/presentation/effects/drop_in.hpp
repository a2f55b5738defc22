#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// How all that was bought comes into the room: it falls to where it stands, is squashed, and springs up. Dust rises if
/// it has a child of that name. Until the delay is over it is not seen.
Tween DropIn(Object& thing, double delay = 0);

/// Marks a model that drops in with others. It stands on the model alone: places and colliders stay put.
class FallingModel final : public Component {
 public:
  static void PlayAllBelow(const Object& object);
  /// Now, or when it is next shown.
  void Play();

 private:
  DESCRIBED(FallingModel);
  void enabled() override;

  float delay_ = 0;
  bool isOwed_ = false;
  Tween fall_;
};

}  // namespace ladle::world
