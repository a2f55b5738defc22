/*
 * Keeps the marker of one spot in step with its unlocking, the focus and the decoration mode.
 * Initialize tries to unlock the spot, draws it through Refresh and lets it grow in; CloseSpot and
 * CloseSpotAnimated take it away. isShown_ decides whether taps, hops and redraws after an unlock
 * have any effect. A tap on an unlocked spot gives it the focus and requests the footer, and
 * boundClicked_ remembers this, so that ReleaseSpot gives back only a focus that this marker took.
 */
#include "game/decoration/ui/decoration_spot_indicator_ui.hpp"

#include <algorithm>

#include "engine/motion/object_tweens.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/decoration/decoration_mode_ui_manager.hpp"
#include "game/decoration/ui/decoration_spot_ui_manager.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/economy/unlocks/unlock_accessor.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/world_core/events/balance_events.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS_OF(DecorationSpotIndicatorUI, ClickableUIOpener, boundSkinManager_, spriteParent_, hopper_, pin_, icon_,
          defaultPin_, sheenPin_, lockedPin_, lockedTint_, padlock_, sheen_, notification_, inspectionIndicator_,
          levelText_, decoFirstKey_, decoSecondKey_, timeBetweenPops_, popPower_, popDuration_, popEase_, zoomPoint_,
          zoomSizeCoeff_, zoomSize_, openingCameraAnimTime_, closingCameraAnimTime_, animationWaitDelay_,
          footerCloseTime_)

void DecorationSpotIndicatorUI::started() {
  boundSkinManager_->RegisterDataToDecorationsHolder();
  if (markers_) markers_->TryAddToList(*this);
  listening_ += mode_->SubscribeToFocusChanged([this](bool focus) { OnFocusChanged(focus); });
  // The focus matters to every marker, so that listener comes before this return; the two below
  // serve only a spot that starts out locked.
  if (!IsLocked()) return;
  listening_ += signals_->on<LevelUpEvent>([this](const LevelUpEvent&) {
    // The listener stays after the spot has opened, so later levels end here. The second check
    // below is needed because the attempt may leave the spot locked.
    if (!IsLocked()) return;
    CheckIfUnlockable();
    if (isShown_ && !IsLocked()) Initialize();
  });
  listening_ += boundSkinManager_->RegisterToUnlock([this] {
    if (isShown_) Initialize();
  });
}

// What its spot is like

bool DecorationSpotIndicatorUI::IsLocked() const {
  return !decorations_->IsDecorationSpotUnlocked(ClusterId());
}

bool DecorationSpotIndicatorUI::HasSomethingToBuy() const {
  return std::ranges::any_of(boundSkinManager_->Cluster().skins, [this](const SkinData& skin) {
    return skin.showInUI && !decorations_->IsDecorationUnlocked(skin.skinID) &&
           !decorations_->IsGiftOnly(skin.skinID) && decorations_->CanAffordDecoration(skin.skinID);
  });
}

void DecorationSpotIndicatorUI::CheckIfUnlockable() {
  std::string why;
  if (!decorations_->CanAffordDecorationSpot(ClusterId(), why)) return;
  unlocks_->AttemptUnlockDecorationSpot(ClusterId());
  // This turns on the notification in Refresh, which lasts until the first tap on the open spot
  // clears it.
  decorations_->SetDecorationSpotSheening(ClusterId(), true);
}

// Coming and going

void DecorationSpotIndicatorUI::Initialize() {
  if (!mode_->Visibility()) return;
  if (IsLocked()) CheckIfUnlockable();
  // Set before the return for an invisible locked marker, so that a level-up which opens the spot
  // still calls Initialize and brings the marker up.
  isShown_ = true;
  spriteParent_->setActive(false);  // so that it grows anew
  if (IsLocked() && lockedTint_.a == 0) return;
  Refresh();
  PopIn(*spriteParent_, 0.33);
}

