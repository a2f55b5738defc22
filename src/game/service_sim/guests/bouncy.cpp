/*
 * Answers a tap on an object with a short squash of its scale and a sound.
 */
#include <string>

#include "engine/motion/object_tweens.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/object.hpp"
#include "engine/sound/mixer.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/describe.hpp"

namespace ladle::world {

/// Bounces when it is tapped.
class Bouncy final : public ClickableMono {
  DESCRIBED(Bouncy);
  void OnObjectClicked() override;

  std::string sound_ = "tap";
  Mixer* mixer_ = nullptr;
  Tween bounce_;
  WANTS(Bouncy, mixer_);
};

FIELDS_OF(Bouncy, ClickableMono, sound_)

void Bouncy::OnObjectClicked() {
  // Ends a bounce still under way at its proper scale. Otherwise quick taps would start from a
  // distorted one and could leave the object misshapen.
  bounce_.complete();
  bounce_ = punchScale(object(), {0.12f, -0.16f, 0.12f}, 0.5);
  mixer_->play(sound_);
}

}  // namespace ladle::world
