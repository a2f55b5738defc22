/*
 * Turns the signals of an inspection into a button with a running ring, and opens the inspector's
 * popup when the screen has room for it. The handlers are registered in created(), which needs the
 * pointers that Inject sets. A popup request that comes from a signal is a coroutine that waits
 * for a free moment, while OpenPopup goes straight to the canvas manager. The popup's own closing
 * is heard as well, so a fine that is not zero brings it back.
 */
#include <cmath>

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "foundation/logging/logger.hpp"
#include "game/economy/visitors/inspector_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/presentation/widgets/haptic_player.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/events/service_events.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// A ring that runs down with the inspector's time.
class InspectorButtonUI final : public Component {
 public:
  void SetUp(float duration) {
    // The duration is both maximum and first value, so the ring starts full: 90 s gives 9000 of
    // 9000.
    fillCircle_->SetMaxValue(GetIntegerFillValue(duration));
    AdjustTime(duration, {.forceInstant = true});
  }
  void AdjustTime(float timeLeft, Filling how = {}) {
    fillCircle_->SetValue(GetIntegerFillValue(timeLeft), how);
    // The text gets whole seconds, cut off and not rounded: with 59.5 s left the ring stands at
    // 5950 and the text is made from 59 s.
    remainingDurationText_->setText(times_->ConvertToString(std::chrono::seconds(int(timeLeft))));
  }

 private:
  DESCRIBED(InspectorButtonUI);
  // Hundredths of a second, since the bar counts in whole numbers. Rounding up keeps the value
  // above 0 as long as time is left: 0.001 s still gives 1.
  static int GetIntegerFillValue(float seconds) { return int(std::ceil(seconds * 100)); }

  Ref<FillBar> fillCircle_;
  Ref<Label> remainingDurationText_;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  WANTS(InspectorButtonUI, times_);
};

FIELDS(InspectorButtonUI, fillCircle_, remainingDurationText_)

/// Has the inspector's button on the head-up display during his countdown. Opens his popup at a world's first visit,
/// at the end of each, and again for as long as a fine is due.
class InspectorUI final : public Component {
 public:
  INJECT(InspectorUI,
         (InspectorAccessor & accessor, SignalBus& signals, zeph::IZephLogger& logger, IDecorationMode& decorationMode,
          IUICanvasManager& canvases, const CanvasUIsAccessor& screens, const UILoader& loader));
  void OpenPopup();

 private:
  DESCRIBED(InspectorUI);
  void created() override;
  void SpawnOrRefreshNotification();
  void UpdateTime(float remainingTime);
  void InspectionDone();
  void ShowButton(bool isCounting);
  Task<> RequestInspectorPopup();

  Ref<InspectorButtonUI> button_;
  Ref<zeph::ZephAudioPlayer> audioPlayer_;
  Ref<HapticPlayer> hapticPlayer_;

  InspectorAccessor* accessor_ = nullptr;
  SignalBus* signals_ = nullptr;
  zeph::IZephLogger* logger_ = nullptr;
  IDecorationMode* decorationMode_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const UILoader* loader_ = nullptr;
  std::string popup_;
  // What the countdown wants, kept apart from what is shown: decoration mode may hide the button
  // meanwhile, and this brings it back afterwards.
  bool buttonActive_ = false;
  Subscriptions listening_;
};

FIELDS(InspectorUI, button_, audioPlayer_, hapticPlayer_)
METHODS(InspectorUI, OpenPopup)

void InspectorUI::Inject(InspectorAccessor& accessor, SignalBus& signals, zeph::IZephLogger& logger,
                         IDecorationMode& decorationMode, IUICanvasManager& canvases, const CanvasUIsAccessor& screens,
                         const UILoader& loader) {
  accessor_ = &accessor;
  signals_ = &signals;
  logger_ = &logger;
  decorationMode_ = &decorationMode;
  canvases_ = &canvases;
  loader_ = &loader;
  popup_ = screens.InspectorUIIdentifier();
}

void InspectorUI::created() {
  // The value passed in is ignored, as ShowButton asks decorationMode_ itself. It gets the kept
  // state back, so only the visibility can change here.
  listening_ += decorationMode_->RegisterToVisibilityChange([this](bool) { ShowButton(buttonActive_); });
  listening_ += signals_->on<InspectionStartedEvent>([this](auto&) { SpawnOrRefreshNotification(); });
  listening_ += signals_->on<InspectionTimeUpdateEvent>([this](auto& event) { UpdateTime(event.RemainingTime); });
  listening_ += signals_->on<InspectionEndedEvent>([this](auto&) { InspectionDone(); });
  // Nothing else leads back to a fine whose popup has had to give way.
  listening_ += signals_->on<OnUIScreenClosed>([this](const OnUIScreenClosed& screen) {
    if (screen.Identifier == popup_ && !accessor_->CheckIfZeroFineFromPersistentData())
      RequestInspectorPopup().forget();
  });
}

void InspectorUI::SpawnOrRefreshNotification() {
  ShowButton(true);
  button_->SetUp(float(accessor_->InspectingDurationSeconds()));
  audioPlayer_->Play();
  hapticPlayer_->Play();
  // The popup is forced once only. That is noted right after the request and not when the popup
  // opens, because the request may wait for many frames.
  if (accessor_->InspectorPopupForcedBefore()) return;
  RequestInspectorPopup().forget();
  accessor_->FirstInspectorPopupHappened();
}

void InspectorUI::UpdateTime(float remainingTime) {
  button_->AdjustTime(remainingTime);
  // The button goes as soon as the time is up, without waiting for InspectionEndedEvent.
  // InspectionDone then hides it once more, which does no harm.
  if (remainingTime <= 0) ShowButton(false);
}

void InspectorUI::InspectionDone() {
  ShowButton(false);
  RequestInspectorPopup().forget();
}

void InspectorUI::ShowButton(bool isCounting) {
  buttonActive_ = isCounting;
  button_->object().setActive(isCounting && !decorationMode_->Visibility());
}

// The event is fired ahead of the request, so a tap is counted whatever becomes of the popup. None
// of the conditions in RequestInspectorPopup apply here.
void InspectorUI::OpenPopup() {
  constexpr int openedByButton = 1;
  signals_->fire(RestaurantInspectorAnalyticsEvent{openedByButton, AnalyticsText(accessor_->Fine)});
  canvases_->RequestCanvas(popup_);
}

/// However the popup comes to be open, that answers all requests that wait.
Task<> InspectorUI::RequestInspectorPopup() {
  // Until loading is complete nothing else is asked. Then an open popup ends the wait at once;
  // without that branch the request would outlast the popup and open it again later. Otherwise no
  // popup may be open, no finger on the screen and the inspection not frozen.
  co_await nextFrameWhen([this] {
    if (!loader_->LoadingComplete()) return false;
    return canvases_->IsCanvasOpen(popup_) ||
           (!canvases_->IsAnyPopupOpen() && !canvases_->IsPlayerTouching() && !accessor_->FreezeInspection());
  });
  // The callers do not await this task, so a failure is reported here. The request is not repeated
  // after it.
  try {
    // Asked again, because the wait also ends for a popup that is open already.
    if (!canvases_->IsCanvasOpen(popup_)) canvases_->RequestCanvas(popup_);
  } catch (const std::exception&) {
    logger_->E("Couldn't request InspectorPopupUI", {}, std::current_exception());
  }
}

}  // namespace ladle::world::inline ui
