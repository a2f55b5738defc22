#pragma once
#include "game/world_core/forward.hpp"
#include "game/world_core/interfaces/decoration_mode.hpp"
#include "kernel/describe.hpp"
#include "kernel/forward.hpp"
#include "kernel/injection/injected.hpp"
#include "kernel/task.hpp"

namespace ladle::world::inline ui {

struct DecorationModeTimes {
  float cloudsAnimDuration = 0.4f;  // the markers wait one and a half times this after the change
  float switchAnimDuration = 0.5f;  // until the paint hides the room
  DESCRIBED(DecorationModeTimes);
};

/// Takes the player into the decoration mode and out of it. `DecorationSwitching{true}` asks for a switch either way,
/// and `DecorationSwitching{false}` tells that it is over. Those who only follow ask for it as `IDecorationMode`.
class DecorationModeUIManager final : public IDecorationMode, public Lifetime {
 public:
  INJECTED(DecorationModeUIManager, (DecorationModeTimes times, EconomyContextAccessor& economy,
                                     const CurrencyDefinitionAccessor& currencies, SignalBus& signals));

  float CloudsAnimDuration() const { return times_.cloudsAnimDuration; }
  float SwitchAnimDuration() const { return times_.switchAnimDuration; }

  bool Visibility() const override { return visibility_; }
  /// At once. Listeners are told also when nothing changes.
  void SetVisibility(bool visible);
  void SwitchVisibility() { SetVisibility(!visibility_); }
  Subscription RegisterToVisibilityChange(std::function<void(bool)> listener) override;

  /// The spots' markers are put aside: one spot has the player's attention, or the mode is not shown.
  bool Focus() const { return focus_; }
  /// Outside the mode it becomes true, whatever is asked.
  void SetFocus(bool focus);
  /// In the mode it calls back at once too.
  Subscription SubscribeToFocusChanged(std::function<void(bool)> listener);

  bool FocusChangeLockedByTutorial = false;

 private:
  Task<> SwitchVisibilityWithAnimation();
  std::string Tokens() const;

  DecorationModeTimes times_;
  EconomyContextAccessor& economy_;
  const CurrencyDefinitionAccessor& currencies_;
  SignalBus& signals_;
  bool visibility_ = false, focus_ = false;
  Event<bool> visibilityChanged_, focusChanged_;
  Subscription listening_;
};

}  // namespace ladle::world::inline ui
