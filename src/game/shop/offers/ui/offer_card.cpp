/*
 * Sells an offer and follows the purchase until the store has answered. A press goes from OnClick
 * to the Pay of the popup's or the shop's card, and Refresh then starts WaitForTheStore, which
 * asks again and again whether the offer is still being paid and finally shows the price or calls
 * OnPurchaseSuccessful. The popup's card turns to its claim layout when the offer becomes
 * purchased, and grants the goods at the press on claim or close. The shop's card claims at once
 * or has the shop show what was bought.
 */
#include "game/shop/offers/ui/offer_card.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/popup_data.hpp"
#include "game/presentation/flights/single_flight_manager.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/shop/offers/shop_offer_accessors.hpp"
#include "game/shop/offers/shop_offer_manager.hpp"
#include "game/shop/offers/shop_offer_popup_system.hpp"
#include "game/shop/offers/ui/offer_elements.hpp"
#include "game/shop/shop_mapping_accessor.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(ShopOfferUIElementView, typedElementComponent_, buyButtonText_, oldPrice_, oldPriceText_)
METHODS(ShopOfferUIElementView, OnClick, OnInfoButtonClicked)
FIELDS_OF(ShopOfferPopupCard, ShopOfferUIElementView, whileOffered_, whenPurchased_, claimButton_, failureText_,
          notice_, noticeText_)
METHODS(ShopOfferPopupCard, OnClaimClicked)
FIELDS_OF(ShopOfferShopCard, ShopOfferUIElementView, ribbon_, claimRewardsWithoutPopup_)

// Any card

ShopOfferUIElementView& ShopOfferUIElementView::MakeAny(zeph::IAssetProvider& assets, const std::string& address,
                                                        const std::string& name, Object& parent) {
  if (auto prefab = assets.Load<Prefab>(address)) {
    Object& made = prefab->make(parent.scene(), &parent, [&](Object& it) { it.setName(name); });
    if (auto* card = made.get<ShopOfferUIElementView>()) return *card;
    // It was already put under the parent, so it has to go before the throw.
    made.destroy();
  }
  throw std::runtime_error("Error while loading ShopOfferElement with name " + address);
}

void ShopOfferUIElementView::Setup(const ShopOfferAccessor& offer, ShopUI* shopUI) {
  offer_ = &offer;
  place_ = shopUI ? ShopOfferPlace::Shop : ShopOfferPlace::Popup;
  typedElementComponent_->Setup(offer, shopUI);
  // Also picks up a purchase that was begun before this card existed, and fills the button in case
  // the prices never come.
  Refresh();
  listening_ += prices_->WhenLoaded([this] { ShowPrices(); });
}

void ShopOfferUIElementView::Clear() {
  listening_ = {};
  typedElementComponent_->Clear();
}

void ShopOfferUIElementView::ShowPrices() {
  // What is bought has no price any more; the button is left as it is.
  if (offer_->OfferState() == ShopOfferState::IsPurchased) return;
  const ShopOfferElementData prices = prices_->GetShopOfferElementData(*offer_);
  auto textOf = [&](Price price) { return ShopUI::GetCurrencyString(prices.Of(price), prices.priceCurrencyIso); };
  if (isPaying_)
    buyButtonText_->setKey("Shop/waiting");
  else
    buyButtonText_->setText(prices.IsKnown() ? textOf(PriceToPay()) : "...");
  // The old price makes sense only beside a lower one. At 4.99 instead of 9.99 it is shown, but
  // not once the shop's card asks for 9.99 itself.
  oldPrice_->setActive(prices.DiscountPercent() > 0 && PriceToPay() == Price::Discounted);
  oldPriceText_->setText(textOf(Price::Undiscounted));
  typedElementComponent_->ShowValue(prices);
}

const std::string& ShopOfferUIElementView::ProductId() const {
  return offer_->Definition().undiscountedProductIdentifier;
}

// The goods go by the undiscounted product even when the discounted one is paid. That is why
// IsPending and Claim are asked with ProductId(), whatever the price was.
PersistentPendingPurchaseData ShopOfferUIElementView::Goods(Price price) const {
  const SingleShopOfferData& offer = offer_->Definition();
  return {.identifier = ProductId(),
          .lastTransactionID = "",
          .offerID = offer.identifier,
          .isOffer = true,
          .purchaseType = "-1",
          .contents = offer.offerContents,
          .offerActivationDuration = offer.offerActivationDuration,
          .worldIdentifier = offer.isUniversal ? "" : offer.shopOfferWorldId,
          .isDiscounted = price == Price::Discounted,
          .isFromPopup = place_ == ShopOfferPlace::Popup};
}

