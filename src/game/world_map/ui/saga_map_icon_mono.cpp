/*
 * Builds one house of the map and decides from the unlock data and one preference how it looks.
 * Two copies of the house's prefab lie over each other, one dark and one in colour behind a mask,
 * and the share of the mask that is open moves between them. Initialize chooses the state and
 * Celebrate then plays the animation that belongs to it, if there is one. The animations end by
 * setting the following state and firing a signal, and taps become signals according to the state.
 */
#include "game/world_map/ui/saga_map_icon_mono.hpp"

#include <cmath>

#include "engine/device/preferences.hpp"
#include "engine/motion/ease.hpp"
#include "engine/prefab/prefabs.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_map/ui/play_for.hpp"
#include "game/world_map/ui/saga_map_world_info_small_ui.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(SagaMapIconMono, base_, darkHouse_, house_, reveal_, revealLine_, lock_, tick_, glow_, sparkles_, centre_,
       locationIconTarget_, finishIcon_, unlockParticles_, finishAudio_, unlockAudio_, panel_, fromRoad_,
       panelDistance_, finishAnimationScaleDuration_, finishAnimationDisappearDuration_, finishAnimationStartScale_,
       unlockAnimationDuration_, particleWaitSeconds_)
METHODS(SagaMapIconMono, OnButtonClicked)

using enum SagaMapIconState;

// isDone counts only for Finishing and Finished, which share the default branch.
static Box::Style BaseOf(SagaMapIconState state, bool isDone) {
  switch (state) {
    case Locked:
      return Box::Style::TooDear;
    case Unlocking:
      return Box::Style::Boost;
    case UnlockedNext:
      return Box::Style::Buy;
    case Current:
      return Box::Style::Info;
    default:
      return isDone ? Box::Style::Claim : Box::Style::Buy;
  }
}

/// Nobody is at its windows.
static void Darken(Object& house, const std::string& shape) {
  for (Mask* window : house.getAllBelow<Mask>()) window->object().setActive(false);
  // With a shape, only the image on the prefab's root gets the new picture; the images below it
  // turn grey. Without one, the root's image turns grey too.
  for (ImageView* image : house.getAllBelow<ImageView>()) {
    if (&image->object() == &house && !shape.empty())
      image->setPicture(shape);
    else
      image->setGrey(true);
  }
}

static void MoveAcross(Object& object, float x) {
  Rectangle& place = need<Rectangle>(object);
  place.setAnchoredPosition({x, place.anchoredPosition().y});
}

SagaMapWorldInfoSmallUI& SagaMapIconMono::Panel() const {
  return *panel_;
}
glm::vec3 SagaMapIconMono::Centre() const {
  return centre_->position();
}

// Its looks

void SagaMapIconMono::Initialize(const std::string& world, const std::string& house, const std::string& shape) {
  // Comes first because it empties worldId_ and removes the houses of the world shown before.
  CleanUp();
  worldId_ = world;
  // Even places have the panel at the right, odd ones at the left, and the house moves the other
  // way. With the default distances, place 0 has its house at -250 and its panel at 536, place 1
  // at 250 and -536.
  const float side = worlds_->GetIndexOfWorld(world) % 2 ? -1 : 1;  // of the panel
  MoveAcross(object(), -side * fromRoad_);
  MoveAcross(panel_->object(), side * panelDistance_);
  panel_->Setup(world, side);
  prefabs_->make(house, scene(), house_.get());
  Darken(prefabs_->make(house, scene(), darkHouse_.get()), shape);
  finishIcon_->object().setActive(false);
  // After the panel's Setup, because SetState asks the panel for the standing of its world.
  SetState(ChooseState());
}

void SagaMapIconMono::CleanUp() {
  animation_.cancel();
  // An empty name also makes OnButtonClicked ignore taps until the next Initialize.
  worldId_.clear();
  for (Object* holder : {house_.get(), darkHouse_.get()})
    for (auto& house : holder->children()) house->destroy();
}

// The current world and the next one change together. Once the condition for the next is
// fulfilled, they are Finishing and Unlocking while the preference is 0, and Finished and
// UnlockedNext when it is 1. A missing preference counts as seen.
SagaMapIconState SagaMapIconMono::ChooseState() const {
  const bool isDone = worlds_->ConditionForNextWorldFulfilled(), isSeen = preferences_->integer(UnlockAnimationSeen, 1);
  if (worldId_ == worlds_->CurrentWorld()) return !isDone ? Current : isSeen ? Finished : Finishing;
  if (isDone && worlds_->NextWorldExists() && worldId_ == worlds_->GetNextWorld().identifier)
    return isSeen ? UnlockedNext : Unlocking;
  return worlds_->IsWorldUnlocked(worldId_) ? Finished : Locked;
}

