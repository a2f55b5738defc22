/*
 * Sells the pass in a popup and follows the purchase until the store answers. An opening takes its
 * pass from the world in the data, draws rewards and buttons, and subscribes to prices, answers,
 * the purchase and the event. A tap on the purchase button starts a limited wait that locks the
 * popup, and then hands the purchase to the seller. The answer ends the wait, while the news that
 * the pass is bought comes separately and redraws the offer as a success.
 */
#include "game/events/pass/ui/purchase_popup.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/pass/aggregate_currency_rewards_holder.hpp"
#include "game/events/pass/event_pass_purchase_system.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/missions/mission_system_accessor.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/cells/currency_looks.hpp"
#include "game/presentation/panels/height_regenerator.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/interfaces/data_save_system.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

void RequestPurchasePopup(const QuorEventPassAccessor& pass, IUICanvasManager& canvases,
                          const CanvasUIsAccessor& screens) {
  // Callers need not check this themselves: a tap on a button that has not yet followed the end of
  // the sale does nothing.
  if (!pass.IsOnSale()) return;
  canvases.RequestCanvas(screens.EventPassPurchasePopupCanvasUIIdentifier(), EventPassPurchasePopupData{pass.WorldId()},
                         CanvasOpenType::Additive);
}

// So 500 of the soft currency reads "500", and 3 of another one "×3".
std::string AmountPrefix(const CurrencyValue& prize, const CurrencyDefinitionAccessor& currencies) {
  return prize.Identifier() == currencies.GetDefinedCurrency(DefinedCurrency::SoftCurrency) ? "" : "×";
}

/// All that a pass has of one currency.
class SingleEventPassRewardVisualiserItem final : public Component {
 public:
  void Setup(const CurrencyValue& sum) {
    amountText_->setText(AmountPrefix(sum, *currencies_) + toText(sum.Amount().ToInt()));
    // The icon depends on the summed amount, so one currency can look different in the two rows.
    iconImage_->SetIcon(economy_->Get(sum.Identifier()).GetIconForAmountThreshold(sum.Amount()));
    glow_->setFill(CurrencyLooks::Of(sum.Identifier()).glow);
  }

 private:
  DESCRIBED(SingleEventPassRewardVisualiserItem);
  Ref<zeph::AssetIcon> iconImage_;
  Ref<Label> amountText_;
  Ref<Box> glow_;
  EconomyContextAccessor* economy_ = nullptr;
  const CurrencyDefinitionAccessor* currencies_ = nullptr;
  WANTS(SingleEventPassRewardVisualiserItem, economy_, currencies_);
};
FIELDS(SingleEventPassRewardVisualiserItem, iconImage_, amountText_, glow_)

/// Offers the pass with the sums of all prizes that can still be had: at once, and with the missions ahead. It holds
/// the player while the store thinks, but not for ever; the purchase does not need it.
class EventPassPurchasePopupUI final : public UICanvasBase<EventPassPurchasePopupData> {
 public:
  void OnPurchaseButtonClicked();
  void OnClaimClicked() { OnDismissed(); }

 private:
  DESCRIBED(EventPassPurchasePopupUI);
  EventPassPurchasePopupData Sample() override { return {passes_->GetCurrent().WorldId()}; }
  void OnUIOpened(const EventPassPurchasePopupData& data) override;
  void OnDismissed() override;
  void ShowPreview();
  void ShowRow(Object& section, Object& row, QuorEventPassAccessor::Due due);
  void ShowTime();
  void FollowSale();
  void ShowButtons();
  Task<> WaitForTheStore(CancelToken token);
  void OnAnswered(const PersistentPendingPurchaseData& goods, const StoreAnswer& answer);
  void Tell(const std::string& key);

  std::string item_;  // the prefab
  Ref<Object> atOnce_, atOnceItems_, later_, laterItems_, claimButton_, confetti_;
  Ref<Button> purchaseButton_;
  Ref<Label> laterText_, timeText_, priceText_, noticeText_;
  std::string keyEndingIn_, keyFinished_;
  Ref<ShopInfoBox> notice_;
  Ref<HeightRegenerator> height_;
  Ref<zeph::ZephAudioPlayer> fanfare_;

