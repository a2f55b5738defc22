#include "game/events/pass/ui/purchase_popup.hpp"

#include "engine/prefab/prefab.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/pass/aggregate_currency_rewards_holder.hpp"
#include "game/events/pass/event_pass_purchase_system.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/canvas_base.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/cells/currency_looks.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

void RequestPurchasePopup(const QuorEventPassAccessor& pass, IUICanvasManager& canvases,
                          const CanvasUIsAccessor& screens) {
  if (!pass.IsOnSale()) return;
  canvases.RequestCanvas(screens.EventPassPurchasePopupCanvasUIIdentifier(), EventPassPurchasePopupData{pass.WorldId()},
                         CanvasOpenType::Additive);
}

std::string AmountPrefix(const CurrencyValue& prize, const CurrencyDefinitionAccessor& currencies) {
  return prize.Identifier() == currencies.GetDefinedCurrency(DefinedCurrency::SoftCurrency) ? "" : "×";
}

/// All that a pass has of one currency.
class SingleEventPassRewardVisualiserItem final : public Component {
 public:
  void Setup(const CurrencyValue& sum) {
    amountText_->setText(AmountPrefix(sum, *currencies_) + toText(sum.Amount().ToInt()));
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

/// Offers the pass with the sums of all its prizes. It holds the player while the store thinks, but not for ever; the
/// purchase does not need it.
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
  void ShowButtons();
  Task<> WaitForTheStore(CancelToken token);
  void OnAnswered(const PersistentPendingPurchaseData& goods, const StoreAnswer& answer);
  void Tell(const std::string& key);

  std::string item_;  // the prefab
  Ref<Object> itemsParent1_, itemsParent2_, claimButton_, confetti_;
  Ref<Button> purchaseButton_;
  Ref<Label> priceText_, noticeText_;
  Ref<ShopInfoBox> notice_;
  Ref<zeph::ZephAudioPlayer> fanfare_;

  QuorEventPassContextAccessor* passes_ = nullptr;
  const EventWorldContextAccessor* events_ = nullptr;
  EventPassPurchaseSystem* seller_ = nullptr;
  StorePurchaseSystem* purchases_ = nullptr;
  Store* store_ = nullptr;
  Prefabs* prefabs_ = nullptr;
  QuorEventPassAccessor* pass_ = nullptr;
  std::vector<Ref<Object>> items_;
  CancelSource waiting_;
  bool uiLocked_ = false;
  WANTS(EventPassPurchasePopupUI, passes_, events_, seller_, purchases_, store_, prefabs_);
};
FIELDS_OF(EventPassPurchasePopupUI, CanvasUI, item_, itemsParent1_, itemsParent2_, claimButton_, confetti_,
          purchaseButton_, priceText_, noticeText_, notice_, fanfare_)
METHODS(EventPassPurchasePopupUI, OnPurchaseButtonClicked, OnClaimClicked)

void EventPassPurchasePopupUI::OnUIOpened(const EventPassPurchasePopupData& data) {
  pass_ = &passes_->Get(data.WorldId);
  uiLocked_ = false;
  ShowPreview();
  ShowButtons();
  whileOpen_ += store_->whenPricesAreReady([this] { ShowButtons(); });
  whileOpen_ += purchases_->Answered().add([this](auto& goods, auto& answer) { OnAnswered(goods, answer); });
  whileOpen_ += pass_->RegisterToPassPurchased([this] {
    ShowButtons();
    confetti_->setActive(true);
    fanfare_->Play();
  });
  whileOpen_ +=
      events_->Get(data.WorldId).RegisterToEventWorldStateChange([this, wasOnSale = pass_->IsOnSale()](auto&&...) {
        if (wasOnSale && !pass_->IsOnSale() && !pass_->IsEventPassActive()) OnDismissed();
      });
}

void EventPassPurchasePopupUI::OnDismissed() {
  if (!uiLocked_) RequestClose();
}

void EventPassPurchasePopupUI::ShowPreview() {
  constexpr std::size_t inFirstRow = 2;
  AggregateCurrencyRewardsHolder sums;
  for (const EventWorldThresholdData& step : pass_->ThresholdDatas())
    for (auto* reward : {&step.passReward, &step.freeReward})
      if (reward->Type() == EventPassRewardType::Currency) sums.Add(reward->currencyValue);

  for (auto& item : std::exchange(items_, {})) item->destroy();
  itemsParent2_->setActive(sums.Get().size() > inFirstRow);
  for (const CurrencyValue& sum : sums.Get()) {
    Object* row = (items_.size() < inFirstRow ? itemsParent1_ : itemsParent2_).get();
    Object& item = prefabs_->make(item_, scene(), row, [&](Object& it) { it.setName(sum.Identifier()); });
    need<SingleEventPassRewardVisualiserItem>(item).Setup(sum);
    items_.emplace_back(item);
  }
}

void EventPassPurchasePopupUI::ShowButtons() {
  const bool isBeingPaid = seller_->IsBeingPaid(*pass_);
  claimButton_->setActive(pass_->IsEventPassActive());
  purchaseButton_->object().setActive(!pass_->IsEventPassActive());
  purchaseButton_->setInteractable(!isBeingPaid);
  if (isBeingPaid) return priceText_->setKey("Shop/waiting");
  const std::optional<StorePrice> price = seller_->PriceOf(*pass_);
  priceText_->setText(price ? ShopUI::GetCurrencyString(price->amount, price->currencyCode) : "...");
}

// Paying

void EventPassPurchasePopupUI::OnPurchaseButtonClicked() {
  notice_->Close();
  waiting_ = CancelSource{CloseCancellationToken()};
  WaitForTheStore(waiting_.token()).forget();
  seller_->Buy(*pass_);
  ShowButtons();
}

Task<> EventPassPurchasePopupUI::WaitForTheStore(CancelToken token) {
  uiLocked_ = true;
  if (co_await seconds(ShopUI::Patience, TimeKind::Real, token).quietly()) Tell(ShopUI::SlowKey);
  uiLocked_ = false;
}

void EventPassPurchasePopupUI::OnAnswered(const PersistentPendingPurchaseData& goods, const StoreAnswer& answer) {
  if (goods.identifier != pass_->ProductId()) return;
  waiting_.cancel();
  ShowButtons();
  answer.verdict == StoreAnswer::Verdict::Approved ? notice_->Close() : Tell(ShopUI::RefusalKey(answer));
}

void EventPassPurchasePopupUI::Tell(const std::string& key) {
  noticeText_->setKey(key);
  notice_->Open();
}

}  // namespace ladle::world::inline ui
