/*
 * Offers the offline earnings on a screen of their own after a long enough absence, and shows how
 * long an active manager still works. The first component runs once from started(): it compares
 * the earnings with the claim minimum, reports them, then waits for loading to end and the player
 * to be free before it requests the screen. The second subscribes in started() and is driven from
 * then on by the remaining-time callback. The two never call each other; both read from
 * OfflineEarningAccessor.
 */
#include "engine/scene/component.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/accessors/absence.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/presentation/panels/scale_loop_tween_anim.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/manager_market.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/describe.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
#include "kernel/task.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// Shows the player once what was earned while he was away, as soon as nothing else has his attention.
class CollectOfflineEarningUI final : public Component {
 public:
  /// Opens the manager's screen.
  void ButtonClicked();

 private:
  DESCRIBED(CollectOfflineEarningUI);
  // CheckForMoney may wait for many frames, so its task is let go and started() returns without
  // it.
  void started() override { CheckForMoney().forget(); }
  Task<> CheckForMoney();

  const OfflineEarningAccessor* earnings_ = nullptr;
  const universe::IWorldManager* world_ = nullptr;
  const UILoader* loader_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  const ITutorialManager* tutorials_ = nullptr;
  SignalBus* signals_ = nullptr;
  Invitations* invitations_ = nullptr;
  WANTS(CollectOfflineEarningUI, earnings_, world_, loader_, canvases_, screens_, maybe(tutorials_), signals_,
        invitations_);
};

/// For how long the manager is still hired. It is not there where none can be.
class ActiveManagerViewUI final : public Component {
  DESCRIBED(ActiveManagerViewUI);
  void started() override;
  void OnRemainingTimeChanged(std::chrono::microseconds remaining);

  Ref<Object> tag_;
  Ref<Label> remainingDurationText_;
  Ref<ScaleLoopTweenAnim> animation_;  // while he works
  OfflineEarningAccessor* earnings_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  const IManagerMarket* market_ = nullptr;
  // The state shown last. It starts as false, so tag_ has to be off until the first active report.
  bool wasActive_ = false;
  Subscription listening_;
  WANTS(ActiveManagerViewUI, earnings_, times_, maybe(market_));
};

FIELDS(CollectOfflineEarningUI)
METHODS(CollectOfflineEarningUI, ButtonClicked)
FIELDS(ActiveManagerViewUI, tag_, remainingDurationText_, animation_)

/// The earnings were worked out when the world's container started, before there was any screen.
Task<> CollectOfflineEarningUI::CheckForMoney() {
  // Reaching the minimum is not enough: with a minimum of 50, an amount of 50 ends here, before
  // the analytics event.
  if (earnings_->EarnedAmount <= earnings_->MinimumEarningForClaim()) co_return;
  const Clock& clock = Loop::current().clock();
  auto away = std::chrono::floor<std::chrono::seconds>(clock.steadyUtc() - LastLogOut(*world_, clock));
  const CurrencyValue& income = earnings_->AccumulatedIncome();
  // Fired before the test for one minute, so short absences are reported too.
  signals_->fire(
      OfflineEarningInfoAnalyticsEvent{"Progression_OfflineEarning_Info", 0, AnalyticsText(income), int(away.count())});
  // The time is rounded down to whole seconds: 59.9 becomes 59 and ends here, 60 goes on to the
  // screen. NotePopup is called on both paths.
  if (away < std::chrono::minutes(1)) co_return invitations_->NotePopup();  // he goes on where he was
  // Both conditions must hold at the same check. tutorials_ is optional and may be passed on as
  // null.
  co_await when([this] { return loader_->LoadingComplete() && IsPlayerFree(*canvases_, tutorials_); });
  canvases_->RequestCanvas(screens_->OfflineIncomeUIIdentifier());
  invitations_->NotePopup();
}

void CollectOfflineEarningUI::ButtonClicked() {
  canvases_->RequestCanvas(screens_->ManagerUIIdentifier());
}

void ActiveManagerViewUI::started() {
  // A missing market counts as one that sells no managers. Returning here also keeps the callback
  // from being registered for an object that is going away.
  if (!market_ || !market_->SellsManagers()) return object().destroy();
  listening_ = earnings_->RegisterToRemainingTimeChange([this](auto remaining) { OnRemainingTimeChanged(remaining); });
}

void ActiveManagerViewUI::OnRemainingTimeChanged(std::chrono::microseconds remaining) {
  bool isActive = earnings_->IsActive();
  if (isActive) remainingDurationText_->setText(times_->ConvertToStringAnchoredToMax(remaining, 2));
  // Reports keep coming while the state stays the same. Only a change passes this line; otherwise
  // StartAnimation would begin the loop anew with each report.
  if (std::exchange(wasActive_, isActive) == isActive) return;
  tag_->setActive(isActive);
  if (animation_) isActive ? animation_->StartAnimation() : animation_->StopAnimation();
}

}  // namespace ladle::world::inline ui
