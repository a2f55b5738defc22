#include <string>

#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// Its object leads to a screen, and is not there in a world that does without that screen.
class NeedsScreen final : public Component {
  DESCRIBED(NeedsScreen);
  void created() override;

  std::string screen_;  // its identifier
  const IVisualAccessor* visuals_ = nullptr;
  WANTS(NeedsScreen, visuals_);
};

FIELDS(NeedsScreen, screen_)

void NeedsScreen::created() {
  if (OrEmpty(visuals_->GetUIVisualData(screen_)).prefabAddress.empty()) object().destroy();
}

}  // namespace ladle::world::inline ui