bool ShopOfferUIElementView::IsBeingPaid() const {
  return purchases_->IsBeingPaid(Goods(PriceToPay()));
}

void ShopOfferUIElementView::OnClick() {
  if (IsBeingPaid() || offer_->OfferState() == ShopOfferState::IsPurchased) return;
  // Read once, so that the report, the product to pay and the goods agree on the price.
  const Price price = PriceToPay();
  prices_->Report(*offer_, ShopOfferAnalyticsProgressionState::PurchaseClicked, place_, price);
  Pay(price == Price::Discounted ? offer_->Definition().discountedProductIdentifier : ProductId(), Goods(price));
  // Must follow Pay: only a purchase that is under way makes Refresh start to wait and the button
  // say so.
  Refresh();
}

void ShopOfferUIElementView::Refresh() {
  // isPaying_ allows one wait at a time, however often Refresh is called.
  if (!isPaying_ && IsBeingPaid()) WaitForTheStore().forget();
  ShowPrices();
}

Task<> ShopOfferUIElementView::WaitForTheStore() {
  // Set before the first co_await, so that the ShowPrices that follows in Refresh finds it.
  isPaying_ = true;
  auto isAnswered = [this] { return !IsBeingPaid(); };
  CancelSource patience;
  patience.cancelAfter(ShopUI::Patience, TimeKind::Real);
  // False when patience ran out first. The player is told once, and the wait then goes on without
  // a limit.
  if (!co_await when(isAnswered, patience.token()).quietly()) {
    OnStoreIsSlow();
    co_await when(isAnswered);
  }
  isPaying_ = false;
  ShowPrices();
  // If the store refused, the state is another one, and ShowPrices has already brought the price
  // back for a new try.
  if (offer_->OfferState() == ShopOfferState::IsPurchased) OnPurchaseSuccessful();
}

void ShopOfferUIElementView::OnInfoButtonClicked() {
  canvases_->RequestCanvas(screens_->InfoManagerPopupUIIdentifier(), InfoPopupUIData{WayBack()},
                           CanvasOpenType::ClearStack);
}

// In the popup

void ShopOfferPopupCard::Setup(const ShopOfferAccessor& offer, Object& closeButton) {
  ShopOfferUIElementView::Setup(offer, nullptr);
  closeButton_ = closeButton;
  listening_ +=
      manager_->RegisterToOfferStateChanged(ShopOfferState::IsPurchased, [this](auto& changed, bool hasStarted) {
        // Changes of other offers arrive here too, and so does the end of the purchased state.
        if (&changed == offer_ && hasStarted) SwitchToClaimLayout();
      });
}

void ShopOfferPopupCard::Pay(std::string costProductId, PersistentPendingPurchaseData goods) {
  // What it said concerned an earlier try.
  notice_->Close();
  purchases_->Buy(std::move(costProductId), std::move(goods)).forget();
}

void ShopOfferPopupCard::OnStoreIsSlow() {
  // The player may have closed the popup while the store was thinking.
  if (canvases_->IsCanvasOpen(screens_->ShopOfferUIIdentifier())) Tell(ShopUI::SlowKey);
}

void ShopOfferPopupCard::Tell(const std::string& key) {
  noticeText_->setKey(key);
  notice_->Open();
}

void ShopOfferPopupCard::SwitchToClaimLayout() {
  isOwed_ = true;
  notice_->Close();
  closeButton_->setActive(false);
  // Kept in goods_, because StartFlights needs them after the purchase has been claimed.
  goods_ = mapping_->ContentsOf(ProductId(), true);
  typedElementComponent_->SwitchToClaimLayout(goods_);
  for (auto& part : whileOffered_) part->setActive(false);
  for (auto& part : whenPurchased_) part->setActive(true);
  if (auto* fanfare = object().get<zeph::ZephAudioPlayer>()) fanfare->Play();
}

