#pragma once
#include <string>

#include "engine/forward.hpp"
#include "game/presentation/camera/forward.hpp"
#include "game/presentation/canvases/forward.hpp"
#include "game/presentation/canvases/unlock_popup_data.hpp"
#include "game/production/signs/iconed_world_ui_base.hpp"
#include "game/world_core/taps/clickable.hpp"
#include "kernel/forward.hpp"

namespace ladle::world {

/// The plus itself: green and pulsing, or grey and still.
class UnlockableWorldUI final : public IconedWorldUIBase {
 public:
  void ShowUI(bool purchasable);

 private:
  DESCRIBED(UnlockableWorldUI);
  Tween OpenAnim() override { return isPurchasable_ ? PositiveYoyoLoopTween() : StableLoopTween(); }

  Ref<Object> activePlus_, inactivePlus_;
  bool isPurchasable_ = false;
};

/// Bobs over what is worth a tap now.
class UnlockableWorldUIArrow final : public IconedWorldUIBase {
 public:
  void ShowUI(bool purchasable) { purchasable ? ShowIcon() : StopUI(); }

 private:
  DESCRIBED(UnlockableWorldUIArrow);
  Tween OpenAnim() override { return UnlockableUIArrowTween(); }
};

/// The plus over the next table, waiter, cook or line, or over the VIP table. One serves a whole kind: its owner moves
/// it on and registers the next price. It follows the balance, opens the unlock popup, and gives way to that popup and
/// to a timer.
class UnlockableWorldUIShowerView final : public ClickableUIOpener {
 public:
  INJECT(UnlockableWorldUIShowerView, (EconomyContextAccessor & economy, SignalBus& signals, CameraManager& camera,
                                       const CanvasUIsAccessor& screens));

  // For its owner
  /// Takes the place of what was registered before.
  void RegisterUI(UnlockableType unlockableType, int unlockableIndex, const CurrencyValue& currentPrice,
                  const std::string& unlockableIdentifier = {});
  void UnRegisterUI() { balance_.end(); }
  /// What the camera shows while the popup is open, if that is not where the plus stands.
  void SetView(Object& view) { view_ = view; }
  /// Until ShowUI() or RegisterUI().
  void HideUI();
  void ShowUI();

  /// What a tap would offer now; none while it is hidden.
  const UnlockPopupCanvasData* Offer() const { return hidden_ || !offer_ ? nullptr : &*offer_; }

  // For the timers. It stays hidden after one, until its owner has something new for it.
  void UnlockTimerOpened();
  void UnlockTimerClosed() { timerOpened_ = false; }

 private:
  DESCRIBED(UnlockableWorldUIShowerView);
  void OnObjectClicked() override;
  void CheckAndUpdateUI();

  Ref<UnlockableWorldUI> unlockableWorldUI_;
  Ref<UnlockableWorldUIArrow> unlockableWorldUIArrow_;
  float zoom_ = 5;  // the camera's size while the popup is open
  Ref<Object> view_;

  EconomyContextAccessor* economy_ = nullptr;
  CameraManager* cameraManager_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  std::optional<UnlockPopupCanvasData> offer_;
  std::optional<bool> shownPurchasable_;  // none while nothing is shown
  bool hidden_ = false, timerOpened_ = false;
  Subscription balance_;
  Subscriptions popups_;
};

}  // namespace ladle::world