  QuorEventPassContextAccessor* passes_ = nullptr;
  const EventWorldContextAccessor* events_ = nullptr;
  const MissionSystemAccessor* missions_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  EventPassPurchaseSystem* seller_ = nullptr;
  StorePurchaseSystem* purchases_ = nullptr;
  Store* store_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  IDataSaveSystem* saves_ = nullptr;
  QuorEventPassAccessor* pass_ = nullptr;
  // What ShowRow has made for both rows, kept so that the next ShowPreview can destroy it.
  std::vector<Ref<Object>> items_;
  // Ends the wait of WaitForTheStore, either from OnAnswered or through the closing of the popup,
  // whose token it is made from.
  CancelSource waiting_;
  bool uiLocked_ = false, isOnSale_ = false;
  WANTS(EventPassPurchasePopupUI, passes_, events_, missions_, times_, seller_, purchases_, store_, prefabs_, saves_);
};
FIELDS_OF(EventPassPurchasePopupUI, CanvasUI, item_, atOnce_, atOnceItems_, later_, laterItems_, claimButton_,
          confetti_, purchaseButton_, laterText_, timeText_, priceText_, noticeText_, keyEndingIn_, keyFinished_,
          notice_, height_, fanfare_)
METHODS(EventPassPurchasePopupUI, OnPurchaseButtonClicked, OnClaimClicked)

void EventPassPurchasePopupUI::OnUIOpened(const EventPassPurchasePopupData& data) {
  // The world comes from the request and need not be the current one.
  pass_ = &passes_->Get(data.WorldId);
  // Each opening begins unlocked, whatever the last one left behind.
  uiLocked_ = false;
  saves_->ForceSaveData(false, false).forget();  // which finds out whether another device has bought it
  ShowPreview();
  ShowButtons();
  // Until the prices are there, ShowButtons has to make do with dots.
  whileOpen_ += store_->whenPricesAreReady([this] { ShowButtons(); });
  whileOpen_ += purchases_->Answered().add([this](auto& goods, auto& answer) { OnAnswered(goods, answer); });
  // Buying changes what is still to come and swaps the purchase button for the claim button, so
  // both parts are drawn anew before the confetti.
  whileOpen_ += pass_->RegisterToPassPurchased([this] {
    ShowPreview();
    ShowButtons();
    confetti_->setActive(true);
    fanfare_->Play();
  });
  EventWorldAccessor& event = events_->Get(data.WorldId);
  isOnSale_ = pass_->IsOnSale();
  whileOpen_ += event.RegisterToEventWorldStateChange([this](auto&&...) { FollowSale(); });
  whileOpen_ += event.RegisterToTimers([this](Utc::duration) { FollowSale(); });
}

void EventPassPurchasePopupUI::FollowSale() {
  ShowTime();
  if (std::exchange(isOnSale_, pass_->IsOnSale()) == isOnSale_ || isOnSale_) return;
  ShowButtons();
  // An active pass keeps the popup open, as its claim button is now the way out. Otherwise there
  // is nothing left to offer.
  if (!pass_->IsEventPassActive()) OnDismissed();
}

// The claim button and the end of the sale come through here as well, so the lock holds for them
// too.
void EventPassPurchasePopupUI::OnDismissed() {
  if (!uiLocked_) RequestClose();
}

// Builds both rows from nothing. The old items go first, or a second call, as after the purchase,
// would add to them. The height is told last, when the rows have their new content.
void EventPassPurchasePopupUI::ShowPreview() {
  for (auto& item : std::exchange(items_, {})) item->destroy();
  ShowRow(*atOnce_, *atOnceItems_, QuorEventPassAccessor::Due::AtOnce);
  ShowRow(*later_, *laterItems_, QuorEventPassAccessor::Due::Later);
  height_->HeightChanged();
  // The missions from now to the last threshold: with that at 60 and 42 done, the text gets 18.
  const int last = pass_->Thresholds().empty() ? 0 : pass_->Thresholds().back();
  laterText_->setArguments({{"count", toText(last - missions_->CompletedMissionCount())}});
}

