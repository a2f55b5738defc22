#include "game/presentation/hud/needs_screen.hpp"

#include "engine/scene/object.hpp"
#include "game/data/visual_data.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"

namespace ladle::world::inline ui {

FIELDS(NeedsScreen, screen_)

void NeedsScreen::created() {
  if (OrEmpty(visuals_->GetUIVisualData(screen_)).prefabAddress.empty()) object().destroy();
}

}  // namespace ladle::world::inline ui
