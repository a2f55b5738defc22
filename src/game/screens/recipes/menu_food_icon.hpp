#pragma once
#include "engine/forward.hpp"
#include "engine/motion/tween.hpp"
#include "engine/scene/component.hpp"
#include "foundation/forward.hpp"
#include "game/data/values/currency_value.hpp"
#include "game/screens/recipes/forward.hpp"
#include "kernel/colour.hpp"
#include "kernel/describe.hpp"
#include "kernel/task.hpp"

namespace ladle {
class CanvasParticles;
}

namespace ladle::world::inline ui {

/// A dish on the colour of its kind: in a row, on a row's back, or as a slot of the deck. It shows what its prefab has
/// parts for.
class MenuFoodIcon final : public Component {
 public:
  void SetUpIcon(const RecipeUIData& data);
  /// A slot without a dish.
  void SetLocked();
  /// What guests pay now, and whether double coins are why. That holds for later dishes and levels too.
  void ChangePrice(zeph::BigNum price, bool isBoosted);

  void UpgradeHappened();
  void FoodPlaced();
  /// Ends a little before the picture has gone. It is back with the next SetUpIcon().
  Task<> DisappearOldRecipe(CancelToken token);
  /// Wiggles, to be chosen.
  void Animate();
  void StopAnimating();
  /// Advice for the choice: to keep it, or to swap it.
  void BestRecipeInDeck() { Compare(true); }
  void WorstRecipeInDeck() { Compare(false); }

  ImageView& Picture() const;
  Rectangle& FlyingIconPlace() const;

 private:
  DESCRIBED(MenuFoodIcon);
  void ShowPrice();
  void Compare(bool isBest);

  Ref<zeph::AssetIcon> foodImage_;
  // Each of the following may be missing.
  Ref<Box> colorFrame_;
  Ref<Label> lvlText_, priceText_;
  Ref<Object> animationFrame_, lockedFrame_, inUseIcon_, priceBoostedIcon_;
  Ref<Object> invitation_, best_, worst_;
  Ref<CanvasParticles> upgradeParticles_;
  bool coloursLevel_ = false;
  float bigScale_ = 1.22f, bigScaleUse_ = 1.14f, disappearDuration_ = 0.25f;
  float wiggle_ = 2.5f;  // degrees

  zeph::BigNum price_;
  bool isBoosted_ = false, hasDisappeared_ = false;
  Tween wiggling_;
};

/// A kind's colour, lighter for a ground and darker for words on paper.
Colour GroundOf(Colour theme);
Colour InkOf(Colour theme);

}  // namespace ladle::world::inline ui
