#include "game/production/signs/iconed_world_ui_base.hpp"

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/scene.hpp"
#include "kernel/waits.hpp"

namespace ladle::world {
namespace {
constexpr double popSeconds = 0.1;
constexpr glm::vec3 swollen(1.25f);
}  // namespace

FIELDS(IconedWorldUIBase, panel_, customer_, openDuration_)

// Motions

Tween TweenedWorldUISandbox::ScaleUpTween() {
  return scaleTo(object(), glm::vec3(1), popSeconds).ease(Ease::OutBack);
}
Tween TweenedWorldUISandbox::ScaleDownTween() {
  return scaleTo(object(), glm::vec3(0), popSeconds).ease(Ease::OutSine);
}
Tween TweenedWorldUISandbox::CustomerScaleUpTween() {
  return scaleTo(object(), glm::vec3(1), 0);
}
Tween TweenedWorldUISandbox::CustomerScaleDownTween() {
  return scaleTo(object(), glm::vec3(0), 0);
}
Tween TweenedWorldUISandbox::NegativeShakeTween(double duration) {
  return shakePosition(object(), {0.1f, 0, 0.1f}, duration, 10, FadeOut::No);
}
Tween TweenedWorldUISandbox::PositivePulseTween(int loops) {
  return scaleTo(object(), swollen, 1).ease(Ease::OutBounce).loops(loops, Repeat::BackAndForth);
}
Tween TweenedWorldUISandbox::StableDurationTween(double duration) {
  return scene().part<Tweens>().run(*this, duration, nullptr);
}
Tween TweenedWorldUISandbox::FloatUp(float height, double duration) {
  return moveTo(object(), object().position() + glm::vec3(0, height, 0), duration);
}
Tween TweenedWorldUISandbox::PositiveYoyoLoopTween() {
  return scaleTo(object(), swollen, 1).ease(Ease::Linear).loops(Tween::forever, Repeat::BackAndForth);
}
Tween TweenedWorldUISandbox::UnlockableUIArrowTween() {
  glm::vec3 top = object().localPosition();
  top.y = 0.5f;
  return moveLocalTo(object(), top, 1).ease(Ease::Linear).loops(Tween::forever, Repeat::BackAndForth);
}
Tween TweenedWorldUISandbox::StableLoopTween() {
  return StableDurationTween(1).loops(Tween::forever);
}

// Showing

void IconedWorldUIBase::created() {
  if (!sequence_.isAlive()) panel_->setActive(false);
}

void IconedWorldUIBase::ShowIcon() {
  sequence_.kill();
  panel_->setActive(true);
  if (customer_) return DelayedClose().forget();

  if (!home_) home_ = object().localPosition();
  object().setLocalPosition(*home_);
  sequence_ = Sequence(*this).append(OpeningAnim()).append(OpenAnim()).append(ClosingAnim()).play(scene());
  sequence_.onKill([panel = panel_] {
    if (panel) panel->setActive(false);
  });
}

void IconedWorldUIBase::StopUI() {
  sequence_.kill();
}

Task<> IconedWorldUIBase::DelayedClose() {
  co_await seconds(openDuration_);
  panel_->setActive(false);
}

}  // namespace ladle::world
