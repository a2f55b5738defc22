#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Lets what was bought fall into the room and raise dust. It stands on a model alone: places and colliders stay put.
class FallingModel final : public Component {
 public:
  static void PlayAllBelow(const Object& object);
  /// Now, or when it is next shown.
  void Play();

 private:
  DESCRIBED(FallingModel);
  void enabled() override;

  float height_ = 5, duration_ = 0.35f, delay_ = 0;
  Ref<ParticleView> dust_;
  bool isOwed_ = false;
  Tween fall_;
};

}  // namespace ladle::world