void SagaMapIconMono::SetState(SagaMapIconState state) {
  state_ = state;
  // To this one's player, any other open world counts as finished.
  const auto standing = worldId_ == worlds_->CurrentWorld() ? std::nullopt : panel_->Standing();
  // Without a standing, be it the current world or one of which nothing is known, the house counts
  // as done.
  const bool isDone = !standing || standing->isFinished;
  base_->setStyle(BaseOf(state, isDone));
  // An Unlocking house starts dark, and its animation brings the colours up later.
  Reveal(state == Locked || state == Unlocking ? 0 : 1);
  lock_->setActive(state == Locked);
  tick_->setActive(state == Finished && isDone);
  glow_->setActive(state == UnlockedNext);
  sparkles_->setActive(state == UnlockedNext || state == Unlocking);
  panel_->object().setActive(state != Locked);
}

/// The colours rise from the ground.
void SagaMapIconMono::Reveal(float share) {
  const float height = need<Rectangle>(reveal_->object()).size().y;
  // Between 0 and 1 both copies are active, so the dark one shows where the mask hides the
  // coloured one.
  darkHouse_->setActive(share < 1);
  reveal_->object().setActive(share > 0);
  // The inset is the part still hidden: at a share of 0.25 and a height of 400 it is 300.
  reveal_->setInsets(0, 0, 0, (1 - share) * height);
  revealLine_->object().setActive(share > 0 && share < 1);
  revealLine_->setAnchor({0.5f, share});
}

// Its animations

void SagaMapIconMono::Celebrate() {
  animation_.cancel();
  // A cancelled source stays cancelled, so the new animation needs a fresh one.
  animation_ = {};
  if (state_ == Finishing) PlayFinishingAnimation(animation_.token()).forget();
  if (state_ == Unlocking) PlayUnlockingAnimation(animation_.token()).forget();
}

Task<> SagaMapIconMono::PlayFinishingAnimation(CancelToken token) {
  Object& cup = finishIcon_->object();
  cup.setActive(true);
  finishAudio_->Play();
  auto land = [&](float way) {
    cup.setLocalScale(glm::vec3(std::lerp(finishAnimationStartScale_, 1.f, ease(Ease::OutBounce, way))));
    // Fully visible after a quarter of the landing, while the cup is still shrinking to its own
    // size.
    finishIcon_->setAlpha(std::min(4 * way, 1.f));
  };
  co_await PlayFor(*this, finishAnimationScaleDuration_, land, token);
  // Slow at first: halfway through, the cup still has an alpha of 0.75.
  auto fade = [&](float way) { finishIcon_->setAlpha(1 - way * way); };
  co_await PlayFor(*this, finishAnimationDisappearDuration_, fade, token);
  cup.setActive(false);
  // The state changes before the signal, so whoever listens already finds the house Finished.
  SetState(Finished);
  signals_->fire(SagaMapWorldFinishAnimationCompletedEvent{});
}

Task<> SagaMapIconMono::PlayUnlockingAnimation(CancelToken token) {
  // As long as the cup on the finished house takes, 1.2 seconds by default. The two houses keep in
  // step by time alone, so both must be started together.
  co_await seconds(finishAnimationScaleDuration_ + finishAnimationDisappearDuration_, token);
  auto rise = [this](float way) { Reveal(ease(Ease::InOutSine, way)); };
  co_await PlayFor(*this, unlockAnimationDuration_, rise, token);
  unlockParticles_->play();
  unlockAudio_->Play();
  co_await seconds(particleWaitSeconds_, token);
  SetState(UnlockedNext);
  // The map answers by setting the preference to 1, and from then on ChooseState gives
  // UnlockedNext.
  signals_->fire(SagaMapWorldUnlockAnimationCompletedEvent{});
}

// Taps

void SagaMapIconMono::OnButtonClicked() {
  if (worldId_.empty()) return;
  // A tap on the player's own world means going back to it. A house that is Unlocking sends
  // nothing at all.
  if (worldId_ == worlds_->CurrentWorld()) signals_->fire(SagaMapCloseClickedEvent{});
  if (state_ == UnlockedNext || state_ == Finished) signals_->fire(SagaMapWorldClickedEvent{worldId_, panel_.get()});
  if (state_ == Locked) signals_->fire(SagaMapLockedWorldClickedEvent{object().position(), worldId_});
}

}  // namespace ladle::world::inline ui
