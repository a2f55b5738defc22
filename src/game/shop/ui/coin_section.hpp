#pragma once
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle::world {
class IClosingWorld;
}
namespace ladle::world::inline systems {
class OfflineEarningSystem;
}

/// The shop's section for coins, and the cards in it. Each is set up once.
namespace ladle::world::inline ui {

class ShopUI;

/// What the truck earns in some hours, for gems. The first pack is to be had for an advertisement once a day.
class SingleFreeSCShopUI final : public Component {
 public:
  void SetUp(int index, ShopUI& shopUI);

  void BuySCItem();

 private:
  DESCRIBED(SingleFreeSCShopUI);
  void Follow(Subscriptions& whileOpen);
  bool IsFree() const;
  void SetupUI();
  Task<> WatchRewardedVideo();
  void ClaimRewards(bool adWatched);

  Ref<Label> currencyText_, offlineHourText_;
  Ref<Object> exclamation_, adButton_;
  Ref<MoneyButton> moneyButton_;
  Ref<RewardedAdButton> rewardedAdButton_;

  FreeShopItemsAccessor* freeItems_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  const OfflineEarningSystem* earnings_ = nullptr;
  zeph::IAdManager* ads_ = nullptr;
  const zeph::LocalizedTimeSpanToStringConverter* times_ = nullptr;
  SignalBus* signals_ = nullptr;
  int index_ = 0;
  CurrencyValue hcPrice_, reward_;  // the reward as it was when the shop opened
  Ref<ShopUI> shopUI_;
  Subscriptions listening_;
  WANTS(SingleFreeSCShopUI, freeItems_, economy_, earnings_, ads_, times_, signals_);
};

/// In a world that is about to close nobody buys coins, which would go with it.
class ShopUIShopSCItemsHolder final : public Component {
 public:
  void Setup(ShopUI& shopUI);

 private:
  DESCRIBED(ShopUIShopSCItemsHolder);
  Task<> CloseWithTheWorld();
  std::vector<Ref<SingleFreeSCShopUI>> singleFreeSCShopUIs_;
  Ref<Object> packs_, closing_;
  const FreeShopItemsAccessor* freeItems_ = nullptr;
  const IClosingWorld* world_ = nullptr;
  WANTS(ShopUIShopSCItemsHolder, freeItems_, maybe(world_));
};

}  // namespace ladle::world::inline ui
