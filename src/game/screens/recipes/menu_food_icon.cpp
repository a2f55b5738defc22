/*
 * Draws one dish as a card and plays its movements. SetUpIcon takes over a recipe's data, while
 * ChangePrice replaces the price and its boost alone; both end in ShowPrice. Several parts, such
 * as the level, the price and the particles, may be absent and are then skipped, but the picture
 * must exist. DisappearOldRecipe leaves the picture shrunk, and hasDisappeared_ tells the next
 * SetUpIcon to restore it.
 */
#include "game/screens/recipes/menu_food_icon.hpp"

#include <cmath>
#include <numbers>

#include "engine/motion/object_tweens.hpp"
#include "engine/scene/need.hpp"
#include "engine/scene/object.hpp"
#include "engine/ui/graphics/box.hpp"
#include "engine/ui/graphics/canvas_particles.hpp"
#include "engine/ui/graphics/image_view.hpp"
#include "engine/ui/graphics/label.hpp"
#include "engine/ui/rectangle.hpp"
#include "foundation/assets/asset_icon.hpp"
#include "game/presentation/panels/pop.hpp"
#include "game/screens/recipes/recipe_ui_data.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

FIELDS(MenuFoodIcon, foodImage_, colorFrame_, lvlText_, priceText_, animationFrame_, lockedFrame_, inUseIcon_,
       priceBoostedIcon_, invitation_, best_, worst_, upgradeParticles_, coloursLevel_, bigScale_, bigScaleUse_,
       disappearDuration_, wiggle_)

namespace {

constexpr Colour boostedInk{0.49f, 0.3f, 0.78f};

// Accepts a part that this card does not have.
void Switch(const Ref<Object>& part, bool isOn) {
  if (part) part->setActive(isOn);
}

}  // namespace

Colour GroundOf(Colour theme) {
  return mix(theme, Colour(), 0.3f);
}

// Darkens each channel by its own factor: a grey of 0.5 becomes 0.38, 0.33 and 0.35.
Colour InkOf(Colour theme) {
  return {theme.r * 0.76f, theme.g * 0.66f, theme.b * 0.7f};
}

// What it shows

void MenuFoodIcon::SetUpIcon(const RecipeUIData& data) {
  // Done just after a disappearance, so an ordinary update does not cut off a running pulse. The
  // tween is killed first, or it would go on shrinking the restored picture.
  if (std::exchange(hasDisappeared_, false)) {
    KillTweens(foodImage_->object());
    foodImage_->object().setLocalScale({1, 1, 1});
  }
  Switch(lockedFrame_, false);
  Switch(animationFrame_, true);
  Switch(inUseIcon_, data.OnDeck);
  if (foodImage_->Icon() != data.RecipeIcon) foodImage_->SetIcon(data.RecipeIcon);
  if (colorFrame_) colorFrame_->setFill(GroundOf(data.RecipeColor));
  if (lvlText_) lvlText_->setArguments({{"0", std::to_string(data.RecipeLevel)}});
  if (lvlText_ && coloursLevel_) lvlText_->setColour(InkOf(data.RecipeColor));
  // The boost is not part of the data, so isBoosted_ stays as ChangePrice last set it.
  price_ = data.RecipeCurrentOrderPrice.Amount();
  ShowPrice();
}

void MenuFoodIcon::SetLocked() {
  Switch(lockedFrame_, true);
  Switch(animationFrame_, false);
}

void MenuFoodIcon::ChangePrice(zeph::BigNum price, bool isBoosted) {
  price_ = price;
  isBoosted_ = isBoosted;
  ShowPrice();
}

void MenuFoodIcon::ShowPrice() {
  if (!priceText_) return;
  priceText_->setText(price_.GetReadableName());
  priceText_->setColour(isBoosted_ ? std::optional(boostedInk) : std::nullopt);
  Switch(priceBoostedIcon_, isBoosted_);
}

ImageView& MenuFoodIcon::Picture() const {
  return *Ref(foodImage_->object().get<ImageView>());
}

Rectangle& MenuFoodIcon::FlyingIconPlace() const {
  return need<Rectangle>(foodImage_->object());
}

// How it moves

void MenuFoodIcon::UpgradeHappened() {
  Pulse(foodImage_->object(), bigScale_);
  if (upgradeParticles_) upgradeParticles_->play();
}

// Pulses the whole card, whereas an upgrade pulses the picture alone.
void MenuFoodIcon::FoodPlaced() {
  Pulse(object(), bigScaleUse_);
  if (upgradeParticles_) upgradeParticles_->play();
}

Task<> MenuFoodIcon::DisappearOldRecipe(CancelToken token) {
  hasDisappeared_ = true;
  // A pulse still running would change the same scale as the shrinking.
  KillTweens(foodImage_->object());
  scaleTo(foodImage_->object(), {0, 0, 1}, disappearDuration_).ease(Ease::InBack);
  // Returns a tenth of a second before the picture is gone, so the caller's next step overlaps the
  // end: a duration of 0.3 waits 0.2.
  co_await seconds(disappearDuration_ - 0.1, token);
}

void MenuFoodIcon::Animate() {
  // A repeated call leaves the running swing alone instead of starting it over.
  if (wiggling_.isAlive()) return;
  PopIn(*invitation_);
  auto swing = [this](float turns) {
    float angle = turns * 2 * std::numbers::pi_v<float>;
    // Two tilts to each side per loop, while the pivot below sways once. Both sines are zero at
    // either end, so the loop repeats without a jump.
    animationFrame_->setLocalEuler({0, 0, wiggle_ * std::sin(2 * angle)});
    need<Rectangle>(*invitation_).setPivot({0.5f, 0.5f + 0.06f * wiggle_ * std::sin(angle)});
  };
  wiggling_ = tweenValue(*this, 0, 1, 0.7, swing).ease(Ease::Linear).loops(Tween::forever);
}

void MenuFoodIcon::StopAnimating() {
  wiggling_.kill();
  // Killing the tween leaves the frame at whatever angle it had, so it is set straight here.
  animationFrame_->setLocalEuler({0, 0, 0});
  for (auto& mark : {invitation_, best_, worst_}) Switch(mark, false);
}

void MenuFoodIcon::Compare(bool isBest) {
  PopIn(isBest ? *best_ : *worst_);
}

}  // namespace ladle::world::inline ui
