/*
 * Two popups about the manager who earns while the player is away. The first listens to the
 * remaining time while it is open, and on each report chooses between its active and inactive
 * state and refreshes the bar and text. Its buttons close it and lead on to the shop or to the
 * info popup, which is handed a callback that returns here. The second reads its figures once on
 * opening, and when dismissed queues a flight before it asks to be closed.
 */
#include <chrono>

#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/screens/popups/time_bars.hpp"
#include "game/world_core/interfaces/visual_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// Offers a manager, or tells for how long the one that was hired stays.
class ManagerPopupUIView final : public UICanvasBase<> {
 public:
  INJECT(ManagerPopupUIView, (OfflineEarningAccessor & earnings, const zeph::LocalizedTimeSpanToStringConverter& times,
                              const IVisualAccessor& visuals, Named<int, "ManagerOfflineImpactTime"> managerHours,
                              IUICanvasManager& canvases, const CanvasUIsAccessor& screens)) {
    // Just pointers are kept, so the injected objects must outlive the popup. The methods below
    // use them unchecked and need the injection to have happened.
    earnings_ = &earnings;
    times_ = &times;
    visuals_ = &visuals;
    managerOfflineImpactTime_ = managerHours;
    canvases_ = &canvases;
    screens_ = &screens;
  }
  void OnHireClicked();
  void OnInfoButtonClick();

 private:
  DESCRIBED(ManagerPopupUIView);
  void OnUIOpened() override;
  void ShowRemainingTime(std::chrono::microseconds remaining);

  Ref<ImageView> managerImage_;
  Ref<Object> activeState_, deactiveState_;
  Ref<FillBar> fillbarManager_;
  Ref<Label> progressManagerText_, inactiveHourText_;
  Ref<UIOpenerButton> uiOpener_;

  OfflineEarningAccessor* earnings_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  int managerOfflineImpactTime_ = 0;
};

FIELDS_OF(ManagerPopupUIView, CanvasUI, managerImage_, activeState_, deactiveState_, fillbarManager_,
          progressManagerText_, inactiveHourText_, uiOpener_)
METHODS(ManagerPopupUIView, OnHireClicked, OnInfoButtonClick)

void ManagerPopupUIView::OnUIOpened() {
  // The icon and the hours are set once per opening; the remaining time is what gets refreshed
  // while the popup is open.
  managerImage_->setIcon(visuals_->GetManagerIconAddress());
  inactiveHourText_->setArguments({{"amount", toText(managerOfflineImpactTime_)}});
  // The callback holds this, so the subscription must not outlast the popup; it is kept in
  // whileOpen_ for that reason.
  whileOpen_ += earnings_->RegisterToRemainingTimeChange([this](auto remaining) { ShowRemainingTime(remaining); });
}

void ManagerPopupUIView::ShowRemainingTime(std::chrono::microseconds remaining) {
  // The last tick comes a moment before the timer leaves the save.
  bool hasActiveManager = earnings_->HasOfflineManagerEventInData() && earnings_->IsActive();
  // One of the two states is shown and the other hidden, so a manager whose time runs out while
  // the popup is open turns it into the offer.
  activeState_->setActive(hasActiveManager);
  deactiveState_->setActive(!hasActiveManager);
  // The bar and the time belong to the active state and keep their last values while there is no
  // manager.
  if (!hasActiveManager) return;
  // Each report places the bar directly, without a motion that the next report would have to
  // interrupt.
  fillbarManager_->SetValue(ManagerBarPercent(remaining), {.forceInstant = true});
  progressManagerText_->setArguments({{"time", times_->ConvertToStringLimited(remaining, 3)}});
}

void ManagerPopupUIView::OnHireClicked() {
  RequestClose(true);
  uiOpener_->OpenShopUIFromManager("manager");
}

void ManagerPopupUIView::OnInfoButtonClick() {
  RequestClose();
  // Captures the canvas manager and this popup's identifier by value and not this, since it runs
  // when the info popup is dismissed, after this one was asked to close.
  auto returnToCanvas = [canvases = canvases_, self = CanvasIdentifier()] { canvases->RequestCanvas(self); };
  // The info popup calls it after closing the canvases, so the request to reopen this one is not
  // swept away.
  canvases_->RequestCanvas(screens_->InfoManagerPopupUIIdentifier(), InfoPopupUIData{returnToCanvas});
}

/// Tells what the manager who was just hired will do. However it is closed, she flies to her button.
class ManagerPurchasedPopupUIView final : public UICanvasBase<> {
 public:
  INJECT(ManagerPurchasedPopupUIView, (const OfflineEarningAccessor& earnings, const IVisualAccessor& visuals,
                                       Named<int, "ManagerOfflineImpactTime"> managerHours)) {
    earnings_ = &earnings;
    visuals_ = &visuals;
    managerOfflineImpactTime_ = managerHours;
  }

 private:
  DESCRIBED(ManagerPurchasedPopupUIView);
  void OnUIOpened() override;
  void OnDismissed() override;

  Ref<ImageView> managerImage_;
  Ref<Label> managerInfoText_;
  Ref<SingleFlightManager> flightManager_;

  const OfflineEarningAccessor* earnings_ = nullptr;
  const IVisualAccessor* visuals_ = nullptr;
  int managerOfflineImpactTime_ = 0;
};

FIELDS_OF(ManagerPurchasedPopupUIView, CanvasUI, managerImage_, managerInfoText_, flightManager_)

void ManagerPurchasedPopupUIView::OnUIOpened() {
  managerImage_->setIcon(visuals_->GetManagerIconAddress());
  // The time is already running when the popup opens, so a seven-day offer may have 6 days, 23
  // hours and 59 minutes left. Rounding gives 7, where cutting off would give 6. Twelve hours or
  // less come out as 0.
  auto days = std::chrono::round<std::chrono::days>(earnings_->GetRemainingManagerHour());  // offers differ in that
  // The two figures are unrelated: the days are the time left on the hire, the hours a configured
  // number.
  managerInfoText_->setArguments({{"day", toText(int(days.count()))}, {"hour", toText(managerOfflineImpactTime_)}});
}

void ManagerPurchasedPopupUIView::OnDismissed() {
  flightManager_->QueueFlight("MANAGER", 1);
  RequestClose();
}

}  // namespace ladle::world::inline ui
