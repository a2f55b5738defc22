/*
 * Shows a recipe's level progress, order price and next reward, with a preview of the upgrade on
 * offer. Bind() and Refresh() share one path: Fill() moves the bar, and the rest is written anew
 * from the data. lastLevel_ and lastThreshold_ remember what the bar last showed, which decides
 * whether it moves and whether it first runs to its end.
 */
#include "game/screens/recipes/recipe_progress_ui.hpp"

#include <algorithm>

#include "engine/paint/markup.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "engine/ui/graphics/label.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/presentation/widgets/fill_bar.hpp"
#include "game/screens/recipes/recipe_ui_data.hpp"
#include "game/world_core/economy_accessor.hpp"
#include "kernel/text.hpp"

namespace ladle::world::inline ui {

FIELDS(RecipeProgressUI, progressArea_, bar_, upgradeableLevelAmount_, nextThresholdText_, rewardText_, orderPriceText_,
       goal_, star_, maxUpgradePointer_, confetti_, greenTextColor_, upgradeScale_, goalWidth_)

void RecipeProgressUI::Bind(const RecipeUIData& data) {
  // Goes first, as it records the level: Refresh() then sees no change and does not let the bar
  // glide from the previous recipe's value.
  Fill(data, true);
  Refresh(data);
}

void RecipeProgressUI::Refresh(const RecipeUIData& data) {
  if (data.RecipeLevel != lastLevel_) Fill(data, false);
  bar_->setTone(data.Max ? Gauge::Tone::Claim : Gauge::Tone::Buy);
  Rectangle& bar = need<Rectangle>(bar_->object());
  // At the last level the bar takes its full width; before that it is 310 narrower to leave room
  // for the goal.
  if (float less = data.Max ? 0 : -goalWidth_; less != bar.sizeDelta().x) bar.setSizeDelta({less, bar.sizeDelta().y});
  goal_->setActive(!data.Max);
  orderPriceText_->setText(OrderPriceText(data));
  nextThresholdText_->setText(std::to_string(data.RecipeNextThreshold));
  rewardText_->setText(RewardText(data));
  ShowPreview(data);
}

void RecipeProgressUI::Fill(const RecipeUIData& data, bool isInstant) {
  constexpr int percent = 100;
  // A threshold without levels counts as full, which also keeps the division below from dividing
  // by zero.
  bool isFull = data.Max || data.TotalLevelsInThreshold == 0;
  // The bar runs over its top when it is given less than before, also on its way from one threshold to the next.
  if (!isInstant && !isFull && data.RecipeNextThreshold != lastThreshold_) progressArea_->SetValue(percent);
  // Two levels out of five give 40 percent.
  progressArea_->SetValue(isFull ? percent : percent * data.RecipeLevelInThreshold / data.TotalLevelsInThreshold,
                          {.forceInstant = isInstant, .max = isFull});
  lastLevel_ = data.RecipeLevel;
  lastThreshold_ = data.RecipeNextThreshold;
}

void RecipeProgressUI::ShowPreview(const RecipeUIData& data) {
  int levels = data.UpgradeLevels();
  auto share = [&](int more) {
    // At least 1 is used as the divisor, since the total can be 0.
    return float(data.RecipeLevelInThreshold + more) / float(std::max(data.TotalLevelsInThreshold, 1));
  };
  bar_->setPreview(levels > 0 ? share(levels) : 0);
  maxUpgradePointer_->setActive(data.IsMaxUpgrade && levels > 0 && data.IsMaxUpgradeAvailable);
  upgradeableLevelAmount_->setText(levels > 0 ? "+" + std::to_string(levels) : "");
  // Right of what it would add, or on that where the star leaves no room
  Rectangle& amount = need<Rectangle>(upgradeableLevelAmount_->object());
  const float beside = share(levels) + 0.09f, rightmost = 0.84f;
  // At level 2 of 10 with 3 more, the text stands at 0.5 + 0.09 = 0.59 of the width. At level 4
  // with 5 more, 0.99 is too far right, so it goes to the middle of the added part, 0.65.
  float middle = beside <= rightmost ? beside : std::min((share(0) + share(levels)) / 2, rightmost);
  amount.setAnchoredPosition({middle * need<Rectangle>(bar_->object()).size().x, amount.anchoredPosition().y});
}

std::string RecipeProgressUI::IconOf(const CurrencyValue& value) const {
  return iconTag(economy_->Get(value.Identifier()).IconAddress());
}

// Either part can be absent: a multiplier of 1 and a reward of zero are not shown, and the gap
// between them appears only when both are.
std::string RecipeProgressUI::RewardText(const RecipeUIData& data) const {
  const CurrencyValue& reward = data.RecipeNextThresholdCurrencyReward;
  std::string text;
  if (data.RecipeNextOrderPriceMultiplier != 1)
    text = IconOf(data.RecipeCurrentOrderPrice) + " ×" + toText(data.RecipeNextOrderPriceMultiplier);
  if (reward.Amount() == zeph::BigNum::Zero) return text;
  return text + (text.empty() ? "" : "  ") + IconOf(reward) + " +" + reward.Amount().GetReadableName();
}

std::string RecipeProgressUI::OrderPriceText(const RecipeUIData& data) const {
  std::string now =
      IconOf(data.RecipeCurrentOrderPrice) + " " + data.RecipeCurrentOrderPrice.Amount().GetReadableName();
  // With no levels to buy there is no gain to show, so the price stands alone.
  if (data.UpgradeLevels() == 0) return now;
  return now + " <sprite name=Gain> <color=#" + greenTextColor_ + ">" +
         data.UpgradedOrderPrice().Amount().GetReadableName() + "</color>";
}

void RecipeProgressUI::AnimateOrderPrice() {
  Pulse(orderPriceText_->object(), upgradeScale_);
}

void RecipeProgressUI::AnimateRewardText() {
  Pulse(rewardText_->object(), upgradeScale_);
  // The star swells more than the text: 1.18 squared is about 1.39.
  Pulse(*star_, upgradeScale_ * upgradeScale_);
}

void RecipeProgressUI::CelebrateThreshold() {
  AnimateRewardText();
  confetti_->play();
}

Rectangle& RecipeProgressUI::RewardPlace() const {
  return need<Rectangle>(rewardText_->object());
}

}  // namespace ladle::world::inline ui
