#pragma once
#include <string>

#include "engine/forward.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/data/forward.hpp"
#include "game/shop/forward.hpp"
#include "game/world_core/forward.hpp"
#include "kernel/describe.hpp"

namespace ladle::world::inline ui {

/// One thing that a product gives: its picture, how much or how long, and its name.
class ShopOfferSingleCurrencyItem final : public Component {
 public:
  INJECT(ShopOfferSingleCurrencyItem, (EconomyContextAccessor & economy, const HCShopContextAccessor& shop));
  void Setup(const ShopOfferContentWrapper& content);
  void Setup(const CurrencyValue& currency);

 private:
  DESCRIBED(ShopOfferSingleCurrencyItem);
  void ShowHours(const std::string& icon, float hours, const std::string& nameKey);

  Ref<Box> glow_;
  Ref<zeph::AssetIcon> icon_;
  Ref<Label> amount_, name_;
  EconomyContextAccessor* economy_ = nullptr;
  const HCShopContextAccessor* shop_ = nullptr;
};

}  // namespace ladle::world::inline ui
