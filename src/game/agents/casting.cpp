/*
 * Makes an object from a loaded prefab and returns the component that find picks from it, or logs
 * the failure.
 */
#include "game/agents/casting.hpp"

#include "foundation/logging/logger.hpp"

namespace ladle::world {

Component* MakeActor(const zeph::Asset<Prefab>& prefab, const std::string& address, Object& parent,
                     zeph::IZephLogger& logger, std::string_view type, Component* (*find)(Object&)) {
  if (prefab) {
    Object& made = prefab->make(parent.scene(), &parent);
    if (Component* found = find(made)) return found;
    // The copy already hangs below the parent, so a useless one must be removed.
    made.destroy();
  }
  logger.E("The template loaded from {0} has no {1} component", {address, type});
  return nullptr;
}

}  // namespace ladle::world
