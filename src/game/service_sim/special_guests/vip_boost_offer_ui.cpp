#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/boosts/ui/offer_panel.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/service_sim/orders/order_creator.hpp"
#include "kernel/class.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

/// Promises what famous guests would pay for their order now.
class VIPBoostOfferUI final : public OfferUIItemMono {
  DESCRIBED(VIPBoostOfferUI);
  const std::string& Title() const override { return Boosts().VipBoostUI().title; }

  void Show(const IBoostData&, Subscriptions&) override {
    const VIPBoostUIVisualData& looks = Boosts().VipBoostUI();
    std::string earned = Earnings().GetReadableName();
    icon_->SetIcon(looks.footerIconAddress);
    earnedAmountText_->setText(earned);
    infoBoxText_->setArguments({{"Amount", earned}});
    rewardDescription_->setKey("World/" + looks.rewardDescription,
                               {{"Multiplier", toText(saturate<int>(Boosts().VIPBoostMultiplier()))}});
  }
  zeph::BigNum Earnings() const {
    zeph::BigNum sum;
    for (auto& food : orders_->GetMostExpensiveRecipes())
      sum = sum + recipes_->Get(food->Identifier).GetFinalOrderPriceWithBoosts(VipPrice::Yes).Amount();
    return sum;
  }
  std::string GetContent(const IBoostData&) const override {
    return "Multiplier: " + toText(Boosts().VIPBoostMultiplier());
  }

  Ref<Label> earnedAmountText_, infoBoxText_;
  const OrderCreator* orders_ = nullptr;
  RecipeContextAccessor* recipes_ = nullptr;
  WANTS(VIPBoostOfferUI, orders_, recipes_);
};
FIELDS_OF(VIPBoostOfferUI, OfferUIItemMono, earnedAmountText_, infoBoxText_)

}  // namespace ladle::world::inline ui
