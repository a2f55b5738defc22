/*
 * Shows a plus with its arrow for the one offer its owner has registered, and keeps them in step
 * with the balance. RegisterUI() stores the offer and listens to its currency; each change runs
 * CheckAndUpdateUI(), which redraws only when the answer to "can it be paid" flips. `hidden_`
 * silences both drawing and taps, while an open popup switches the whole object off.
 */
#include "game/production/unlocks/unlockable_world_ui_shower_view.hpp"

#include "game/presentation/camera/camera_manager.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/signals.hpp"

namespace ladle::world {

FIELDS_OF(UnlockableWorldUI, IconedWorldUIBase, activePlus_, inactivePlus_)
FIELDS_OF(UnlockableWorldUIArrow, IconedWorldUIBase)
FIELDS_OF(UnlockableWorldUIShowerView, ClickableUIOpener, unlockableWorldUI_, unlockableWorldUIArrow_, zoom_)

void UnlockableWorldUI::ShowUI(bool purchasable) {
  // Set before ShowIcon(), because OpenAnim() chooses between pulsing and standing still by it.
  isPurchasable_ = purchasable;
  object().setLocalScale(glm::vec3(1));
  ShowIcon();
  activePlus_->setActive(purchasable);
  inactivePlus_->setActive(!purchasable);
}

void UnlockableWorldUIShowerView::Inject(EconomyContextAccessor& economy, SignalBus& signals, CameraManager& camera,
                                         const CanvasUIsAccessor& screens) {
  economy_ = &economy;
  cameraManager_ = &camera;
  screens_ = &screens;
  auto onPopup = [this](UnlockableType type, bool isOpen) {
    // Popups of other kinds are ignored, and so are all of them until something has been
    // registered.
    if (!isEnding() && offer_ && offer_->UnlockableType == type) object().setActive(!isOpen);
  };
  popups_ += signals.on<UnlockPopupOpenedEvent>([=](auto& event) { onPopup(event.UnlockableType, true); });
  popups_ += signals.on<UnlockPopupClosedEvent>([=](auto& event) { onPopup(event.UnlockableType, false); });
}

void UnlockableWorldUIShowerView::RegisterUI(UnlockableType unlockableType, int unlockableIndex,
                                             const CurrencyValue& currentPrice,
                                             const std::string& unlockableIdentifier) {
  offer_ = UnlockPopupCanvasData{unlockableType, unlockableIdentifier, unlockableIndex, currentPrice};
  // A new offer doesn't uncover the plus while a timer runs. The subscription assigned below
  // replaces the one for the earlier price.
  hidden_ = timerOpened_;
  balance_ = economy_->Get(currentPrice.Identifier()).RegisterToDataChange([this](auto&) { CheckAndUpdateUI(); });
}

void UnlockableWorldUIShowerView::ShowUI() {
  hidden_ = timerOpened_;
  CheckAndUpdateUI();
}

void UnlockableWorldUIShowerView::HideUI() {
  hidden_ = true;
  // Forgets what was drawn, so that the next ShowUI() draws again even if the answer is the same
  // as before.
  shownPurchasable_.reset();
  if (isEnding()) return;
  unlockableWorldUI_->StopUI();
  unlockableWorldUIArrow_->StopUI();
}

void UnlockableWorldUIShowerView::UnlockTimerOpened() {
  timerOpened_ = true;
  HideUI();
}

void UnlockableWorldUIShowerView::CheckAndUpdateUI() {
  if (hidden_ || !offer_ || isEnding()) return;
  bool affordable = economy_->CanAfford(offer_->UnlockableCost);
  // With a price of 40, going from 50 to 60 returns here, and falling to 30 redraws. After
  // HideUI() the old value is empty and equals neither answer, so the first check draws.
  if (std::exchange(shownPurchasable_, affordable) == affordable) return;
  unlockableWorldUI_->ShowUI(affordable);
  unlockableWorldUIArrow_->ShowUI(affordable);
}

void UnlockableWorldUIShowerView::OnObjectClicked() {
  if (hidden_ || !offer_) return;
  RequestCanvas(screens_->UnlockUIIdentifier(), *offer_);
  // Only the popup lets the camera go again, and it has switched this sign off if it came.
  if (!object().isOn()) cameraManager_->CameraStableLock(view_ ? *view_ : object(), zoom_, std::nullopt, 5);
}

}  // namespace ladle::world
