#include <algorithm>

#include <glm/glm.hpp>

#include "engine/scene/need.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/rectangle.hpp"

namespace ladle::world {

/// What lies on a sign in the world. Near the screen's edge it moves inwards, and only its ground's tip stays behind.
class ShiftingSign final : public Component {
  DESCRIBED(ShiftingSign);
  void lateUpdate() override;

  Ref<Box> ground_;
};

FIELDS(ShiftingSign, ground_)

void ShiftingSign::lateUpdate() {
  constexpr float margin = 160;  // as wide as the columns of the head-up display, with their tags
  const Object& sign = *object().parent();
  const float scale = ground_->object().localScale().x;
  const float half = need<Rectangle>(ground_->object()).size().x * scale / 2;
  const float left = Canvas::toLocal(sign, {0, 0}).x + margin + half;
  const float right = Canvas::toLocal(sign, scene().screen()).x - margin - half;
  const float wanted = left < right ? std::clamp(0.f, left, right) : (left + right) / 2;
  const float shift = std::clamp(wanted, -half - margin, half + margin);  // what lies outside takes its sign along
  object().setLocalPosition({shift, 0, 0});
  ground_->setTip(-std::clamp(shift, -half, half) / scale);
}

}  // namespace ladle::world
