/*
 * Keeps a set of cards in step with the missions of the active group. Each signal that
 * MissionCardGroup follows leads to a whole new Deal, which reads the present missions, compares
 * them with those on the cards, and decides for each card whether it stays, slides, switches or
 * goes. MissionCard then binds itself to one mission and turns over when that is claimed. Whatever
 * a card has running or bound is ended by Clear before it takes another mission.
 */
#include "game/missions/ui/mission_card.hpp"

#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/scene/scene.hpp"
#include "engine/ui/graphic.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_group_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/missions/ui/mission_view.hpp"
#include "game/presentation/widgets/two_sided_rotateable.hpp"
#include "game/world_core/events/mission_events.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(MissionCard, view_, twoSidedRotateable_, canvasGroup_, claimSpinTime_, disableSpinTime_)
FIELDS(MissionCardGroup, cards_, isRow_, longest_, spacing_, delayPerIndex_, moveTime_, allDone_)

// A card

const std::shared_ptr<MissionAccessor>& MissionCard::Mission() const {
  return view_->Mission();
}

void MissionCard::SetForMission(std::shared_ptr<MissionAccessor> mission) {
  // Has to come before setActive(true): it completes a Disappear that is still turning, and the
  // end of that switches the object off.
  Clear();
  object().setActive(true);
  view_->Show(mission);
  twoSidedRotateable_->SetRotation(mission->IsRewardClaimed() ? 180 : 0);
  OnShown();
  following_ += view_->GoalAchieved().add([this] { OnGoalAchieved(); });
  // The rotation above already shows the present state, so only a later change is to turn the
  // card.
  following_ += mission->BindToCompletionState(
      [this](bool) {
        StopAnimations();
        Turn(0, 180, claimSpinTime_).ease(Ease::InOutSine);
      },
      InstantCall::No);
}

void MissionCard::SwitchMission(std::shared_ptr<MissionAccessor> mission, float delay) {
  // The animation comes second, because SetForMission stops the animations through Clear. A
  // mission that is claimed already just lies there with its back up.
  SetForMission(mission);
  if (!mission->IsRewardClaimed()) PlaySwitchAnimation(delay);
}

void MissionCard::Disappear() {
  Clear();
  Turn(0, 90, disableSpinTime_).onComplete([this] { object().setActive(false); });
}

void MissionCard::Clear() {
  turn_.complete();
  following_.clear();
  StopAnimations();
  view_->Release();
}

Tween& MissionCard::Turn(float from, float to, float seconds) {
  // The old turn goes first, since its onKill makes the card touchable again and would undo the
  // next line.
  turn_.kill();
  canvasGroup_->setInteractable(false);
  twoSidedRotateable_->SetRotation(from);
  turn_ = tweenValue(*this, from, to, seconds, [this](float degrees) { twoSidedRotateable_->SetRotation(degrees); });
  return turn_.onKill([this] { canvasGroup_->setInteractable(true); });
}

// All of them

void MissionCardGroup::Follow() {
  // Empties the cards, so the Deal below takes all missions for new and binds each of them,
  // without animation.
  StopFollowing();
  Deal(Motion::None);
  auto deal = [this] { Deal(Motion::Animated); };
  following_ += signals_->on<MissionSystemEnabled>(deal);
  following_ += signals_->on<ActiveMissionGroupChanged>(deal);
  following_ += signals_->on<MissionRegenerated>(deal);
  following_ += signals_->on<MissionFailedToRegenerate>(deal);
  following_ += signals_->on<MissionGeneratedAndAppended>(deal);
}

void MissionCardGroup::StopFollowing() {
  following_.clear();
  for (auto& card : cards_) card->Clear();
}