// Adds rewards up by currency before it makes items, so 10 and 20 of the same one become a single
// item of 30. Without any reward the whole section is hidden. It only appends to items_; clearing
// them is left to ShowPreview.
void EventPassPurchasePopupUI::ShowRow(Object& section, Object& row, QuorEventPassAccessor::Due due) {
  AggregateCurrencyRewardsHolder sums;
  for (const CurrencyValue& reward : pass_->RewardsToCome(due)) sums.Add(reward);
  section.setActive(!sums.Get().empty());
  for (const CurrencyValue& sum : sums.Get()) {
    Object& item = prefabs_->make(item_, scene(), &row, [&](Object& it) { it.setName(sum.Identifier()); });
    need<SingleEventPassRewardVisualiserItem>(item).Setup(sum);
    items_.emplace_back(item);
  }
}

void EventPassPurchasePopupUI::ShowTime() {
  const EventWorldAccessor& event = events_->Get(pass_->WorldId());
  // The remaining time is asked for only while the event is active.
  if (event.State() != EventWorldState::Active) return timeText_->setKey(keyFinished_);
  timeText_->setKey(keyEndingIn_, {{"0", times_->ConvertToStringAnchoredToMax(event.RemainingTime(), 2)}});
}

// An active pass shows the claim button in place of the purchase button. While a payment is open
// the purchase button stays visible but cannot be tapped. That depends on the seller and not on
// uiLocked_, so it still holds when the popup has stopped waiting.
void EventPassPurchasePopupUI::ShowButtons() {
  const bool isBeingPaid = seller_->IsBeingPaid(*pass_);
  claimButton_->setActive(pass_->IsEventPassActive());
  purchaseButton_->object().setActive(!pass_->IsEventPassActive());
  purchaseButton_->setInteractable(!isBeingPaid && pass_->IsOnSale());
  if (isBeingPaid) return priceText_->setKey("Shop/waiting");
  const std::optional<StorePrice> price = seller_->PriceOf(*pass_);
  // A price that is not known yet leaves dots and does not block the button.
  priceText_->setText(price ? ShopUI::GetCurrencyString(price->amount, price->currencyCode) : "...");
}

// Paying

void EventPassPurchasePopupUI::OnPurchaseButtonClicked() {
  notice_->Close();
  // The wait begins before Buy, so that an answer that comes during the call already finds
  // something to cancel. ShowButtons follows Buy in order to read the state that it leaves.
  waiting_ = CancelSource{CloseCancellationToken()};
  WaitForTheStore(waiting_.token()).forget();
  seller_->Buy(*pass_);
  ShowButtons();
}

Task<> EventPassPurchasePopupUI::WaitForTheStore(CancelToken token) {
  uiLocked_ = true;
  // Counts real time, so a change in the pace of the game does not stretch the lock. Only a wait
  // that runs its full length tells the player that the store is slow; a cancelled one is silent.
  // Both unlock the popup, and neither touches the purchase.
  if (co_await seconds(ShopUI::Patience, TimeKind::Real, token).quietly()) Tell(ShopUI::SlowKey);
  uiLocked_ = false;
}

void EventPassPurchasePopupUI::OnAnswered(const PersistentPendingPurchaseData& goods, const StoreAnswer& answer) {
  // Answers for other products arrive here too and must not end this wait.
  if (goods.identifier != pass_->ProductId()) return;
  // Cancelled before a refusal is told, or the notice about the slow store could later take its
  // place. It also lets WaitForTheStore release the lock.
  waiting_.cancel();
  ShowButtons();
  answer.verdict == StoreAnswer::Verdict::Approved ? notice_->Close() : Tell(ShopUI::RefusalKey(answer));
}

void EventPassPurchasePopupUI::Tell(const std::string& key) {
  noticeText_->setKey(key);
  notice_->Open();
}

}  // namespace ladle::world::inline ui
