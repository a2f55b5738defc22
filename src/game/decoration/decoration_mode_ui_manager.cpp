/*
 * Switches the decoration mode on and off when a DecorationSwitching signal with Open set arrives.
 * The request starts a task that waits, flips the visibility, reports the new state with status
 * and analytics signals, waits again and signals that the switch is over. Visibility and focus are
 * kept here and passed on to listeners, and focus depends on visibility.
 */
#include "game/decoration/decoration_mode_ui_manager.hpp"

#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/listeners.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(DecorationModeTimes, cloudsAnimDuration, switchAnimDuration)

DecorationModeUIManager::DecorationModeUIManager(DecorationModeTimes times, EconomyContextAccessor& economy,
                                                 const CurrencyDefinitionAccessor& currencies, SignalBus& signals)
    : times_(times), economy_(economy), currencies_(currencies), signals_(signals) {
  listening_ = signals.on<DecorationSwitching>([this](const DecorationSwitching& request) {
    // The closing DecorationSwitching{false} comes through here too; without this check it would
    // start the next switch.
    if (request.Open) SwitchVisibilityWithAnimation().forget();
  });
}

void DecorationModeUIManager::SetVisibility(bool visible) {
  visibility_ = visible;
  visibilityChanged_(visible);
}

Subscription DecorationModeUIManager::RegisterToVisibilityChange(std::function<void(bool)> listener) {
  return visibilityChanged_.add(std::move(listener));
}

void DecorationModeUIManager::SetFocus(bool focus) {
  focus_ = focus || !visibility_;
  focusChanged_(focus_);
}

Subscription DecorationModeUIManager::SubscribeToFocusChanged(std::function<void(bool)> listener) {
  return Register(focusChanged_, std::move(listener), visibility_ ? InstantCall::Yes : InstantCall::No, focus_);
}

Task<> DecorationModeUIManager::SwitchVisibilityWithAnimation() {
  co_await seconds(times_.switchAnimDuration);
  SwitchVisibility();
  // The flip is already done, so this tells where the switch has led, not where it started.
  if (visibility_) {
    signals_.fire(DecorationStatusEvent{true});
    signals_.fire(UIOpenAnalyticsEvent{"Visual_Open_DecorMode", "Button", Tokens(), 0});
  } else {
    // With visibility_ already false this sets focus_ to true: false || !false.
    SetFocus(false);
    signals_.fire(DecorationStatusEvent{false});
    signals_.fire(UICloseAnalyticsEvent{"Visual_Closed_DecorMode", "Button", Tokens(), 0, 0});
  }
  co_await seconds(1);
  signals_.fire(DecorationSwitching{false});
}

std::string DecorationModeUIManager::Tokens() const {
  return economy_.Get(currencies_.GetDefinedCurrency(DefinedCurrency::DecorationCurrency))
      .CurrentAmount()
      .GetReadableName();
}

}  // namespace ladle::world::inline ui
