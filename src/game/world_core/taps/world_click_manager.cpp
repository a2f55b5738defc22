#include "game/world_core/taps/world_click_manager.hpp"

#include <algorithm>

#include "engine/ui/world_touches.hpp"
#include "kernel/class.hpp"

namespace ladle::world {

inline namespace clicks {
CLASS_SPACE("World.BixWorld.WorldClickScripts")
}

bool WorldClickManager::Accepts(const IClickableWorldObject& object) const {
  return !filterMode_ || std::find(clickableFilter_.begin(), clickableFilter_.end(), &object) != clickableFilter_.end();
}

void WorldClickManager::AddClickableObjectToFilter(const IClickableWorldObject& object) {
  RemoveClickableObjectFromFilter(object);
  clickableFilter_.push_back(&object);
}
void WorldClickManager::RemoveClickableObjectFromFilter(const IClickableWorldObject& object) {
  std::erase(clickableFilter_, &object);
}

void WorldClickManager::IgnoreGraphicRaycaster(const Canvas& screen) {
  touches_.lookThrough(screen, true);
}
void WorldClickManager::UnignoreGraphicRaycaster(const Canvas& screen) {
  touches_.lookThrough(screen, false);
}

}  // namespace ladle::world