bool ShopOfferPopupCard::Grant() {
  // Nothing was bought, so nothing stands in the way of closing.
  if (!isOwed_) return true;
  // A purchase that is no longer pending has been dealt with elsewhere: it counts as granted, but
  // without the event.
  if (purchases_->IsPending(ProductId())) {
    // isOwed_ stays true, so the next press tries again.
    if (!purchases_->Claim(ProductId())) return false;
    signals_->fire(ShopOfferRealizedEvent{offer_->Identifier()});
  }
  isOwed_ = false;
  return true;
}

void ShopOfferPopupCard::OnClaimClicked() {
  // Has to be asked before Grant, which clears isOwed_; afterwards there would be no flights and
  // no manager's popup.
  const bool bringsGoods = isOwed_ && purchases_->IsPending(ProductId());
  hasFailed_ = !Grant();
  if (hasFailed_) {
    // From now on OnCloseClicked closes without another try.
    closeButton_->setActive(true);
    return failureText_->Float();
  }
  // The flights start from the claim button, so they are queued before its popup closes.
  if (bringsGoods) StartFlights();
  canvases_->CloseCanvas(screens_->ShopOfferUIIdentifier());
  if (bringsGoods && offer_->Definition().isManagerOffer)
    canvases_->RequestCanvas(screens_->ManagerClaimPopupUIIdentifier(), CanvasOpenType::Additive);
}

void ShopOfferPopupCard::OnCloseClicked() {
  if (hasFailed_)
    canvases_->CloseCanvas(screens_->ShopOfferUIIdentifier());
  else
    OnClaimClicked();
}

void ShopOfferPopupCard::StartFlights() {
  for (auto& [content, hours] : goods_) {
    // Goods of other kinds are granted without a flight.
    if (content.contentType != ShopContentType::CurrencyOffer) continue;
    const CurrencyValue currency = content.currencyContent.GetCurrencyValue().Abs();
    flights_->QueueFlight(currency.Identifier(), currency.Amount(), claimButton_.get());
  }
}

std::function<void()> ShopOfferPopupCard::WayBack() const {
  // Captures copies and not the card, which may be gone when the player comes back. An offer that
  // has ended meanwhile is not opened again.
  return [canvases = canvases_, popup = std::string(screens_->ShopOfferUIIdentifier()), offer = offer_] {
    if (offer->IsOffered()) canvases->RequestCanvas(popup, ShopOfferUICanvasData{offer->Identifier()});
  };
}

// In the shop

void ShopOfferShopCard::Setup(const ShopOfferAccessor& offer, ShopUI& shopUI) {
  shopUI_ = shopUI;
  ShopOfferUIElementView::Setup(offer, &shopUI);
  // Runs when an offer starts and when it ends, as PriceToPay changes with both: a card at 4.99
  // goes to 9.99 when the time is up.
  listening_ += manager_->RegisterToOfferStateChanged(ShopOfferState::Offered, [this](auto&, bool) { ShowPrices(); });
}

void ShopOfferShopCard::SetActiveRibbon(bool active) {
  if (ribbon_) ribbon_->setActive(active);
}

auto ShopOfferShopCard::PriceToPay() const -> Price {
  return offer_->IsOffered() ? Price::Discounted : Price::Undiscounted;
}

void ShopOfferShopCard::Pay(std::string costProductId, PersistentPendingPurchaseData goods) {
  shopUI_->Pay(std::move(costProductId), std::move(goods)).forget();
}

void ShopOfferShopCard::OnPurchaseSuccessful() {
  if (!canvases_->IsCanvasOpen(screens_->ShopUIIdentifier())) return;  // its popup comes to the player
  // Claim is tried only on a card that is marked for it. If it fails, the purchase is shown like
  // any other.
  if (claimRewardsWithoutPopup_ && purchases_->Claim(ProductId())) {
    prices_->ReportClaimedAtOnce(*offer_);
    shopUI_->CloseUIAndRequestManagerUI();
  } else {
    shopUI_->ShowPurchasedItems({.productId = ProductId(), .isOffer = true}).forget();
  }
}

std::function<void()> ShopOfferShopCard::WayBack() const {
  // Holds its own copy of the identifier, so it does not depend on this card.
  return [canvases = canvases_, shop = std::string(screens_->ShopUIIdentifier())] {
    canvases->RequestCanvas(shop, ShopUIData{"Footer", "manager", OpenTrigger::Manager});
  };
}

}  // namespace ladle::world::inline ui
