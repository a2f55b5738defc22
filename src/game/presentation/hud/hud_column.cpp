#include "game/presentation/hud/hud_column.hpp"

#include <algorithm>

namespace ladle::world::inline ui {

FIELDS_OF(HudColumn, Layout)

void HudColumn::place() {
  glm::vec2 room = own().size();
  bool isRight = align_.x > 0.5f, isUpwards = align_.y < 0.5f;
  float along = 0, inwards = 0;
  for (Rectangle* item : items()) {
    glm::vec2 size = item->ownSize();
    if (along > 0 && along + size.y > room.y) {
      along = 0;
      inwards += room.x + spacing_.x;
    }
    float fromEdge = inwards + std::max((room.x - size.x) / 2, 0.f);
    put(*item, {isRight ? room.x - fromEdge - size.x : fromEdge, isUpwards ? room.y - along - size.y : along}, size);
    along += size.y + spacing_.y;
  }
}

}  // namespace ladle::world::inline ui
