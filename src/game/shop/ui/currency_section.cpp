#include "game/shop/ui/currency_section.hpp"

#include "engine/ui/graphic.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/analytics/vocabulary.hpp"
#include "foundation/numbers/clock_text.hpp"
#include "game/data/persistent_universe_state_data.hpp"
#include "game/presentation/cells/currency_looks.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/panels/shop_info_box.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/shop/free_shop_items.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleShopUI, window_, icon_, title_, price_, descText_, infoButton_, infoBox_)
METHODS(SingleShopUI, OnIAPButtonClicked, OpenInfoBox)
FIELDS(SingleFreeShopUI, background_, goods_, currencyImg_, currencyText_, exclamation_, lockIcon_, tick_,
       freeClaimButton_, adButton_, rewardedAdButton_)
METHODS(SingleFreeShopUI, OnClaimClicked)
FIELDS(ShopUIShopItemsHolder, plate_, icon_, header_, singleShopUIs_, singleFreeShopUIs_, freeTrack_,
       freeRemainingTimeTextObject_, freeRemainingTimeText_)

// A pack for money

void SingleShopUI::SetUp(const HCShopItemAccessor& item, ShopUI& shopUI) {
  item_ = &item;
  shopUI_ = shopUI;
  const CurrencyValue reward = item.RewardValue().Abs();
  const CurrencyLooks& looks = CurrencyLooks::Of(reward.Identifier());
  object().setName(item.RewardProductId());
  window_->setFill(looks.glow);
  icon_->setPicture(item.PrefabAddress());
  title_->setText(std::to_string(reward.Amount().ToInt()));
  infoButton_->setActive(!looks.aboutKey.empty());
  if (!looks.aboutKey.empty()) descText_->setKey(looks.aboutKey);
  listening_ += store_->whenPricesAreReady([this] { ShowPrice(); });
  listening_ += shopUI.Scrolled().add([this] { infoBox_->Close(); });
}

void SingleShopUI::ShowPrice() {
  if (auto price = store_->priceOf(item_->CostProductIdentifier()))
    price_->setText(ShopUI::GetCurrencyString(price->amount, price->currencyCode));
}

void SingleShopUI::OpenInfoBox() {
  shopUI_->OnScrolled();
  infoBox_->Open();
}

void SingleShopUI::OnIAPButtonClicked() {
  using namespace zeph;
  std::string name = JoinEventName(EventCategory::Visual, EventSubCategory::ClickUI, EventName::ShopPurchase);
  signals_->fire(UIClickAnalyticsEvent{name, AnalyticsContentOf(*item_), shopUI_->ScreenSequenceID()});
  Buy().forget();
}

Task<> SingleShopUI::Buy() {
  PersistentPendingPurchaseData goods;
  goods.identifier = item_->RewardProductId();
  goods.purchaseType = "-1";
  goods.contents.emplace_back(item_->RewardValue());
  const bool isPaid = co_await shopUI_->Pay(item_->CostProductIdentifier(), goods);
  if (isPaid) shopUI_->ShowPurchasedItems({.productId = goods.identifier}).forget();
}

// A step of the track

void SingleFreeShopUI::SetUp(int index, const std::string& track, ShopUI& shopUI) {
  index_ = index;
  track_ = track;
  shopUI_ = shopUI;
  reward_ = freeItems_->GetFreeAmount(index, track);
  currencyText_->setText(reward_.Amount().GetReadableName());
  currencyImg_->setPicture(CurrencyLooks::Of(reward_.Identifier()).Hoard(index + 1));
  listening_ = rewardedAdButton_->RewardedAdClicked().add([this] { WatchRewardedVideo().forget(); });
}

