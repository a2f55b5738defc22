#include "game/presentation/hud/offline_buttons.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/economy/accessors/absence.hpp"
#include "game/economy/accessors/offline_earning_accessor.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/presentation/canvases/ui_loader.hpp"
#include "game/presentation/panels/scale_loop_tween_anim.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/class.hpp"
#include "kernel/loop.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(CollectOfflineEarningUI)
METHODS(CollectOfflineEarningUI, ButtonClicked)
FIELDS(ActiveManagerViewUI, tag_, remainingDurationText_, animation_)

/// The earnings were worked out when the world's container started, before there was any screen.
Task<> CollectOfflineEarningUI::CheckForMoney() {
  if (earnings_->EarnedAmount <= earnings_->MinimumEarningForClaim()) co_return;
  const Clock& clock = Loop::current().clock();
  auto away = std::chrono::floor<std::chrono::seconds>(clock.steadyUtc() - LastLogOut(*world_, clock));
  const CurrencyValue& income = earnings_->AccumulatedIncome();
  signals_->fire(
      OfflineEarningInfoAnalyticsEvent{"Progression_OfflineEarning_Info", 0, AnalyticsText(income), int(away.count())});
  if (away < std::chrono::minutes(1)) co_return invitations_->NotePopup();  // he goes on where he was
  co_await when([this] { return loader_->LoadingComplete() && IsPlayerFree(*canvases_, tutorials_); });
  canvases_->RequestCanvas(screens_->OfflineIncomeUIIdentifier());
  invitations_->NotePopup();
}

void CollectOfflineEarningUI::ButtonClicked() {
  canvases_->RequestCanvas(screens_->ManagerUIIdentifier());
}

void ActiveManagerViewUI::started() {
  listening_ = earnings_->RegisterToRemainingTimeChange([this](auto remaining) { OnRemainingTimeChanged(remaining); });
}

void ActiveManagerViewUI::OnRemainingTimeChanged(std::chrono::microseconds remaining) {
  bool isActive = earnings_->IsActive();
  if (isActive) remainingDurationText_->setText(times_->ConvertToStringAnchoredToMax(remaining, 2));
  if (std::exchange(wasActive_, isActive) == isActive) return;
  tag_->setActive(isActive);
  if (animation_) isActive ? animation_->StartAnimation() : animation_->StopAnimation();
}

}  // namespace ladle::world::inline ui
