/*
 * Takes one offer from its opening to its answer. OnUIOpened stores the offer, ConstructUI finds
 * the panel of its type and fills it, and ShowButtons runs again whenever the panel's choice or a
 * currency changes. Gems and tickets are paid through Pay, an advertisement through ShowVideo;
 * both pass MayAccept first and end in Report and Accept. cover_ tells whether the popup is open,
 * and isAnswered_ keeps an offer from being answered twice. data_ and panel_ outlast the closing,
 * because an advertisement may end after it.
 */
#include <algorithm>

#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/errors/component_exception.hpp"
#include "foundation/logging/logger.hpp"
#include "game/boosts/offers/boost_offer_types.hpp"
#include "game/boosts/ui/offer_panel.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/open_data.hpp"
#include "game/presentation/canvases/restaurant_cover.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "game/world_core/ticket_price.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {
namespace {

// Is not thrown here: it only wraps the failure of an advertisement for the logger.
struct OfferPopupException : zeph::ComponentException {
  OfferPopupException(std::string_view message, int errorCode) : ComponentException("OfferPopup", message, errorCode) {}
};

}  // namespace

/// Offers a boost for an advertisement, and for a ticket or, to who has none, for gems; double revenue for an
/// advertisement alone. What the boost brings is told by one of the `OfferUIItemMono` below it.
///
/// The time of all offers stands still while it is open. Closing it rejects only an offer that would never time out.
class OfferPopupUIView final : public UICanvasBase<OfferPopupCanvasData> {
 public:
  INJECT(OfferPopupUIView, (zeph::IAdManager & ads, BoostContextAccessor& boosts, EconomyContextAccessor& economy,
                            const CurrencyDefinitionAccessor& currencies, ITimeline& timeline,
                            IUICanvasManager& canvases, const CanvasUIsAccessor& screens, IDataSaveSystem& saves));

  void AcceptClicked();
  void TokenAcceptClicked();

 private:
  // The numbers go out as the State of the analytics event, so changing them changes what is
  // reported.
  enum class Verdict { Accepted = 1, Rejected = 3 };
  DESCRIBED(OfferPopupUIView);
  void OnAwake() override;
  void OnUIOpened(const OfferPopupCanvasData& data) override;
  void OnUIClosed(bool closedByFullscreen) override;
  void OnDismissed() override;
  OfferPopupCanvasData Sample() override;

  void ConstructUI();
  void ShowButtons();
  bool IsRevenue() const { return data_.OfferType == BoostOfferTypes::RevenueBoostString; }
  const CurrencyValue& Price() const;
  bool MayAccept() const;
  Task<> ShowVideo();
  void Pay(const CurrencyValue& price, const std::string& amount);
  void PassToken();
  void Accept();
  void Report(std::string cost, Verdict verdict);

  Ref<Rectangle> animatedPanel_;
  Ref<Label> label_, adText_;
  Ref<ImageView> smallImage_;
  Ref<CanvasGroup> buttons_;
  Ref<RewardedAdButton> adsButton_;
  Ref<MoneyButton> currencyButton_, tokenButton_;
  Ref<zeph::ZephAudioPlayer> boostClaimedAudioPlayer_, deliveryAcceptedAudioPlayer_;

  zeph::IAdManager* ads_ = nullptr;
  BoostContextAccessor* boosts_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  IUICanvasManager* canvases_ = nullptr;
  const CanvasUIsAccessor* screens_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  // Price of a boost in tickets. Its identifier also serves to recognise a payment made with them.
  CurrencyValue token_;

  OfferPopupCanvasData data_;
  Ref<OfferUIItemMono> panel_;
  RestaurantCover cover_, video_;  // the second lasts as long as an advertisement, whatever becomes of the popup
  bool isAnswered_ = false;
};

FIELDS_OF(OfferPopupUIView, CanvasUI, animatedPanel_, label_, adText_, smallImage_, buttons_, adsButton_,
          currencyButton_, tokenButton_, boostClaimedAudioPlayer_, deliveryAcceptedAudioPlayer_)
METHODS(OfferPopupUIView, AcceptClicked, TokenAcceptClicked)

using Afterwards = OfferUIItemMono::Afterwards;
static constexpr const char* adCost = "1-AD";

void OfferPopupUIView::Inject(zeph::IAdManager& ads, BoostContextAccessor& boosts, EconomyContextAccessor& economy,
                              const CurrencyDefinitionAccessor& currencies, ITimeline& timeline,
                              IUICanvasManager& canvases, const CanvasUIsAccessor& screens, IDataSaveSystem& saves) {
  ads_ = &ads;
  boosts_ = &boosts;
  economy_ = &economy;
  // Two separate covers over the same timeline, so that closing the popup does not end the one
  // held for the advertisement.
  cover_ = video_ = RestaurantCover(timeline);
  canvases_ = &canvases;
  screens_ = &screens;
  saves_ = &saves;
  token_ = TicketPrice(currencies);
}

// Opening and closing

