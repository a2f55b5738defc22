#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/event.hpp"

namespace ladle::world::inline ui {

class ShopInfoBox;
class ShopUI;

/// One thing that a product gives: its picture, how much or how long, and its name. It needs no field but the amount.
class ShopOfferSingleCurrencyItem final : public Component {
 public:
  void Setup(const ShopOfferContentWrapper& content);
  void Setup(const CurrencyValue& currency);
  /// After that: a currency that needs explaining gets its button. In the shop, its bubble closes with the others.
  void OfferInfo(ShopUI* shopUI);
  void OpenInfoBox();

  struct Duration {
    std::string number, unitKey;
  };
  /// In days from 24 on, and with a decimal only where it tells something.
  static Duration GetAmountText(float hours);

 private:
  DESCRIBED(ShopOfferSingleCurrencyItem);
  void SetupAsRevenue(float hours);
  void SetupAsManager(const ManagerOfferData& manager);
  void ShowPicture(const std::string& icon, const Colour& glow);

  Ref<Box> glow_;
  Ref<zeph::AssetIcon> icon_;
  Ref<Label> amount_, name_, descText_;
  Ref<Object> infoButton_;
  Ref<ShopInfoBox> shopInfoBox_;
  // The manager's two texts may have {amount} {amountSuffix} for her stay, and {time} {timeSuffix} for one absence.
  std::string managerAmountKey_ = "Shop/duration", managerNameKey_ = "Shop/manager";

  EconomyContextAccessor* economy_ = nullptr;
  const HCShopContextAccessor* shop_ = nullptr;
  std::string aboutKey_;
  Ref<ShopUI> shopUI_;
  Subscription scrolling_;
  WANTS(ShopOfferSingleCurrencyItem, economy_, shop_);
};

}  // namespace ladle::world::inline ui
