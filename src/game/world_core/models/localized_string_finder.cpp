/*
 * Walks an object's tree depth first and refreshes the labels that have a key.
 */
#include "game/world_core/models/localized_string_finder.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "kernel/class.hpp"

namespace ladle::world {

FIELDS(LocalizedStringFinder)
METHODS(LocalizedStringFinder, FindLocalizedStrings)

static void refreshBelow(Object& object) {
  // Labels without a key are passed over, but their children are still visited.
  if (auto* label = object.get<Label>(); label && !label->key().empty()) label->refresh();
  for (auto& child : object.children()) refreshBelow(*child);
}

void LocalizedStringFinder::FindLocalizedStrings() {
  refreshBelow(object());
}

}  // namespace ladle::world