void SingleFreeShopUI::SetUpUI(int activeIndex) {
  const bool isClaimed = index_ < activeIndex, isNext = index_ == activeIndex;
  background_->setFill(isClaimed ? std::optional(Colour::parse("#E4F7D6"))
                       : isNext  ? std::optional(Colour::parse("#FFF0B8"))
                                 : std::nullopt);
  goods_->setAlpha(isClaimed ? 0.55f : 1);
  tick_->setActive(isClaimed);
  lockIcon_->setActive(index_ > activeIndex);
  exclamation_->setActive(isNext);
  freeClaimButton_->setActive(isNext && index_ == 0);
  adButton_->setActive(isNext && index_ != 0);
}

bool SingleFreeShopUI::IsNext() const {
  return freeItems_->GetActiveIndex(track_) == index_;
}

void SingleFreeShopUI::OnClaimClicked() {
  if (IsNext()) EarnRewards(false);
}

Task<> SingleFreeShopUI::WatchRewardedVideo() {
  if (!IsNext() || !ads_->IsRewardedReady()) co_return;
  if (co_await ads_->ShowRewardedAd()) EarnRewards(true);
}

void SingleFreeShopUI::EarnRewards(bool adWatched) {
  signals_->fire(ShopFreeItemClaimedAnalyticsEvent{reward_.Identifier(), adWatched ? 1 : 0, index_,
                                                   reward_.Amount().ToString(), "0"});
  economy_->Get(reward_.Identifier()).AddCurrency(reward_.Amount());
  if (IsNext()) {  // unless a new day has begun during the advertisement
    freeItems_->SetActiveIndex(index_ + 1, track_);
    PopIn(*tick_, 0.3);
  }
  shopUI_->FreeItemClaimed(reward_, ShopUI::Shown::OnClose);
}

// The section

void ShopUIShopItemsHolder::Setup(const std::string& rewardIdentifier, ShopUI& shopUI,
                                  const std::vector<const HCShopItemAccessor*>& items) {
  rewardIdentifier_ = rewardIdentifier;
  SetHeader();
  for (std::size_t i = 0; i < singleShopUIs_.size(); ++i) {
    singleShopUIs_[i]->object().setActive(i < items.size());
    if (i < items.size()) singleShopUIs_[i]->SetUp(*items[i], shopUI);
  }
  if (!freeTrack_) return;
  freeTrack_->setActive(freeItems_->HasFreeAmounts(rewardIdentifier));
  if (freeTrack_->isOn()) SetUpTrack(shopUI);
}

void ShopUIShopItemsHolder::SetHeader() {
  const EconomyAccessor& currency = economy_->Get(rewardIdentifier_);
  plate_->setFill(CurrencyLooks::Of(rewardIdentifier_).plate);
  icon_->setIcon(currency.IconAddress());
  header_->setKey("World/" + currency.Name());
}

void ShopUIShopItemsHolder::SetUpTrack(ShopUI& shopUI) {
  for (int index = 0; auto& step : singleFreeShopUIs_) step->SetUp(index++, rewardIdentifier_, shopUI);
  listening_ = shopUI.UIOpened().add([this](Subscriptions& whileOpen) {
    whileOpen += freeItems_->RegisterToFreeClaimExists([this](bool) { SetFreeItems(); });
    whileOpen += freeItems_->TickEvent().add([this](std::chrono::seconds left) { OnTick(left); });
  });
}

void ShopUIShopItemsHolder::SetFreeItems() {
  const int activeIndex = freeItems_->GetActiveIndex(rewardIdentifier_);
  for (auto& step : singleFreeShopUIs_) step->SetUpUI(activeIndex);
  freeRemainingTimeTextObject_->setActive(activeIndex >= IFreeShopItemsController::StepsPerTrack);
  OnTick(freeItems_->RemainingTime());
}

void ShopUIShopItemsHolder::OnTick(std::chrono::seconds remainingTime) {
  if (!freeRemainingTimeTextObject_->isOn()) return;
  freeRemainingTimeText_->setKey("Shop/nextFree", {{"0", zeph::ClockText(remainingTime)}});
}

}  // namespace ladle::world::inline ui