void OfferPopupUIView::OnAwake() {
  for (auto* panel : object().getAllBelow<OfferUIItemMono>()) panel->OnAwake();
}

OfferPopupCanvasData OfferPopupUIView::Sample() {
  auto* first = object().getBelow<OfferUIItemMono>();
  return {.OfferType = first->OfferType(), .BoostData = first->Sample()};
}

void OfferPopupUIView::OnUIOpened(const OfferPopupCanvasData& data) {
  // Ends an opening that was not closed before this one, while panel_ is still the old panel. At
  // the first opening the cover is not open and the call returns before it touches the empty
  // panel_.
  OnUIClosed(false);
  data_ = data;
  isAnswered_ = false;
  // Comes before cover_.Open(), so that if it throws for want of a panel, time has not been
  // stopped.
  ConstructUI();
  cover_.Open();

  whileOpen_ += adsButton_->RewardedAdClicked().add([this] { ShowVideo().forget(); });
  whileOpen_ += panel_->ChoiceChanged().add([this] { ShowButtons(); });
  // Price() depends on the offer's type, so data_ has to be set by now.
  for (const std::string& currency : {token_.Identifier(), Price().Identifier()})
    whileOpen_ += economy_->Get(currency).RegisterToDataChange([this](auto&) { ShowButtons(); });
}

void OfferPopupUIView::OnUIClosed(bool) {
  // The cover also serves as the mark that OnClosed is still owed, so a second call does nothing.
  if (!cover_.IsOpen()) return;
  cover_.Close();
  panel_->OnClosed();
}

void OfferPopupUIView::OnDismissed() {
  // The exchange marks the offer as answered and tells whether it already was, so a rejection is
  // reported once, and not at all after an acceptance that left the popup open.
  if (cover_.IsOpen() && !std::exchange(isAnswered_, true)) {
    Report(adCost, Verdict::Rejected);
    // Zero counts as a time limit; only a negative value calls the action, and the action may be
    // absent.
    if (data_.BoostData->OfferTimeoutTime < 0 && data_.RejectAction) data_.RejectAction();
  }
  RequestClose();
}

// What is on offer

void OfferPopupUIView::ConstructUI() {
  // Forgets the last offer's panel, so that an unknown type throws below instead of showing the
  // wrong one.
  panel_ = nullptr;
  for (auto* panel : object().getAllBelow<OfferUIItemMono>()) {
    panel->object().setActive(panel->OfferType() == data_.OfferType);
    if (panel->object().isOn()) panel_ = panel;
  }
  if (!panel_) throw BoostException("OfferPopupUIView: " + CanvasIdentifier() + " has no panel for " + data_.OfferType);
  smallImage_->setIcon(panel_->SmallIcon());
  label_->setKey("World/" + panel_->Title());
  // The last offer may have hidden them through StaysWithoutButtons.
  buttons_->object().setActive(true);
  panel_->Show(*data_.BoostData, whileOpen_);
  // Has to follow Show, as the delivery panel counts the rows that Show switched on.
  animatedPanel_->setSizeDelta({0, panel_->Height()});
}

void OfferPopupUIView::ShowButtons() {
  if (isAnswered_) return;  // they do not change over what they have just taken
  bool hasToken = economy_->CanAfford(token_), isReady = panel_->CanBeAccepted();
  // Of the ticket and currency buttons just one is visible, by whether a ticket can be paid.
  // Double revenue hides both.
  tokenButton_->object().setActive(!IsRevenue() && hasToken);
  tokenButton_->SetCanPurchase({hasToken});
  currencyButton_->object().setActive(!IsRevenue() && !hasToken);
  currencyButton_->SetPrice(Price().Amount(), {economy_->CanAfford(Price())},
                            economy_->Get(Price().Identifier()).IconAddress());
  adText_->setKey(panel_->AdKey(), {{"BoostTime", toText(saturate<int>(panel_->AdAmount()))}});
  // Until the panel has what it needs, such as a dish chosen for the gourmet, the whole group is
  // dimmed and takes no input.
  buttons_->setInteractable(isReady);
  buttons_->setAlpha(isReady ? 1 : 0.5f);
}

const CurrencyValue& OfferPopupUIView::Price() const {
  return IsRevenue() ? boosts_->RevenueBoostCost() : boosts_->Get(data_.OfferType).Cost();
}

// Accepting

bool OfferPopupUIView::MayAccept() const {
  // The cover is tested first because panel_ may be empty before the first opening. The test of
  // video_ stops a second tap or a payment while an advertisement runs. An offer without
  // IsStanding counts as still standing.
  return cover_.IsOpen() && !isAnswered_ && !video_.IsOpen() && panel_->CanBeAccepted() &&
         (!data_.IsStanding || data_.IsStanding());
}

void OfferPopupUIView::AcceptClicked() {
  if (!MayAccept()) return;
  if (economy_->CanAfford(Price())) return Pay(Price(), Price().Amount().ToString());
  // Too few gems lead to the shop at the currency that is short. The offer is neither answered nor
  // reported on this path.
  OpenTrigger trigger = IsRevenue() ? OpenTrigger::OfferPopupRevenueBoost : OpenTrigger::OfferPopup;
  RequestClose();
  canvases_->RequestCanvas(screens_->ShopUIIdentifier(), ShopUIData{"Footer", Price().Identifier(), trigger});
}

