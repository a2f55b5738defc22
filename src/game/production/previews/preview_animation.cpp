#include <cmath>

#include "engine/view/mesh_view.hpp"
#include "kernel/clock.hpp"
#include "kernel/loop.hpp"

namespace ladle::world {

/// Makes a ghost of all meshes below it: they are pale, and their colour swings between two. All ghosts keep in step.
class PreviewAnimation final : public Component {
  DESCRIBED(PreviewAnimation);

  void enabled() override { lateUpdate(); }

  /// Meshes may come at any time, as a skin does when it has loaded.
  void lateUpdate() override {
    float share = float(std::sin(Loop::current().clock().time() * double(frequency_)) + 1) / 2;
    Colour colour = mix(firstColor_, secondColor_, share);
    for (MeshView* renderer : object().getAllBelow<MeshView>()) {
      renderer->setFlash(paleness_);
      renderer->setColour(colour);
    }
  }

  float frequency_ = 4;
  Colour firstColor_{1, 1, 1, 0.7f}, secondColor_{1, 1, 1, 0.95f}, paleness_{1, 1, 1, 0.75f};
};

FIELDS(PreviewAnimation, frequency_, firstColor_, secondColor_, paleness_)

}  // namespace ladle::world
