#include "game/presentation/hud/hud_lift.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/canvas.hpp"
#include "engine/ui/graphic.hpp"

namespace ladle::world::inline ui {

constexpr int abovePopups = 251;

void HudLift::Lift(CanvasGroup& part, double fadeSeconds, double staySeconds) {
  Drop();
  part_ = &part;
  alphaBefore_ = part.alpha();
  blockedTouches_ = part.blocksTouches();
  canvas_ = &part.object().add<Canvas>();
  canvas_->setOrder(abovePopups);
  part.setIgnoresGroupsAbove(true);
  part.setBlocksTouches(false);
  part.setAlpha(0);
  auto setAlpha = [&part](float alpha) { part.setAlpha(alpha); };
  motion_ = Sequence(part)
                .append(tweenValue(part, 0, 1, fadeSeconds, setAlpha))
                .wait(staySeconds)
                .append(tweenValue(part, 1, 0, fadeSeconds, setAlpha))
                .call([this] { Drop(); })
                .play(part.scene());
}

void HudLift::Drop() {
  motion_.kill();
  if (!part_) return;
  part_->setIgnoresGroupsAbove(false);
  part_->setBlocksTouches(blockedTouches_);
  part_->setAlpha(alphaBefore_);
  canvas_->destroy();
  part_ = nullptr;
}

}  // namespace ladle::world::inline ui