/// A slot that is about to be removed has no mission, so the later ones move up at once.
std::vector<std::shared_ptr<MissionAccessor>> MissionCardGroup::ActiveMissions() const {
  std::vector<std::shared_ptr<MissionAccessor>> missions;
  const int active = groups_->GetActiveGroup();
  if (!groups_->IsGroupIdValid(active) || !groups_->Get(active).MissionGroupCurrentlyExists()) return missions;
  // Never gives more missions than there are cards, which Deal relies on for its index. If slot 1
  // of three has no valid mission, slots 0 and 2 come out as the first two.
  for (int slot = 0; slot < groups_->Get(active).MissionCount() && missions.size() < cards_.size(); ++slot)
    if (missions_->IsMissionValid(active, slot)) missions.push_back(missions_->Get(active, slot));
  return missions;
}

void MissionCardGroup::Deal(Motion motion) {
  const auto missions = ActiveMissions();
  std::vector<std::shared_ptr<MissionAccessor>> before;
  std::vector<glm::vec2> stood;
  // Noted for all cards before one is changed, because a mission may move to another card and
  // needs the place where it stood. An empty card is noted with no mission.
  for (auto& card : cards_) {
    before.push_back(card->Mission());
    stood.push_back(need<Rectangle>(card->object()).anchoredPosition());
  }

  int newOnes = 0;
  for (std::size_t i = 0; i < missions.size(); ++i) {
    MissionCard& card = *cards_[i];
    // Compares the accessors themselves. With A, B, C before and A, C now, C was at 2 and is at 1:
    // card 1 takes it and slides from the old place of card 2. A was and is at 0, so its card
    // keeps its animations.
    const auto was = std::size_t(std::ranges::find(before, missions[i]) - before.begin());
    const bool isNew = was == before.size();
    Place(card, int(i), int(missions.size()), isNew ? nullptr : &stood[was]);
    // Only new missions count for the delay: at 0.12 the first starts at once, the second after
    // 0.12 and the third after 0.24 seconds.
    if (isNew && motion == Motion::Animated)
      card.SwitchMission(missions[i], delayPerIndex_ * float(newOnes++));
    else if (was != i)
      card.SetForMission(missions[i]);
  }
  for (std::size_t i = missions.size(); i < cards_.size(); ++i) {
    // Only a mission that is gone altogether turns away. One that has moved to an earlier card is
    // shown there, so this card is switched off at once.
    if (before[i] && std::ranges::find(missions, before[i]) == missions.end()) {
      cards_[i]->Disappear();
      continue;
    }
    cards_[i]->Clear();
    cards_[i]->object().setActive(false);
  }
  if (allDone_) allDone_->setActive(missions.empty() && system_->IsAllMissionsCompleted());
}

void MissionCardGroup::Place(MissionCard& card, int index, int count, const glm::vec2* from) {
  Rectangle& rectangle = need<Rectangle>(card.object());
  const int axis = isRow_ ? 0 : 1;
  const float room = need<Rectangle>(object()).size()[axis];
  glm::vec2 size = rectangle.sizeDelta();
  // So many cards and the gaps between them fill the room exactly: 600 with gaps of 16 gives three
  // cards 616 / 3 - 16, about 189.3 each. Two would get 292 and are held to 240. The count is at
  // least 1, as Deal places a card only for a mission.
  size[axis] = std::min(longest_, (room + spacing_) / float(count) - spacing_);
  rectangle.setSizeDelta(size);

  const float step = size[axis] + spacing_;
  const glm::vec2 to =
      isRow_ ? glm::vec2(step * (float(index) - float(count - 1) / 2), 0) : glm::vec2(0, -step * float(index));
  // An earlier slide would go on writing the position against this one.
  scene().part<Tweens>().killAll(rectangle);
  rectangle.setAnchoredPosition(from ? *from : to);
  if (!from || *from == to) return;
  tweenValue(rectangle, 0, 1, moveTime_, [&rectangle, start = *from, to](float way) {
    rectangle.setAnchoredPosition(start + (to - start) * way);
  }).ease(Ease::OutCubic);
}

}  // namespace ladle::world::inline ui
