#include <utility>

#include <glm/glm.hpp>

#include "engine/scene/object.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"

namespace ladle::world {

/// For what only invites a tap. It is away while a screen is open: its sign may lie behind that, and it would stick
/// out.
class Inviting final : public Component {
  DESCRIBED(Inviting);
  void created() override { size_ = object().localScale(); }
  void update() override {
    const bool isShown = !canvases_ || !canvases_->IsAnyPopupOpen();
    if (std::exchange(isShown_, isShown) != isShown) object().setLocalScale(isShown ? size_ : glm::vec3(0));
  }

  const IUICanvasManager* canvases_ = nullptr;
  glm::vec3 size_{1};
  bool isShown_ = true;
  WANTS(Inviting, maybe(canvases_));
};

FIELDS(Inviting)

}  // namespace ladle::world
