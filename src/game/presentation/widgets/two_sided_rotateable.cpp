#include "game/presentation/widgets/two_sided_rotateable.hpp"

#include <cmath>

#include "engine/scene/object.hpp"
#include "engine/ui/graphic.hpp"

namespace ladle::world::inline ui {

FIELDS(TwoSidedRotateable, front_, back_)

void TwoSidedRotateable::SetRotation(float degrees) {
  float x = std::fmod(degrees, 360.f);
  bool showsFront = x <= 90 || x >= 270;
  rotation_ = showsFront ? x : x <= 180 ? x + 180 : x - 180;
  for (auto [face, isSeen] : {std::pair(&*front_, showsFront), std::pair(&*back_, !showsFront)}) {
    face->setAlpha(isSeen ? 1 : 0);
    face->setBlocksTouches(isSeen);
    face->object().setLocalScale({1, std::abs(std::cos(glm::radians(rotation_))), 1});  // the interface is flat
  }
}

}  // namespace ladle::world::inline ui
