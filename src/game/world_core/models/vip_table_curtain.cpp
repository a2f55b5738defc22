/*
 * Plays a lift and a delayed fade of the cloth side by side, from the position noted at creation.
 */
#include "game/world_core/models/vip_table_curtain.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/view/mesh_view.hpp"
#include "kernel/class.hpp"

namespace ladle::world::inline shaders {

CLASS_SPACE("Shader_Controllers")

FIELDS(VipTableCurtainShaderAnimator, timeOffsetDuration, raiseHeight, alphaFade, alphaFadeDuration, alphaFadeDelay)

void VipTableCurtainShaderAnimator::created() {
  cloth_ = object().get<MeshView>();
  initial_ = object().localPosition();
}

Task<> VipTableCurtainShaderAnimator::Animate() {
  if (!cloth_) co_return;
  // Tweens of an earlier call would otherwise go on moving and fading the cloth against the new
  // ones.
  raising_.kill();
  fading_.kill();
  auto fade = [this](float share) { cloth_->setColour(Colour().faded(1 - share)); };
  fade(0);
  object().setLocalPosition(initial_);
  raising_ = moveLocalTo(object(), initial_ + glm::vec3(0, raiseHeight, 0), timeOffsetDuration).ease(Ease::InOutCubic);
  fading_ = tweenValue(*this, 0, alphaFade, alphaFadeDuration, fade).delay(alphaFadeDelay).ease(Ease::InQuad);
  // Waits for the fade alone: by default 0.35 + 0.6 = 0.95 seconds, while the lift takes 1.1.
  co_await fading_.ended();
}

}  // namespace ladle::world::inline shaders
