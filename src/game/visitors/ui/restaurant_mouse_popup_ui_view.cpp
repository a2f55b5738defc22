/*
 * Shows what a caught mouse brings and pays it out, plain or multiplied. Opening marks the reward
 * as owed, and Earn clears that mark before it pays, so further calls do nothing. Taking it plain
 * only asks to close and leaves the payment to OnUIClosed, while a ticket or a watched
 * advertisement pays first and closes afterwards. As long as an advertisement runs, isWatching_
 * blocks the buttons and makes OnUIClosed leave the payment to AdButtonClicked.
 */
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "game/economy/visitors/restaurant_mouse_data_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/ui_openers.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/visitors/restaurant_mouse_path_manager.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/screen_events.hpp"
#include "game/world_core/ticket_price.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {

/// What the caught mouse has dropped: as it is, or multiplied for an advertisement or a ticket. It is paid once, and
/// as it is when the popup has to give way before the player has chosen.
class RestaurantMousePopupUIView final : public UICanvasBase<RestaurantMousePopupData> {
 public:
  INJECT(RestaurantMousePopupUIView, (RestaurantMouseDataAccessor & mouse, const CurrencyDefinitionAccessor& currencies,
                                      EconomyContextAccessor& economy, zeph::IAdManager& ads,
                                      IUICanvasManager& canvases, const CanvasUIsAccessor& screens));

  void TakeButtonClicked();
  void TokenButtonClicked();

 private:
  enum class Multiplied { No, ByAdvertisement, ByToken };

  DESCRIBED(RestaurantMousePopupUIView);
  void OnUIOpened(const RestaurantMousePopupData&) override;
  void OnUIClosed(bool) override;
  // Passes the same checks as the button, so a dismissal during the opening delay or an
  // advertisement does nothing.
  void OnDismissed() override { TakeButtonClicked(); }
  RestaurantMousePopupData Sample() override { return {"World"}; }
  Task<> AllowTaps();
  Task<> AdButtonClicked();
  void Earn(Multiplied multiplied);

  Ref<Label> amount_, adButtonText_, btButtonText_;
  Ref<SingleFlightManager> flightManager_;
  std::vector<Ref<Object>> scIcon_, hcIcon_;
  Ref<RewardedAdButton> rewardedAdButton_;
  Ref<MoneyButton> tokenButton_;
  float openAnimTime_ = 0.5f;  // who taps at a mouse taps more than once

  RestaurantMouseDataAccessor* mouse_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  zeph::IAdManager* ads_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  CurrencyValue token_;
  // isOwed_ lasts from opening to payment, interactable_ from the end of the opening delay to
  // closing, isWatching_ as long as the advertisement runs, which may be longer than the popup is
  // open.
  bool isOwed_ = false, interactable_ = false, isWatching_ = false;
};

FIELDS_OF(RestaurantMousePopupUIView, CanvasUI, amount_, adButtonText_, btButtonText_, flightManager_, scIcon_, hcIcon_,
          rewardedAdButton_, tokenButton_, openAnimTime_)
METHODS(RestaurantMousePopupUIView, TakeButtonClicked, TokenButtonClicked)

void RestaurantMousePopupUIView::Inject(RestaurantMouseDataAccessor& mouse,
                                        const CurrencyDefinitionAccessor& currencies, EconomyContextAccessor& economy,
                                        zeph::IAdManager& ads, IUICanvasManager& canvases,
                                        const CanvasUIsAccessor& screens) {
  mouse_ = &mouse;
  economy_ = &economy;
  ads_ = &ads;
  canvases_ = &canvases;
  screens_ = &screens;
  token_ = TicketPrice(currencies);
}

