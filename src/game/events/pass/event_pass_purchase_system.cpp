#include "game/events/pass/event_pass_purchase_system.hpp"

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/pass/aggregate_currency_rewards_holder.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/purchased_items_data.hpp"
#include "game/world_core/interfaces/canvas_manager.hpp"
#include "game/world_core/interfaces/world_manager.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline systems {

using Stage = ShopOfferAnalyticsProgressionState;

static PersistentPendingPurchaseData GoodsOf(const QuorEventPassAccessor& pass) {
  return {pass.ProductId(), "", "", false, "0"};
}

void EventPassPurchaseSystem::Initialize() {
  listening_ = purchases_.BecamePending().add([this] { ActivateWhatIsPaid(); });
  SettleOnArrival().forget();
}

// Buying

std::optional<StorePrice> EventPassPurchaseSystem::PriceOf(const QuorEventPassAccessor& pass) const {
  return store_.priceOf(pass.ProductId());
}

void EventPassPurchaseSystem::Buy(const QuorEventPassAccessor& pass) {
  if (!pass.IsOnSale() || IsBeingPaid(pass)) return;
  Report(pass, Stage::PurchaseClicked);
  purchases_.Buy(pass.ProductId(), GoodsOf(pass)).forget();
}

bool EventPassPurchaseSystem::IsBeingPaid(const QuorEventPassAccessor& pass) const {
  return purchases_.IsBeingPaid(GoodsOf(pass));
}

void EventPassPurchaseSystem::Report(const QuorEventPassAccessor& pass, Stage stage) const {
  constexpr int passOfferType = 2;
  const StorePrice price = PriceOf(pass).value_or(StorePrice{});
  signals_.fire(ShopOfferProgressionEvent(pass.ProductId(), stage, passOfferType, true,
                                          toText(price.amount) + "-" + price.currencyCode,
                                          stage == Stage::Purchase ? 0 : -1));
}

// Handing out

Task<> EventPassPurchaseSystem::SettleOnArrival() {
  co_await when([this] { return world_.LoadingComplete() && world_.IsActive(); });
  ActivateWhatIsPaid();
  for (QuorEventPassAccessor* pass : passes_.GetAll()) PayIfGone(*pass).forget();  // a kill may have come in between
}

void EventPassPurchaseSystem::ActivateWhatIsPaid() {
  for (QuorEventPassAccessor* pass : passes_.GetAll()) {
    auto activate = [this, pass] {
      GrantStepsIfUseless(*pass);
      pass->ActivateEventPass();
    };
    if (!purchases_.Claim(pass->ProductId(), activate)) continue;
    Report(*pass, Stage::Purchase);
    PayIfGone(*pass).forget();
  }
}

/// Another device, or the restaurant that he came from, may have sold him a second one.
void EventPassPurchaseSystem::GrantStepsIfUseless(QuorEventPassAccessor& pass) {
  const EventWorldAccessor& event = events_.Get(pass.WorldId());
  const bool isTooLate =
      event.IsClosing() || event.State() == EventWorldState::CollectRewards || event.State() == EventWorldState::Idle;
  const bool hasOne = pass.IsEventPassActive();
  while (true) {
    const auto [behind, next] = pass.GetCurrentSurpassingThresholds();
    if (!next || (!hasOne && (behind || !isTooLate))) break;
    pass.UnlockThreshold(next->threshold);
  }
}

Task<> EventPassPurchaseSystem::PayIfGone(QuorEventPassAccessor& pass) {
  constexpr double breath = 1;
  auto isDue = [&] {
    return pass.HasClaimableReward() && events_.Get(pass.WorldId()).State() == EventWorldState::Idle;
  };
  auto isFree = [this] { return IsPlayerFree(canvases_, tutorials_, world_); };
  if (!isDue()) co_return;
  co_await WaitForFreeMoment(*this, isFree, breath, {});
  if (!isDue()) co_return;

  AggregateCurrencyRewardsHolder prizes;
  for (auto [threshold, group] : pass.ClaimableRewards()) {
    prizes.Add(pass.GetReward(threshold, group).currencyValue);
    pass.ClaimReward(threshold, group);
  }
  world_.DataSaver().SaveDataToLocal().forget();
  canvases_.RequestCanvas(screens_.ShopPurchasedItemsUIIdentifier(),
                          ShopPurchasedItemsUIData{.currenciesToClaim = prizes.Get()});
}

}  // namespace ladle::world::inline systems
