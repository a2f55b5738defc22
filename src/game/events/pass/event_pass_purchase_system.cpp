#include "game/events/pass/event_pass_purchase_system.hpp"

#include <algorithm>
#include <limits>
#include <ranges>

#include "game/data/persistent_universe_state_data.hpp"
#include "game/data/saves/data_saver.hpp"
#include "game/data/universe_data.hpp"
#include "game/events/pass/aggregate_currency_rewards_holder.hpp"
#include "game/events/world/state/event_pass_accessors.hpp"
#include "game/events/world/state/event_world_accessors.hpp"
#include "game/presentation/canvases/canvas_uis_accessor.hpp"
#include "game/presentation/canvases/free_player.hpp"
#include "game/shop/shop_items.hpp"
#include "game/shop/store_purchase_system.hpp"
#include "game/shop/ui/purchased_items_data.hpp"
#include "game/world_core/economy_accessor.hpp"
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
  listening_ = purchases_.BecamePending().add([this] { HandOutWhatIsPaid(); });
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
  HandOutWhatIsPaid();
  for (QuorEventPassAccessor* pass : passes_.GetAll()) PayIfDue(*pass).forget();  // a kill may have come in between
}

void EventPassPurchaseSystem::HandOutWhatIsPaid() {
  for (QuorEventPassAccessor* pass : passes_.GetAll()) {
    auto canUseIt = [&] { return CountUsed(*pass) == 0 || !pass->AllThresholdsSurpassed(); };
    while (canUseIt() && purchases_.Claim(pass->ProductId(), [&] { Use(*pass); })) {
      Report(*pass, Stage::Purchase);
      PayIfDue(*pass).forget();
    }
    PayInGems(*pass).forget();
  }
}

/// What is paid for and claimed. The save's mark does not tell: one that takes the place of another device's save has
/// that at once, and only then waits for what the pass brought there.
int EventPassPurchaseSystem::CountUsed(const QuorEventPassAccessor& pass) const {
  auto count = [&](const Records<PersistentPendingPurchaseData>& purchases) {
    return int(std::ranges::count(purchases, pass.ProductId(), &PersistentPendingPurchaseData::identifier));
  };
  return count(universe_.storePurchasesData) - count(universe_.pendingPurchasedItemsData);
}

void EventPassPurchaseSystem::Use(QuorEventPassAccessor& pass) {
  const EventWorldAccessor& event = events_.Get(pass.WorldId());
  const bool hasOne = CountUsed(pass) > 0, isTooLate = event.IsClosing() || event.State() == EventWorldState::Idle;
  const int openSteps = hasOne ? pass.ThresholdCount() : isTooLate ? 1 : 0;  // at least
  for (int threshold : pass.Thresholds() | std::views::take(openSteps))
    if (!pass.IsThresholdSurpassed(threshold)) pass.UnlockThreshold(threshold);
  pass.ActivateEventPass();  // last, since screens that are open show then what it has brought
}

/// He collects the prizes on the pass' own page, unless that is gone, or a second pass has opened all steps.
Task<> EventPassPurchaseSystem::PayIfDue(QuorEventPassAccessor& pass) {
  auto isDue = [&] {
    const bool isGone = events_.Get(pass.WorldId()).State() == EventWorldState::Idle;
    return pass.HasClaimableReward() && (isGone || CountUsed(pass) > 1);
  };
  if (!isDue()) co_return;
  co_await FreeMoment();
  if (!isDue()) co_return;

  AggregateCurrencyRewardsHolder prizes;
  for (auto [threshold, group] : pass.ClaimableRewards()) {
    prizes.Add(pass.GetReward(threshold, group).currencyValue);
    pass.ClaimReward(threshold, group);
  }
  world_.DataSaver().SaveDataToLocal().forget();
  Show(prizes.Get());
}

/// For one that is paid for and finds all steps open.
Task<> EventPassPurchaseSystem::PayInGems(QuorEventPassAccessor& pass) {
  if (!purchases_.IsPending(pass.ProductId())) co_return;
  co_await when([&] { return PriceOf(pass).has_value(); });
  const CurrencyValue gems = GemsFor(*PriceOf(pass));
  co_await FreeMoment();
  auto pay = [&] { economy_.Get(gems.Identifier()).AddCurrency(gems.Amount()); };
  if (!purchases_.Claim(pass.ProductId(), pay)) co_return;
  Report(pass, Stage::Purchase);
  Show({gems});
  PayInGems(pass).forget();  // there may be one more
}

/// The dearest pack of the shop that costs no more, or else the cheapest.
CurrencyValue EventPassPurchaseSystem::GemsFor(const StorePrice& price) const {
  CurrencyValue gems{definitions_.GetDefinedCurrency(DefinedCurrency::HardCurrency), 0};
  double best = std::numeric_limits<double>::lowest();
  for (const auto& pack : shop_.GetAllShopItemAccessors()) {
    const CurrencyValue goods = pack->RewardValue();
    const std::optional<StorePrice> cost = store_.priceOf(pack->CostProductIdentifier());
    if (goods.Identifier() != gems.Identifier() || !cost) continue;
    const double worth = cost->amount <= price.amount ? cost->amount : -cost->amount;
    if (worth > best) best = worth, gems = goods;
  }
  return gems;
}

void EventPassPurchaseSystem::Show(std::vector<CurrencyValue> prizes) {
  canvases_.RequestCanvas(screens_.ShopPurchasedItemsUIIdentifier(),
                          ShopPurchasedItemsUIData{.currenciesToClaim = std::move(prizes)});
}

Task<> EventPassPurchaseSystem::FreeMoment() {
  constexpr double breath = 1;
  return WaitForFreeMoment(*this, [this] { return IsPlayerFree(canvases_, tutorials_, world_); }, breath, {});
}

}  // namespace ladle::world::inline systems