void RestaurantMousePopupUIView::OnUIOpened(const RestaurantMousePopupData&) {
  isOwed_ = true;
  AllowTaps().forget();
  // SCDeclined picks one of the two sets of icons, and the other is hidden.
  for (auto& icon : scIcon_) icon->setActive(!mouse_->SCDeclined());
  for (auto& icon : hcIcon_) icon->setActive(mouse_->SCDeclined());
  amount_->setText(mouse_->GetEarning().Amount().GetReadableName());
  for (auto& label : {adButtonText_, btButtonText_}) label->setArguments({{"Amount", toText(mouse_->GetMultiplier())}});
  whileOpen_ += rewardedAdButton_->RewardedAdClicked().add([this] { AdButtonClicked().forget(); });
  // Follows the balance, so the button changes when tickets are bought in the shop that
  // TokenButtonClicked opens.
  whileOpen_ += economy_->Get(token_.Identifier()).RegisterToDataChange([this](auto&) {
    tokenButton_->SetCanPurchase({economy_->CanAfford(token_), true});
  });
}

Task<> RestaurantMousePopupUIView::AllowTaps() {
  // The token ties the delay to this opening: a wait left over from a closed popup must not allow
  // taps in the next one.
  co_await seconds(openAnimTime_, CloseCancellationToken());
  interactable_ = true;
}

void RestaurantMousePopupUIView::OnUIClosed(bool) {
  interactable_ = false;
  // Pays plain if nothing has been chosen. After a multiplied payment isOwed_ is false already,
  // and Earn returns at once.
  if (!isWatching_) Earn(Multiplied::No);
}

// The three ways to take it

void RestaurantMousePopupUIView::TakeButtonClicked() {
  if (interactable_ && !isWatching_) RequestClose();
}

Task<> RestaurantMousePopupUIView::AdButtonClicked() {
  if (!interactable_ || isWatching_) co_return;
  // Taken before the wait, so that it belongs to this opening and tells afterwards whether the
  // popup was closed meanwhile.
  CancelToken opening = CloseCancellationToken();
  isWatching_ = true;
  bool isWatched = co_await ads_->ShowRewardedAd();
  isWatching_ = false;
  // Not watched and still open: nothing is paid, and the player may choose again. Not watched but
  // closed: the plain reward is paid here, since OnUIClosed has skipped it. Watched: the multiple
  // is paid, open or closed.
  if (!isWatched && !opening.isCancelled()) co_return;
  Earn(isWatched ? Multiplied::ByAdvertisement : Multiplied::No);
  if (!opening.isCancelled()) RequestClose();
}

void RestaurantMousePopupUIView::TokenButtonClicked() {
  // Stands before ReduceToken, so that a second tap after the payment costs no second ticket.
  if (!isOwed_ || isWatching_) return;
  // Without enough tickets the shop opens on top. The reward stays owed and the popup keeps all
  // its choices.
  if (!mouse_->CanAffordMoreRewardPrice(token_))
    return OpenShopOverPopup(*canvases_, *screens_, Signals(), token_.Identifier());
  mouse_->ReduceToken(token_);
  Earn(Multiplied::ByToken);
  RequestClose();
}

void RestaurantMousePopupUIView::Earn(Multiplied multiplied) {
  // Reads and clears the mark in one step. The RequestClose after a multiplied payment leads to
  // OnUIClosed, whose plain Earn must find nothing due.
  if (!std::exchange(isOwed_, false)) return;
  bool isPlain = multiplied == Multiplied::No;
  // Used for the flight alone; mouse_->Earn is told the kind of payment, not the amount. An
  // earning of 50 with a multiplier of 3 flies as 150, or as 50 when plain.
  CurrencyValue earned = mouse_->GetEarning() * float(isPlain ? 1 : mouse_->GetMultiplier());
  mouse_->Earn(!isPlain, multiplied == Multiplied::ByToken);
  if (isPlain) mouse_->RewardDeclined();
  flightManager_->QueueFlight(earned.Identifier(), earned.Amount(), Rectangle::of(amount_->object()));
}

}  // namespace ladle::world::inline ui
