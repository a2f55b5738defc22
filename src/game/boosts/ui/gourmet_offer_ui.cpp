/*
 * Shows the dishes that the gourmet ordered and, when two are ready, lets the player pick the one
 * whose upgrades get cheaper. The event's content is copied into data_, which Show reads at each
 * opening to decide what is offered, set the toggles and subscribe to them. A tap leads to Choose,
 * which announces the change. The toggles are the sole record of the choice: Chosen reads them
 * back for both CanBeAccepted and OfferAccepted.
 */
#include <algorithm>

#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/graphics/label.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/boosts/ui/offer_panel.hpp"
#include "game/data/visual_data.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/world_core/events/service_events.hpp"
#include "kernel/class.hpp"
#include "kernel/signals.hpp"
#include "kernel/text.hpp"
#include "services/config/remote_config.hpp"

namespace ladle::world::inline ui {

/// One of the dishes that the gourmet has ordered. The Toggle beside it says whether it is chosen.
class GourmetDishUI final : public Component {
 public:
  Toggle& Choice() const { return need<Toggle>(object()); }

  // isReady tells whether the dish is on offer in this opening, which the caller works out. It can
  // be true for a dish whose FoodStatus is false.
  void Show(const RecipeAccessor& recipe, bool isReady, const GourmetBoostUIVisualData& looks) {
    auto amount = [](const CurrencyValue& value) {
      return TextArguments{{"Amount", value.Amount().GetReadableName()}};
    };
    icon_->SetIcon(recipe.IconAddress());
    locked_->setActive(!isReady);
    nameText_->setKey("World/" + recipe.RecipeName());
    levelText_->setKey("World/" + looks.levelTitle, {{"Level", toText(recipe.CurrentLevelState())}});
    orderPriceText_->setKey("World/" + looks.priceTitle, amount(recipe.GetFinalOrderPriceWithBoosts(VipPrice::No)));
    upgradePriceText_->setKey("World/" + looks.upgradeTitle, amount(recipe.GetCurrentUpgradePrice()));
  }

 private:
  DESCRIBED(GourmetDishUI);
  Ref<zeph::AssetIcon> icon_;
  Ref<Object> locked_;  // over one that he did not get
  Ref<Label> nameText_, levelText_, orderPriceText_, upgradePriceText_;
};
FIELDS(GourmetDishUI, icon_, locked_, nameText_, levelText_, orderPriceText_, upgradePriceText_)

/// Lets the player choose which of the dishes that the gourmet has tasted gets cheaper upgrades. It learns of them by
/// the `GourmetOfferedEvent`, and answers with a `GourmetOfferAcceptedEvent`.
class GourmetOfferUI final : public OfferUIItemMono {
  DESCRIBED(GourmetOfferUI);
  const std::string& Title() const override { return Boosts().GourmetBoostUI().title; }
  void OnAwake() override;
  void Show(const IBoostData&, Subscriptions& whileOpen) override;
  bool CanBeAccepted() const override { return !Chosen().empty(); }
  void OfferAccepted() override { signals_->fire(GourmetOfferAcceptedEvent{Chosen()}); }
  void Choose(std::size_t dish);
  std::vector<std::string> Chosen() const;
  /// It may have reached its last level since it was ordered.
  bool CanGetBetter(std::size_t dish) const {
    return dish < data_.FoodAccessors.size() && !data_.FoodAccessors[dish]->ReachedMaxUpgrade();
  }
  // The bounds tests let Show ask about dish 1 when only one was ordered: the answer is then
  // false.
  bool IsReady(std::size_t dish) const {
    return dish < data_.FoodStatus.size() && data_.FoodStatus[dish] && CanGetBetter(dish);
  }

  std::vector<Ref<GourmetDishUI>> dishes_;
  std::string chooseRecipeRemoteConfigKey_;

  SignalBus* signals_ = nullptr;
  const IRemoteConfig* config_ = nullptr;
  GourmetOfferedEvent data_;
  bool isBoostEffectBothRecipes_ = false;
  Subscription listening_;
  WANTS(GourmetOfferUI, signals_, maybe(config_));
};
FIELDS_OF(GourmetOfferUI, OfferUIItemMono, dishes_, chooseRecipeRemoteConfigKey_)

void GourmetOfferUI::OnAwake() {
  // Without a config the flag is false, so two ready dishes mean a choice.
  isBoostEffectBothRecipes_ = config_ && config_->value(chooseRecipeRemoteConfigKey_).truth();
  listening_ = signals_->on<GourmetOfferedEvent>([this](const GourmetOfferedEvent& event) { data_ = event; });
}

void GourmetOfferUI::Show(const IBoostData&, Subscriptions& whileOpen) {
  const GourmetBoostUIVisualData& looks = Boosts().GourmetBoostUI();
  bool areBothReady = IsReady(0) && IsReady(1), isChoice = areBothReady && !isBoostEffectBothRecipes_;
  // Picks the dish to give when they are not both ready. If dish 0 alone is ready, it is 0. If
  // neither is, it is 1 as long as that one can still get better, else 0; isOffered below then
  // still asks that the picked dish can get better.
  std::size_t only = IsReady(0) || !CanGetBetter(1) ? 0 : 1;
  descriptionText_->setKey("World/" + (isChoice ? looks.descriptionTwoFoodsReady : looks.descriptionOneFoodReady),
                           {{"Amount", PercentOff(Boosts().BoostedGourmetPriceMultiplier())}});
  for (std::size_t i = 0; i < dishes_.size(); ++i) {
    bool isOrdered = i < data_.FoodAccessors.size(), isOffered = areBothReady || (i == only && CanGetBetter(i));
    Toggle& choice = dishes_[i]->Choice();
    dishes_[i]->object().setActive(isOrdered);
    // With a choice to make, both toggles start off, so Chosen is empty and CanBeAccepted false
    // until Choose runs. Otherwise what is offered starts on and can be accepted at once.
    choice.setQuietly(isOrdered && isOffered && !isChoice);
    if (!isOrdered) continue;
    dishes_[i]->Show(*data_.FoodAccessors[i], isOffered, looks);
    choice.setInteractable(isOffered);  // or the dish that he gets would be grey
    // Without a choice, a tap would switch off a dish that is given anyway, so it is put back on.
    whileOpen += choice.changed().add(
        [this, i, isChoice](bool) { isChoice ? Choose(i) : dishes_[i]->Choice().setQuietly(true); });
  }
}

void GourmetOfferUI::Choose(std::size_t dish) {
  for (std::size_t i = 0; i < dishes_.size(); ++i) dishes_[i]->Choice().setQuietly(i == dish);
  // Comes after the toggles are set, because the popup answers by asking CanBeAccepted, which
  // reads them.
  ChoiceChanged()();
}

std::vector<std::string> GourmetOfferUI::Chosen() const {
  std::vector<std::string> chosen;
  for (std::size_t i = 0; i < std::min(dishes_.size(), data_.FoodAccessors.size()); ++i)
    if (dishes_[i]->Choice().isOn()) chosen.push_back(data_.FoodAccessors[i]->Identifier());
  return chosen;
}

}  // namespace ladle::world::inline ui
