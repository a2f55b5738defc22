/*
 * Shows, fades and animates the loading screen. Show() makes the scenery and blocks touches, and
 * Hide() starts a fade that destroys the scenery and switches the object off. Both use fading_, so
 * that a new Show() stops a fade still running. Cards on the screen count themselves in and out as
 * guests, and update() moves the logo by that count.
 */
#include "game/startup/loading/loading_ui.hpp"

#include "engine/device/device.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/data/session_info.hpp"
#include "game/startup/loading/splash.hpp"
#include "kernel/class.hpp"
#include "kernel/clock.hpp"
#include "kernel/waits.hpp"

namespace ladle::inline startup {

CLASS_SPACE("SessionInitialization")

FIELDS(SplashLoadingBar, statusKeys_, statusText_)
FIELDS(LoadingUI, scenery_, sceneryPlace_, loadingBar_, splash_, group_, fadeSeconds_)
FIELDS(LoadingScreenGuest)
FIELDS(VersionInfoView, versionText_)

void SplashLoadingBar::IncrementIndex() {
  // Also resets to 0 when there are no keys; ApplyIndex() then leaves the text alone.
  if (++index_ >= statusKeys_.size()) index_ = 0;
  ApplyIndex();
}

void SplashLoadingBar::ApplyIndex() {
  if (!statusKeys_.empty()) statusText_->setKey(statusKeys_[index_]);
}

void LoadingUI::Show() {
  // Without this cancel, an older fade would go on to switch off the screen that is being shown.
  // The fresh source serves the next Hide().
  std::exchange(fading_, CancelSource()).cancel();
  if (!shownScenery_) shownScenery_ = prefabs_->make(scenery_, scene(), sceneryPlace_.get());
  group_->setAlpha(1);
  group_->setBlocksTouches(true);
  object().setActive(true);
}

void LoadingUI::Hide() {
  // Touches already pass during a fade, so a second Hide() does not start another.
  if (!object().isActive() || !group_->blocksTouches()) return;
  group_->setBlocksTouches(false);
  if (splash_) splash_->SessionLoaded();
  FadeAway(fading_.token()).forget();
}

Task<> LoadingUI::FadeAway(CancelToken token) {
  const Clock& clock = Loop::current().clock();
  // With 0.25 seconds in all and 0.1 gone, the alpha is 0.15 / 0.25 = 0.6. A fade time of 0 skips
  // the loop and so the division.
  for (float left = fadeSeconds_; left > 0; left -= float(clock.unscaledDelta())) {
    group_->setAlpha(left / fadeSeconds_);
    co_await nextFrame(token);
  }
  if (shownScenery_) shownScenery_->destroy();
  object().setActive(false);
}

void LoadingUI::IncrementIndex() {
  loadingBar_->IncrementIndex();
}

void LoadingUI::update() {
  const float wanted = guests_ > 0 ? 1 : 0;
  if (room_ == wanted) return;
  float step = float(Loop::current().clock().unscaledDelta()) / 0.25f;
  // Moves at most one step towards the goal without overshooting, so the comparison above ends the
  // animation exactly: from 0.9 with a step of 0.2, the range 0.7 to 1.1 yields 1.
  room_ = std::clamp(wanted, room_ - step, room_ + step);
  float eased = glm::smoothstep(0.f, 1.f, room_);
  for (Object* picture : {shownScenery_.get(), splash_ ? &splash_->object() : nullptr}) {
    Object* logo = picture ? picture->find("Logo") : nullptr;
    if (!logo) continue;
    logo->setLocalScale(glm::vec3(1 - 0.226f * eased));
    need<Rectangle>(*logo).setPivot({0.5f, 0.5f - 0.12f * eased});
  }
}

void LoadingScreenGuest::Inject(Stage& stage) {
  screen_ = stage.get<LoadingUI>();
}

void LoadingScreenGuest::Tell(int change) {
  if (screen_) screen_->CountGuest(change);
}

void VersionInfoView::created() {
  following_ = sessionInfo_->DeterminedVersionChanged().add(this, &VersionInfoView::UpdateText);
}

void VersionInfoView::UpdateText(const std::string& version) {
  versionText_->setText(version + "  --  " + device_->appVersion());
}

}  // namespace ladle::inline startup
