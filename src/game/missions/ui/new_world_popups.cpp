/*
 * Shows the player what completing missions leads to, and congratulates on a newly unlocked world.
 * Both popups set the pictures of the next world once on awake, while the first chooses its page,
 * captions and buttons anew at each opening. Its two pages share the frame, the title and the
 * caption, so each page has to set these itself or have OnUIOpened do it. Claiming pays the reward
 * for all missions, sends its first amount flying and closes the popup.
 */
#include "engine/scene/object.hpp"
#include "engine/ui/frame.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/data/universe_data.hpp"
#include "game/economy/unlocks/world_unlock_accessor.hpp"
#include "game/missions/mission_accessor.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/presentation/cells/reward_cells.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

// Null when the current world is not known or is the last one. The check of the current world
// comes first, and GetNextWorld is asked only after both.
static const WorldInfo* NextWorld(const WorldUnlockAccessor& worlds) {
  return worlds.HasWorld(worlds.CurrentWorld()) && worlds.NextWorldExists() ? &worlds.GetNextWorld() : nullptr;
}

/// Once, so that the picture is read while the world warms up and not while a popup opens.
static void ShowNextPostcard(const WorldUnlockAccessor& worlds, ImageView& picture, ImageView& sign) {
  const WorldInfo* next = NextWorld(worlds);
  // In the last world the pictures stay as they are; NewWorldPopupUI then opens on its reward
  // page.
  if (!next) return;
  picture.setPicture(next->introImageAddress);
  sign.setIcon(next->iconAddress);
}

/// Shows its first amount; false when it has none.
static bool ShowReward(const Reward& reward, CurrencyRewardVisualizer& where) {
  where.object().setActive(!reward.currencyReward.empty());
  // Guards the access to the first amount below. Further amounts are not shown.
  if (reward.currencyReward.empty()) return false;
  where.SetCurrencyValue(reward.currencyReward[0]);
  return true;
}

/// What the missions lead to: the next world while that is locked, and after it the reward for all of them.
class NewWorldPopupUI final : public UICanvasBase<> {
 public:
  void ClaimReward();
  void OnInfoButtonClick();

 private:
  DESCRIBED(NewWorldPopupUI);
  void OnAwake() override { ShowNextPostcard(*worlds_, *worldIcon_, *worldSign_); }
  void OnUIOpened() override;
  void ShowNextWorld(const WorldInfo& world);
  void ShowWorldCompleteReward();

  Ref<Frame> frame_;
  Ref<SingleFlightManager> singleFlightManager_;
  Ref<Label> worldName_, caption_;
  Ref<Object> newWorldCanvas_, rewardCanvas_, gift_, keepCookingButton_;
  Ref<ImageView> titleIcon_, worldIcon_, worldSign_;
  Ref<CurrencyRewardVisualizer> worldReward_, reward_;
  Ref<Rectangle> rewardButton_;
  std::string localizationContentTableName_, newWorldKey_, rewardKey_;
  std::string toNextWorldKey_, toRewardKey_, allDoneKey_;  // captions

  const WorldUnlockAccessor* worlds_ = nullptr;
  MissionContextAccessor* missions_ = nullptr;
  const MissionSystemAccessor* counts_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  WANTS(NewWorldPopupUI, worlds_, missions_, counts_, canvases_, screens_);
};

FIELDS_OF(NewWorldPopupUI, CanvasUI, frame_, singleFlightManager_, worldName_, caption_, newWorldCanvas_, rewardCanvas_,
          gift_, keepCookingButton_, titleIcon_, worldIcon_, worldSign_, worldReward_, reward_, rewardButton_,
          localizationContentTableName_, newWorldKey_, rewardKey_, toNextWorldKey_, toRewardKey_, allDoneKey_)
METHODS(NewWorldPopupUI, ClaimReward, OnInfoButtonClick)

void NewWorldPopupUI::OnUIOpened() {
  const WorldInfo* next = NextWorld(*worlds_);
  // Being true also means that next is not null, which the call with *next below relies on.
  const bool showsNextWorld = next && !worlds_->IsNextWorldUnlocked();
  newWorldCanvas_->setActive(showsNextWorld);
  rewardCanvas_->setActive(!showsNextWorld);
  frame_->setHue(showsNextWorld ? Frame::Hue::Teal : Frame::Hue::Gold);
  titleIcon_->setIcon(showsNextWorld ? "World" : "Trophy");
  if (showsNextWorld)
    ShowNextWorld(*next);
  else
    ShowWorldCompleteReward();

  // Decided apart from the page above: it depends on the missions and the claim, not on the next
  // world. Exactly one of the two buttons is on, so there is a way onward in either case.
  const bool canClaim = missions_->IsAllMissionsCompleted() && !missions_->IsWorldCompleteRewardClaimed();
  rewardButton_->object().setActive(canClaim);
  keepCookingButton_->setActive(!canClaim);
}

void NewWorldPopupUI::ShowNextWorld(const WorldInfo& world) {
  worldName_->setKey(newWorldKey_, {}, {{"world", localizationContentTableName_ + "/" + world.prettyName}});
  // The count can fall below zero once more missions are done than the world asks for; the caption
  // then says 0.
  caption_->setKey(toNextWorldKey_, {{"count", toText(std::max(counts_->RemainingWorldMissionCount(), 0))}});
  // ShowReward switches the reward itself on or off, and its result does the same for the gift
  // around it.
  gift_->setActive(ShowReward(world.worldOpenReward, *worldReward_));
}

void NewWorldPopupUI::ShowWorldCompleteReward() {
  worldName_->setKey(rewardKey_);
  // Both captions are given the count, so either text may use it.
  caption_->setKey(missions_->IsAllMissionsCompleted() ? allDoneKey_ : toRewardKey_,
                   {{"count", toText(counts_->RemainingMissionCount())}});
  ShowReward(missions_->MissionCompleteReward(), *reward_);
}

void NewWorldPopupUI::ClaimReward() {
  // A copy taken before the claim, so that the flight shows what was offered even if claiming
  // changes what the accessor returns.
  const Reward reward = missions_->MissionCompleteReward();
  // Only a claim that succeeds sends something flying, and only if there is an amount to send. The
  // popup closes in either case.
  if (missions_->ClaimWorldCompleteReward() && !reward.currencyReward.empty()) {
    const CurrencyValue& paid = reward.currencyReward[0];
    singleFlightManager_->QueueFlight(paid.Identifier(), paid.Amount(), rewardButton_.get());
  }
  RequestClose();
}

void NewWorldPopupUI::OnInfoButtonClick() {
  // Holds the manager and the identifier instead of this popup, so the way back does not depend on
  // the popup still being there when it is called.
  auto returnToCanvas = [canvases = canvases_, identifier = CanvasIdentifier()] {
    canvases->RequestCanvas(identifier);
  };
  canvases_->RequestCanvas(screens_->InfoProgressPopupUIIdentifier(), InfoPopupUIData{returnToCanvas});
}

/// The next world has just been unlocked.
class CongratzNewWorldUI final : public UICanvasBase<> {
  DESCRIBED(CongratzNewWorldUI);
  // The pictures are all that it fills in, so it needs no work at opening.
  void OnAwake() override { ShowNextPostcard(*worlds_, *worldIcon_, *worldSign_); }

  Ref<ImageView> worldIcon_, worldSign_;
  const WorldUnlockAccessor* worlds_ = nullptr;
  WANTS(CongratzNewWorldUI, worlds_);
};

FIELDS_OF(CongratzNewWorldUI, CanvasUI, worldIcon_, worldSign_)

}  // namespace ladle::world::inline ui
