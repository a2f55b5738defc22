/*
 * Follows the scrolling of the map and greets the house that comes to its middle, with its panel,
 * its name or the marker of the player's place. Houses come and go as the list loads and releases
 * them, and the ones present are kept together with whether their panel has already made its
 * entrance. At every scroll the house in the middle is looked up, greeted if it is a new one, and
 * the name and the marker are moved along. One cancel source holds the fades of the last greeting,
 * so that a new greeting ends them.
 */
#include "game/world_map/ui/saga_map_world_text.hpp"

#include <cmath>
#include <numbers>

#include "engine/motion/ease.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/world_map/ui/play_for.hpp"
#include "game/world_map/ui/saga_map_chunk_list_adapter.hpp"
#include "game/world_map/ui/saga_map_icon_mono.hpp"
#include "game/world_map/ui/saga_map_world_info_small_ui.hpp"
#include "game/world_map/ui/worlds_screen.hpp"

namespace ladle::world::inline ui {

FIELDS(SagaMapWorldText, sagaMapChunkListAdapter_, displayText_, display_, location_, playAnimDistance_,
       displayDistance_, displayDistanceForUnlocked_, displayDuration_, fadeSpeed_)

using Motion = SagaMapWorldInfoSmallUI::Motion;

static constexpr double spinSeconds = 0.9;

void SagaMapWorldText::created() {
  SagaMapChunkListAdapter& list = *sagaMapChunkListAdapter_;
  listening_ += list.ChunkLoaded().add([this](SagaMapIconMono& icon) { AddWorld(icon).forget(); });
  listening_ += list.ChunkReleased().add([this](SagaMapIconMono& icon) { RemoveWorld(icon); });
  listening_ += list.List().scrolled().add([this] { OnScrolled(); });
}

void SagaMapWorldText::enabled() {
  display_->setAlpha(0);
  location_->setAlpha(0);
}

Task<> SagaMapWorldText::AddWorld(Ref<SagaMapIconMono> icon) {
  known_.push_back({icon});
  // Scrolling is what normally sets off a greeting. The component may have become inactive during
  // the wait, hence the check after it.
  co_await seconds(1);  // a map that nobody moves is greeted all the same
  if (isActive()) OnScrolled();
}

void SagaMapWorldText::RemoveWorld(SagaMapIconMono& icon) {
  // Must happen before the house is used for another world, so that its new world gets an entrance
  // of its own.
  std::erase_if(known_, [&](const World& world) { return world.icon == &icon; });
  if (lastWorld_ == &icon) lastWorld_ = nullptr;  // its row shows another one next
  if (pinned_ == &icon) pinned_ = nullptr;
}

void SagaMapWorldText::OnScrolled() {
  if (SagaMapIconMono* centred = FindCentred(); centred && lastWorld_ != centred) Greet(*centred);
  Follow();
}

SagaMapIconMono* SagaMapWorldText::FindCentred() {
  const float scale = sagaMapChunkListAdapter_->Scale();
  SagaMapIconMono* centred = nullptr;
  for (auto& [icon, hasPlayed] : known_) {
    // Divided by the scale, so the limits hold at any size of the map.
    float distance = std::abs(sagaMapChunkListAdapter_->object().toLocal(icon->Centre()).y) / scale;
    // The mark is set only when the house is near enough, as && stops before the exchange
    // otherwise. Each loading so plays the entrance once.
    if (distance < playAnimDistance_ && !std::exchange(hasPlayed, true)) icon->Panel().Play(Motion::Initial);
    // At 300 from the middle, the first world is treated as if it were at 150.
    if (icon->WorldId() == worlds_->FirstWorld()) distance /= 2;  // the map ends before it comes to the middle
    // When several houses are within their limits, the one loaded last wins.
    if (distance < (worlds_->IsWorldUnlocked(icon->WorldId()) ? displayDistanceForUnlocked_ : displayDistance_))
      centred = icon.get();
  }
  return centred;
}

void SagaMapWorldText::Greet(SagaMapIconMono& centred) {
  // Otherwise a fade from the last greeting would go on changing the same alpha.
  fades_.cancel();
  fades_ = {};
  display_->setAlpha(0);
  displayText_->setKey(WorldNameKey(*worlds_, centred.WorldId()));
  if (lastWorld_) lastWorld_->Panel().Play(Motion::Close);
  centred.Panel().Play(Motion::Open);
  // The name is shown only for a locked world, and not for the first house greeted after loading.
  if (lastWorld_ && centred.State() == SagaMapIconState::Locked) ShowForAWhile(display_, fades_.token()).forget();
  lastWorld_ = centred;

  // pinned_ is kept, so the marker stays at its house while it fades away.
  if (centred.WorldId() != worlds_->CurrentWorld()) return FadeTo(location_, 0, fades_.token()).forget();
  pinned_ = centred;
  ShowForAWhile(location_, fades_.token()).forget();
  auto spin = [this](float way) {
    // Two full turns: the cosine takes the width from 1 through -1 and back twice, and ends at 1.
    const float turned = 4 * std::numbers::pi_v<float> * ease(Ease::OutQuad, way);
    location_->object().children().front()->setLocalScale({std::cos(turned), 1, 1});
  };
  // Runs on the component's token, not on that of the fades, so scrolling on does not leave the
  // marker half turned.
  PlayFor(*this, spinSeconds, spin, token()).forget();
}

void SagaMapWorldText::Follow() {
  auto place = [this](CanvasGroup& group, const Object* target) {
    // Without a house to stand at, the group is hidden at once.
    if (!target) return group.setAlpha(0);
    group.object().setPosition(target->position());
    group.object().setLocalScale(glm::vec3(sagaMapChunkListAdapter_->Scale()));
  };
  place(*display_, lastWorld_ ? &lastWorld_->Panel().object() : nullptr);
  place(*location_, pinned_ ? &pinned_->LocationIconTarget() : nullptr);
}

Task<> SagaMapWorldText::FadeTo(Ref<CanvasGroup> group, float alpha, CancelToken token) {
  const float from = group->alpha();
  auto fade = [=](float way) { group->setAlpha(std::lerp(from, alpha, way)); };
  // The time depends on the distance: at a speed of 2, from 1 to 0 takes half a second, and a
  // group already there takes none.
  co_await PlayFor(*this, std::abs(alpha - from) / fadeSpeed_, fade, token);
}

Task<> SagaMapWorldText::ShowForAWhile(Ref<CanvasGroup> group, CancelToken token) {
  co_await FadeTo(group, 1, token);
  co_await seconds(displayDuration_, token);
  co_await FadeTo(group, 0, token);
}

}  // namespace ladle::world::inline ui
