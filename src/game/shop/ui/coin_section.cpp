#include "game/shop/ui/coin_section.hpp"

#include "engine/scene/object.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/localisation/localized_time_span_to_string_converter.hpp"
#include "game/economy/rewards/offline_earning_system.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/rewarded_ad_button.hpp"
#include "game/shop/free_shop_items.hpp"
#include "game/shop/ui/shop_ui.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/interfaces/closing_world.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"
#include "services/online/advertisements.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleFreeSCShopUI, currencyText_, offlineHourText_, exclamation_, adButton_, moneyButton_, rewardedAdButton_)
METHODS(SingleFreeSCShopUI, BuySCItem)
FIELDS(ShopUIShopSCItemsHolder, singleFreeSCShopUIs_, packs_, closing_)

void SingleFreeSCShopUI::SetUp(int index, ShopUI& shopUI) {
  index_ = index;
  shopUI_ = shopUI;
  hcPrice_ = freeItems_->GetFreeAmount(index, "SC");
  listening_ += shopUI.UIOpened().add([this](Subscriptions& whileOpen) { Follow(whileOpen); });
  listening_ += rewardedAdButton_->RewardedAdClicked().add([this] { WatchRewardedVideo().forget(); });
}

void SingleFreeSCShopUI::Follow(Subscriptions& whileOpen) {
  const std::chrono::hours hours(freeItems_->GetOfflineHourAmount(index_));
  reward_ = earnings_->GetAmountForGivenHour(hours);
  currencyText_->setText(reward_.Amount().GetReadableName());
  offlineHourText_->setKey("Shop/income", {{"0", times_->ConvertToStringLimited(hours, 1)}});
  whileOpen += freeItems_->RegisterToFreeClaimExists([this](bool) { SetupUI(); });
  whileOpen += economy_->Get(hcPrice_.Identifier()).RegisterToDataChange([this](auto&) {
    moneyButton_->SetPrice(hcPrice_.Amount(), {economy_->CanAfford(hcPrice_), true});
  });
}

bool SingleFreeSCShopUI::IsFree() const {
  return index_ == 0 && !freeItems_->IsSCRewardClaimed();
}

void SingleFreeSCShopUI::SetupUI() {
  exclamation_->setActive(IsFree());
  adButton_->setActive(IsFree());
  moneyButton_->object().setActive(!IsFree());
}

void SingleFreeSCShopUI::BuySCItem() {
  if (!economy_->CanAfford(hcPrice_)) return shopUI_->GoToItem(hcPrice_.Identifier());
  economy_->Get(hcPrice_.Identifier()).RemoveCurrency(hcPrice_.Amount());
  ClaimRewards(false);
}

Task<> SingleFreeSCShopUI::WatchRewardedVideo() {
  if (!IsFree() || !ads_->IsRewardedReady()) co_return;
  const bool isEarned = co_await ads_->ShowRewardedAd();
  if (!isEarned) co_return;
  freeItems_->SetSCRewardClaimed(true);
  ClaimRewards(true);
}

void SingleFreeSCShopUI::ClaimRewards(bool adWatched) {
  signals_->fire(ShopFreeItemClaimedAnalyticsEvent{reward_.Identifier(), adWatched ? 1 : 2, index_,
                                                   reward_.Amount().ToString(),
                                                   adWatched ? "0" : hcPrice_.Amount().ToString()});
  economy_->Get(reward_.Identifier()).AddCurrency(reward_.Amount());
  shopUI_->FreeItemClaimed(reward_, adWatched ? ShopUI::Shown::OnClose : ShopUI::Shown::AtOnce);
}

void ShopUIShopSCItemsHolder::Setup(ShopUI& shopUI) {
  for (int index = 0; auto& pack : singleFreeSCShopUIs_) {
    pack->object().setActive(index < freeItems_->GetSCPackCount());
    if (pack->object().isOn()) pack->SetUp(index++, shopUI);
  }
  if (world_) CloseWithTheWorld().forget();
}

/// Also under the eyes of a player who has the shop open.
Task<> ShopUIShopSCItemsHolder::CloseWithTheWorld() {
  co_await when([this] { return world_->IsClosing(); });
  packs_->setActive(false);
  closing_->setActive(true);
}

}  // namespace ladle::world::inline ui
