/*
 * Shows the worlds as a list and offers the move to the next one. Opening collects all but the
 * event worlds and binds rows to them. A row's GoPressed climbs to the list and calls
 * WorldSelected, which fills a panel; GoToNextWorld then asks for passage before it switches. Both
 * steps take their target from the accessor's next world, not from the row that was pressed.
 */
#include <string>
#include <vector>

#include "engine/paint/markup.hpp"
#include "engine/scene/need.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/recycling_list.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/presentation/panels/scale_loop_tween_anim.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_map/ui/worlds_screen.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

/// The worlds as a plain list, in place of the map. It leads only onwards, to the next world.
class WorldsUI final : public WorldsScreen {
 public:
  /// Asks whether to move to the next world, and tells its gift.
  void WorldSelected();
  void GoToNextWorld();

 private:
  DESCRIBED(WorldsUI);
  void OnShown() override;
  // Switches the panel off directly, without the close that GoToNextWorld uses, so that it isn't
  // still standing there when the list is opened again.
  void OnHidden() override { nextWorldUI_->object().setActive(false); }

  Ref<RecyclingList> list_;
  Ref<Frame> nextWorldUI_;
  Ref<Label> selectedWorldName_, rewardText_;
  Ref<ImageView> selectedWorldImage_, selectedWorldIcon_;
  Ref<FloatingText> cantGoText_;

  EconomyContextAccessor* economy_ = nullptr;
  // Borrowed pointers into what GetAllWorlds returns, so that collection must stay in place while
  // rows are being bound. Item n of the list is entries_[n].
  std::vector<const WorldInfo*> entries_;
  WANTS(WorldsUI, economy_);
};

/// A row of that list.
class WorldEntryUIView final : public Component {
 public:
  void Show(const WorldInfo& world, const WorldUnlockAccessor& worlds);
  void GoPressed() { Ref(object().getAbove<WorldsUI>())->WorldSelected(); }

 private:
  DESCRIBED(WorldEntryUIView);
  Ref<Label> titleText_;
  Ref<ImageView> worldSprite_, worldIcon_;
  Ref<Object> tick_, greenTint_, blackTint_, goButton_, lockObject_, signatureText_;
  Ref<ScaleLoopTweenAnim> glowAnim_;
};

FIELDS_OF(WorldsUI, WorldsScreen, list_, nextWorldUI_, selectedWorldName_, rewardText_, selectedWorldImage_,
          selectedWorldIcon_, cantGoText_)
METHODS(WorldsUI, GoToNextWorld)
FIELDS(WorldEntryUIView, titleText_, worldSprite_, worldIcon_, tick_, greenTint_, blackTint_, goButton_, lockObject_,
       signatureText_, glowAnim_)
METHODS(WorldEntryUIView, GoPressed)

void WorldEntryUIView::Show(const WorldInfo& world, const WorldUnlockAccessor& worlds) {
  const std::string& id = world.identifier;
  const bool isNext = worlds.NextWorldExists() && worlds.GetNextWorld().identifier == id;
  // Being next and being unlocked are separate. Say A and B are unlocked, B is the current world,
  // C is next but locked, and D is locked too: A gets the tick, B no mark, C the signature, D the
  // lock. Once C is unlocked, it gets the go button instead. Without a next world nothing counts
  // as locked.
  const bool isLocked = worlds.NextWorldExists() && !worlds.IsWorldUnlocked(id), isReady = isNext && !isLocked;
  const bool isComplete = !isLocked && !isReady && id != worlds.CurrentWorld();
  object().setName(id);
  titleText_->setKey(WorldNameKey(worlds, id));
  worldSprite_->setPicture(world.introImageAddress);
  worldIcon_->setIcon(world.iconAddress);
  tick_->setActive(isComplete);
  greenTint_->setActive(isComplete);
  blackTint_->setActive(isLocked);
  signatureText_->setActive(isLocked && isNext);
  lockObject_->setActive(isLocked && !isNext);
  goButton_->setActive(isReady);
  // A row may be bound again to a different world, so the glow left from the earlier one is
  // stopped before the new state is applied.
  glowAnim_->StopAnimation();
  glowAnim_->object().setActive(isReady);
  if (isReady) glowAnim_->StartAnimation();
}

void WorldsUI::OnShown() {
  // The screen can open more than once; without clearing, each opening would append the same
  // worlds again.
  entries_.clear();
  for (const WorldInfo& world : Worlds().GetAllWorlds())
    if (!Worlds().IsEventWorld(world.identifier)) entries_.push_back(&world);
  // The binder looks into entries_ whenever a row is bound, so the vector has to be filled before
  // setItems announces the count, and indices run from 0 to that count less one.
  list_->setRows({.bind = [this](Object& row, int item) {
    need<WorldEntryUIView>(row).Show(*entries_[std::size_t(item)], Worlds());
  }});
  list_->setItems(int(entries_.size()));
  Signals().fire(SagaMapWorldUnlockAnimationCompletedEvent{});  // he has seen what is new
}

void WorldsUI::WorldSelected() {
  // Needs a next world to exist. Rows keep to this by activating the go button just for a world
  // that is next and unlocked.
  const WorldInfo& next = Worlds().GetNextWorld();
  std::string reward;
  // Each currency adds its amount, an x, its icon and a space; a world without currency rewards
  // leaves the text empty.
  for (const CurrencyValue& value : next.worldOpenReward.currencyReward)
    reward += value.Amount().GetReadableName() + "x " + iconTag(economy_->Get(value.Identifier()).IconAddress()) + " ";
  rewardText_->setText(std::move(reward));
  selectedWorldName_->setKey("Map/movingTo", {}, {{"0", WorldNameKey(Worlds(), next.identifier)}});
  selectedWorldImage_->setPicture(next.introImageAddress);
  selectedWorldIcon_->setIcon(next.iconAddress);
  nextWorldUI_->open().forget();
  SignIn();
}

void WorldsUI::GoToNextWorld() {
  const Passage passage = AskForPassage(Worlds().GetNextWorld().identifier);
  // Offline is the one refusal with a message. After any refusal the panel stays open, so the
  // player can try again.
  if (passage == Passage::Offline) cantGoText_->Float();
  if (passage != Passage::Free) return;
  nextWorldUI_->close().forget();
  Worlds().SwitchToNextWorld();
}

}  // namespace ladle::world::inline ui