void DecorationSpotIndicatorUI::Refresh() {
  const SkinCluster& cluster = boundSkinManager_->Cluster();
  // In a world that is closing nothing invites a tap: neither the sheen nor the notification
  // shows. Without a world_ the spot counts as open for business.
  bool isLocked = IsLocked(), isCalling = !isLocked && !(world_ && world_->IsClosing());
  bool sheens = isCalling && HasSomethingToBuy();
  pin_->setPicture(isLocked ? lockedPin_ : sheens ? sheenPin_ : defaultPin_);
  icon_->setIcon(cluster.clusterSprite);
  icon_->setGrey(isLocked);
  icon_->setTint(isLocked ? lockedTint_ : Colour{});
  padlock_->setActive(isLocked);
  sheen_->setActive(sheens);
  notification_->setActive(isCalling && decorations_->IsDecorationSpotSheening(ClusterId()));
  // His list is from when he set out.
  inspectionIndicator_->setActive(inspector_->CheckSkinClusterUnderInspection(cluster) &&
                                  decorations_->GetDecorationSkinIsDirty(cluster));
}

void DecorationSpotIndicatorUI::CloseSpot() {
  isShown_ = false;
  // PopIn or PopOut may still be at work on this object, and would go on changing it after it is
  // switched off.
  KillTweens(*spriteParent_);
  spriteParent_->setActive(false);
  // Within the mode a marker also closes because its own tap took the focus, which must then be
  // kept. Only when the mode is over is it given back here.
  if (!mode_->Visibility()) ReleaseSpot();
}

Tween DecorationSpotIndicatorUI::CloseSpotAnimated() {
  // Cleared at once, so that taps and hops stop during the half second of shrinking. Unlike
  // CloseSpot, this does not release the focus.
  isShown_ = false;
  return PopOut(*spriteParent_, 0.5).ease(Ease::InBack);
}

void DecorationSpotIndicatorUI::OnFocusChanged(bool focus) {
  if (mode_->FocusChangeLockedByTutorial && !openableAtTutorial_) return;
  if (focus) return CloseSpot();
  ReleaseSpot();
  Initialize();
}

Task<> DecorationSpotIndicatorUI::PopAnimationProcess(float delay, CancelToken token) {
  co_await seconds(delay, token);
  // With a delay of 0.5 and the default times, hops fall at 3.0, 5.9 and 8.8 seconds, 2.9 apart. A
  // hidden or locked marker skips the hop but keeps waiting, so it stays in rhythm with the
  // others.
  while (mode_->Visibility()) {
    co_await seconds(timeBetweenPops_, token);
    if (isShown_ && !IsLocked()) jumpLocalTo(*hopper_, {0, 0, 0}, popPower_, 1, popDuration_).ease(popEase_);
    co_await seconds(popDuration_, token);
  }
}

// A tap

void DecorationSpotIndicatorUI::OnObjectClicked() {
  // isShown_ alone is not enough: it is also true for a locked spot without a marker, whose
  // spriteParent_ is off.
  if (!isShown_ || !spriteParent_->isOn()) return;
  if (IsLocked()) return FloatLevelText();
  decorations_->SetDecorationSpotSheening(ClusterId(), false);
  notification_->setActive(false);
  boundSkinManager_->ChangeFocus(true);
  boundClicked_ = true;
  DecorationSpotClicked();
}

void DecorationSpotIndicatorUI::FloatLevelText() {
  int level = decorations_->LevelRequirementOfDecorationPlace(ClusterId());
  // A requirement of 7 gives the second key with "7" filled in; the unreachable level gives the
  // first, as there is no useful number to name.
  levelText_->Text().setKey(level == DecorationAccessor::unreachableLevel ? decoFirstKey_ : decoSecondKey_,
                            {{"levelRequirement", toText(level)}});
  levelText_->Float();
}

void DecorationSpotIndicatorUI::DecorationSpotClicked() {
  RequestCanvas("decorationFooterUI", FooterData());
}

DecorationFooterData DecorationSpotIndicatorUI::FooterData() const {
  // The values are matched by position and many are floats, so a swapped pair would still compile.
  return {boundSkinManager_,      zoomPoint_,       zoomSizeCoeff_,     zoomSize_, openingCameraAnimTime_,
          closingCameraAnimTime_, footerCloseTime_, animationWaitDelay_};
}

void DecorationSpotIndicatorUI::OverrideZoomValues(Object& zoomPoint, float zoomSize) {
  zoomPoint_ = zoomPoint;
  zoomSize_ = zoomSize;
}

void DecorationSpotIndicatorUI::ReleaseSpot() {
  // The exchange makes a repeated call harmless, and so is one on a marker that was not tapped.
  if (std::exchange(boundClicked_, false)) boundSkinManager_->ChangeFocus(false);
}

}  // namespace ladle::world::inline ui
