/*
 * Plays the opening animation as one sequence: the logo grows and appears, then logo and
 * background fade together. The last step destroys the object.
 */
#include "game/startup/loading/splash.hpp"

#include <algorithm>

#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/graphic.hpp"

namespace ladle::inline startup {

FIELDS(Splash, background_, logo_, time_, ease_, outTime_, outEase_)

void Splash::created() {
  auto appear = [this](float share) {
    // OutBack runs past 1 before it settles: a share of 1.1 gives a scale of 1.02, while the alpha
    // is held at 1.
    logo_->object().setLocalScale(glm::vec3(0.8f + 0.2f * share));
    logo_->setAlpha(std::min(share, 1.f));
  };
  auto fade = [this](float share) {
    logo_->setAlpha(1 - share);
    background_->setAlpha(1 - share);
  };
  appear(0);
  auto& tweens = scene().part<Tweens>();
  sequence_ = Sequence(*this)
                  .append(tweens.run(*this, time_, appear).ease(ease_))
                  .append(tweens.run(*this, outTime_, fade).ease(outEase_))
                  .play(scene());
  sequence_.realTime().onComplete([this] { object().destroy(); });
}

}  // namespace ladle::inline startup
