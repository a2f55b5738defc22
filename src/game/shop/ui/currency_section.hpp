#pragma once
#include <chrono>
#include <string>
#include <vector>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/presentation/widgets/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/event.hpp"
#include "kernel/forward.hpp"
#include "kernel/task.hpp"
#include "services/forward.hpp"

namespace ladle {
class Store;
}

/// The shop's section for one currency, and the cards in it. Each is set up once.
namespace ladle::world::inline ui {

class ShopInfoBox;
class ShopUI;

/// A pack for money.
class SingleShopUI final : public Component {
 public:
  void SetUp(const HCShopItemAccessor& item, ShopUI& shopUI);

  void OnIAPButtonClicked();
  void OpenInfoBox();

 private:
  DESCRIBED(SingleShopUI);
  void ShowPrice();
  Task<> Buy();

  Ref<Box> window_;
  Ref<ImageView> icon_;
  Ref<Label> title_, price_, descText_;
  Ref<Object> infoButton_;
  Ref<ShopInfoBox> infoBox_;

  Store* store_ = nullptr;
  SignalBus* signals_ = nullptr;
  const HCShopItemAccessor* item_ = nullptr;
  Ref<ShopUI> shopUI_;
  Subscriptions listening_;
  WANTS(SingleShopUI, store_, signals_);
};

/// A step of the day's track: the first is free, the others cost an advertisement.
class SingleFreeShopUI final : public Component {
 public:
  void SetUp(int index, const std::string& track, ShopUI& shopUI);
  void SetUpUI(int activeIndex);

  void OnClaimClicked();

 private:
  DESCRIBED(SingleFreeShopUI);
  bool IsNext() const;
  Task<> WatchRewardedVideo();
  void EarnRewards(bool adWatched);

  Ref<Box> background_;
  Ref<CanvasGroup> goods_;
  Ref<ImageView> currencyImg_;
  Ref<Label> currencyText_;
  Ref<Object> exclamation_, lockIcon_, tick_, freeClaimButton_, adButton_;
  Ref<RewardedAdButton> rewardedAdButton_;

  FreeShopItemsAccessor* freeItems_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  zeph::IAdManager* ads_ = nullptr;
  SignalBus* signals_ = nullptr;
  int index_ = 0;
  std::string track_;
  CurrencyValue reward_;
  Ref<ShopUI> shopUI_;
  Subscription listening_;
  WANTS(SingleFreeShopUI, freeItems_, economy_, ads_, signals_);
};

class ShopUIShopItemsHolder final : public Component {
 public:
  void Setup(const std::string& rewardIdentifier, ShopUI& shopUI, const std::vector<const HCShopItemAccessor*>& items);

 private:
  DESCRIBED(ShopUIShopItemsHolder);
  void SetHeader();
  void SetUpTrack(ShopUI& shopUI);
  void SetFreeItems();
  void OnTick(std::chrono::seconds remainingTime);

  Ref<Box> plate_;
  Ref<ImageView> icon_;
  Ref<Label> header_;
  std::vector<Ref<SingleShopUI>> singleShopUIs_;
  // A layout may do without these
  std::vector<Ref<SingleFreeShopUI>> singleFreeShopUIs_;
  Ref<Object> freeTrack_, freeRemainingTimeTextObject_;
  Ref<Label> freeRemainingTimeText_;

  FreeShopItemsAccessor* freeItems_ = nullptr;
  EconomyContextAccessor* economy_ = nullptr;
  std::string rewardIdentifier_;
  Subscription listening_;
  WANTS(ShopUIShopItemsHolder, freeItems_, economy_);
};

}  // namespace ladle::world::inline ui
