#include "game/service_sim/guests/bouncy.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/sound/mixer.hpp"

namespace ladle::world {

FIELDS_OF(Bouncy, ClickableMono, sound_)

void Bouncy::OnObjectClicked() {
  bounce_.complete();
  bounce_ = punchScale(object(), {0.12f, -0.16f, 0.12f}, 0.5);
  mixer_->play(sound_);
}

}  // namespace ladle::world
