/*
 * Fills the popup from the data it is opened with, ignores dismissals for the first second, then
 * closes on the first one accepted and, in the claim state, pays the reward in a task that runs on
 * by itself. data_ carries the opening state from OnUIOpened to OnDismissed and to the info popup,
 * whose callback asks for this popup again with the same data.
 */
#include "engine/ui/graphics/label.hpp"
#include "game/decoration/ui/decoration_reward_canvas_data.hpp"
#include "game/economy/decoration/decoration_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

/// Tells of the gems for a wholly decorated restaurant, and pays them when they are due.
class DecorationRewardPopupUI final : public UICanvasBase<DecorationRewardCanvasData> {
 public:
  void OnInfoButtonClick();

 private:
  DESCRIBED(DecorationRewardPopupUI);
  void OnUIOpened(const DecorationRewardCanvasData& data) override;
  DecorationRewardCanvasData Sample() override { return {false, decorations_->RewardAmount()}; }
  void OnDismissed() override;
  Task<> AcceptTapsSoon(CancelToken token);
  Task<> Claim(int amount);

  Ref<Object> claimState_, infoState_;
  Ref<Label> rewardAmountText_;

  DecorationAccessor* decorations_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  const CurrencyDefinitionAccessor* currencies_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  SingleFlightManager* flights_ = nullptr;
  DecorationRewardCanvasData data_;
  bool isInteractable_ = false;
  WANTS(DecorationRewardPopupUI, decorations_, economy_, currencies_, canvases_, screens_, saves_, maybe(flights_));
};

FIELDS_OF(DecorationRewardPopupUI, CanvasUI, claimState_, infoState_, rewardAmountText_)
METHODS(DecorationRewardPopupUI, OnInfoButtonClick)

void DecorationRewardPopupUI::OnUIOpened(const DecorationRewardCanvasData& data) {
  data_ = data;
  claimState_->setActive(data.IsClaimState);
  infoState_->setActive(!data.IsClaimState);
  rewardAmountText_->setText(toText(data.RewardAmount));
  AcceptTapsSoon(CloseCancellationToken()).forget();
}

Task<> DecorationRewardPopupUI::AcceptTapsSoon(CancelToken token) {
  // Cleared at each opening, so that a tap left over from the screen before cannot dismiss the
  // popup within its first second.
  isInteractable_ = false;
  co_await seconds(1, token);
  isInteractable_ = true;
}

/// Whichever way he closes it, a reward that is due is his.
void DecorationRewardPopupUI::OnDismissed() {
  // The exchange lets one dismissal through for each opening: a second quick tap finds false and
  // cannot start another claim.
  if (!std::exchange(isInteractable_, false)) return;
  RequestClose();
  if (data_.IsClaimState) Claim(data_.RewardAmount).forget();
}

/// It counts as claimed only with the payment: a game that ends before that offers it again.
Task<> DecorationRewardPopupUI::Claim(int amount) {
  // The amount came by value, so a later opening that overwrites data_ during this wait does not
  // change what is paid.
  if (canvases_->IsDecorationModeActive()) {  // where the gems have no counter to fly to
    Signals().fire(DecorationSwitching{true});
    co_await seconds(1.5);
  }
  // Asked after the wait, as another claim may have been paid meanwhile. Nothing is awaited from
  // here to the payment, so two claims on one thread cannot both get past this.
  if (decorations_->RewardClaimed()) co_return;
  std::string gems = currencies_->GetDefinedCurrency(DefinedCurrency::HardCurrency);
  decorations_->SetClaim();
  economy_->Get(gems).AddCurrency(amount);
  // The save is requested once both the claim and the gems are in place, so that it does not catch
  // one without the other.
  saves_->ForceSaveData(false, false).forget();
  if (flights_) flights_->QueueFlight(gems, amount);
}

void DecorationRewardPopupUI::OnInfoButtonClick() {
  // The captures are copies and leave out this, so the callback does not depend on the popup still
  // being there when it is called.
  auto returnToCanvas = [canvases = canvases_, identifier = CanvasIdentifier(), data = data_] {
    canvases->RequestCanvas(identifier, data);
  };
  RequestClose();
  canvases_->RequestCanvas(screens_->InfoDecorationRewardPopupUIIdentifier(), InfoPopupUIData{returnToCanvas});
}

}  // namespace ladle::world::inline ui