void OfferPopupUIView::TokenAcceptClicked() {
  if (MayAccept() && economy_->CanAfford(token_)) Pay(token_, token_.Amount().GetReadableName());
}

void OfferPopupUIView::Pay(const CurrencyValue& price, const std::string& amount) {
  // Set before any currency moves, since each change calls ShowButtons. Otherwise paying with the
  // last ticket would swap the ticket button for the gem one while the popup closes.
  isAnswered_ = true;
  const bool isToken = price.Identifier() == token_.Identifier();
  if (!IsRevenue())
    boosts_->Get(data_.OfferType).ActivateBoost(price);
  else if (isToken)
    economy_->ReduceToken(price);
  else
    boosts_->ActivateRevenueBoost();
  // A payment in tickets has already been seen by those who count them, and passing one more would
  // count it twice.
  if (!isToken) PassToken();
  // Reported before Accept, while the offer is as the player took it. The cost reads as the
  // amount, a dash and the currency's identifier.
  if (data_.OfferType != enumName(BoostId::ProductSaleBoost))
    Report(amount + "-" + price.Identifier(), Verdict::Accepted);
  Accept();
}

Task<> OfferPopupUIView::ShowVideo() {
  if (!MayAccept()) co_return;
  video_.Open();
  // A copy, because the popup can be closed and opened with another offer while the advertisement
  // runs.
  std::string watchedFor = data_.OfferType;
  bool isEarned = false;
  try {
    isEarned = co_await ads_->ShowRewardedAd();
  } catch (const std::exception& failure) {
    Logger().E("Exception at OfferPopupUIView.ShowVideo: {0}", {failure.what()},
               std::make_exception_ptr(OfferPopupException(failure.what(), 0)));
  } catch (const OperationCancelled&) {
  }
  // Reached after a failure or a cancellation too, with isEarned still false, so that time does
  // not stay stopped.
  video_.Close();
  // The reward is dropped if the popup now holds an offer of another type. If it was merely
  // closed, data_ and panel_ are unchanged and the boost is still given.
  if (!isEarned || data_.OfferType != watchedFor) co_return;
  // Comes before PassToken, whose changes to the tickets would otherwise redraw the buttons.
  isAnswered_ = true;
  PassToken();
  Report(adCost, Verdict::Accepted);
  Accept();
}

/// To missions and all who count tickets, every boost costs one.
void OfferPopupUIView::PassToken() {
  EconomyAccessor& tokens = economy_->Get(token_.Identifier());
  // The balance ends where it began. Adding comes first so that it works with no tickets: for a
  // price of 1 it goes 0, 1, 0.
  tokens.AddCurrency(token_.Amount());
  tokens.RemoveCurrency(token_.Amount());
}

void OfferPopupUIView::Accept() {
  if (data_.AcceptAction) data_.AcceptAction();
  panel_->OfferAccepted();
  if (IsRevenue()) saves_->ForceSaveData(false, false).forget();  // the PaidBoostsSystem saves the others
  // A cast of a pointer gives null for other kinds of offer instead of throwing, so here it serves
  // as a test.
  bool isDelivery = dynamic_cast<const DeliveryBoostData*>(data_.BoostData.get());
  (isDelivery ? deliveryAcceptedAudioPlayer_ : boostClaimedAudioPlayer_)->Play();
  // What follows concerns only the popup, which may have been closed during the advertisement; the
  // boost itself has been given by now.
  if (!cover_.IsOpen()) return;
  switch (panel_->AfterAccepting()) {
    case Afterwards::Closes:
      return RequestClose();
    case Afterwards::StaysWithoutButtons:
      // isAnswered_ stays true, so dismissing the popup later is not taken for a rejection.
      return buttons_->object().setActive(false);
    case Afterwards::OffersAgain:
      // Must be cleared first, as ShowButtons does nothing for an answered offer.
      isAnswered_ = false;
      ShowButtons();
  }
}

void OfferPopupUIView::Report(std::string cost, Verdict verdict) {
  const IBoostData& offer = *data_.BoostData;
  // The word Boost is cut from the type, so that "CookBoost" would become
  // "Progression_Boost_Cook". The content comes from the panel, which must still be the one that
  // showed this offer.
  Signals().fire(
      BoostStateChangeAnalyticsEvent{.EventName = "Progression_Boost_" + replaceAll(data_.OfferType, "Boost", ""),
                                     .ID = offer.BoostAnalyticsID,
                                     .Cost = std::move(cost),
                                     .Content = panel_->GetContent(offer),
                                     .State = int(verdict),
                                     .ScreenSequenceID = ScreenSequenceID(),
                                     .TotalBoostCount = offer.BoostTotalCount});
}

}  // namespace ladle::world::inline ui
