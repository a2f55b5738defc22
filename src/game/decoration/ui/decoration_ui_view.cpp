/*
 * Locks the buttons around a switch of the decoration mode and moves the token panel with it. A
 * press fires DecorationSwitching, which comes back to OnSwitching here; the same event with Open
 * false ends the lock. A separate status event turns the listed objects on or off.
 */
#include "game/decoration/ui/decoration_ui_view.hpp"

#include "engine/ui/button.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"

namespace ladle::world::inline ui {

FIELDS(DecorationUIView, decorationTokenUIManager_, openButton_, exitButton_, blockerUI_,
       objectsActiveInDecorationMode_)
METHODS(DecorationUIView, SwitchDecoration)

void DecorationUIView::started() {
  listening_ +=
      signals_->on<DecorationSwitching>([this](const DecorationSwitching& event) { OnSwitching(event.Open); });
  listening_ += signals_->on<DecorationStatusEvent>([this](const DecorationStatusEvent& event) {
    for (auto& each : objectsActiveInDecorationMode_)
      if (each) each->setActive(event.IsOpen);
  });
}

void DecorationUIView::SwitchDecoration() {
  signals_->fire(DecorationSwitching{true});
}

void DecorationUIView::OnSwitching(bool begins) {
  if (openButton_) openButton_->setInteractable(!begins);
  exitButton_->setInteractable(!begins);
  blockerUI_->setActive(begins);
  auto* panel = decorationTokenUIManager_.get();
  // A visible mode at the start means that it is being left, at the end that it has been entered;
  // otherwise the panel stays where it is.
  if (panel && mode_->Visibility()) begins ? panel->ClosingAnim() : panel->OpeningAnim();
}

}  // namespace ladle::world::inline ui
