/*
 * Collects the names of the screens that come with the world from its economic data.
 */
#include "game/presentation/canvases/canvas_uis_accessor.hpp"

#include "game/data/economic_data.hpp"

namespace ladle::world::inline accessors {

CanvasUIsAccessor::CanvasUIsAccessor(const EconomicData& economy) : data_(economy.canvasUIsData) {}

std::vector<std::string> CanvasUIsAccessor::GetAllCanvasIds() const {
  std::vector<std::string> identifiers;
  // Moving the names out relies on StaticCanvasUIDatas returning a list of its own; from stored
  // data it would take the names away.
  for (CanvasUIData& screen : data_.StaticCanvasUIDatas()) identifiers.push_back(std::move(screen.identifier));
  return identifiers;
}

}  // namespace ladle::world::inline accessors
