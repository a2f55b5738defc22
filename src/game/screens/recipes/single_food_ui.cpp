/*
 * Draws one row of the menu from a snapshot and turns it between front and back. Bind takes on a
 * recipe and Refresh a newer state of the same one; both keep the snapshot in data_ and end in
 * SetUpInformation, which fills the locked or the unlocked face from it. Exit empties the row for
 * its next use. The faces reach the gem dialog through Menu, so the row has to sit below a
 * RecipeContextViewUI before it is bound.
 */
#include "game/screens/recipes/single_food_ui.hpp"

#include "engine/motion/object_tweens.hpp"
#include "foundation/audio/zeph_audio_player.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/boosts/boost_accessors.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/cells/unlock_countdown.hpp"
#include "game/presentation/cells/upgrade_button.hpp"
#include "game/presentation/widgets/floating_text.hpp"
#include "game/presentation/widgets/haptic_player.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/two_sided_rotateable.hpp"
#include "game/screens/recipes/menu_food_icon.hpp"
#include "game/screens/recipes/recipe_context_view_ui.hpp"
#include "game/screens/recipes/recipe_ingredients_ui.hpp"
#include "game/screens/recipes/recipe_progress_ui.hpp"
#include "game/world_core/economy_accessor.hpp"

namespace ladle::world::inline ui {

FIELDS(SingleFoodUI, lockedState_, unlockedState_, useState_, backgroundFrame_, onDeckFrame_, useButton_,
       useDummyButton_, maxButton_, productLabel_, icon_, lockedIcon_, useIcon_, ingredients_, progress_, timer_,
       comesAfter_, upgradeButton_, lockedStateMoneyButton_, floatingText_, twoSidedRotateable_,
       upgradeHappenedAudioPlayer_, thresholdSurpassedAudioPlayer_, unlockHappenedAudioPlayer_, refusedAudioPlayer_,
       haptic_, lockedColor_, normalColor_, turnDuration_)
METHODS(SingleFoodUI, UseRecipe, UnlockPressed, GoToProductLine, OnIconClicked, OnLockedIconClicked, OnRewardsClicked,
        OnOrderPriceClicked)

void SingleFoodUI::created() {
  // Made once for the row and not for each recipe; the handlers read data_ when they are called
  // and so follow whatever is bound by then.
  listening_ += upgradeButton_->UpgradeWanted().add([this](bool isRepeated) { UpgradeRecipe(isRepeated); });
  listening_ += upgradeButton_->GemsWanted().add([this] { OfferGemsForUpgrade(); });
}

void SingleFoodUI::disabled() {
  // Completed and not killed, so that a row switched off in mid-turn does not come back standing
  // at a slant.
  if (!isEnding()) turning_.complete();  // or there are no faces to turn any more
}

RecipeContextViewUI& SingleFoodUI::Menu() const {
  return *Ref(object().getAbove<RecipeContextViewUI>());
}

MenuFoodIcon& SingleFoodUI::UseIcon() const {
  return *useIcon_;
}

Rectangle& SingleFoodUI::GetThresholdRewardFlightStartTransform() const {
  return progress_->RewardPlace();
}

// Which recipe it shows

void SingleFoodUI::Bind(const RecipeUIData& data) {
  data_ = data;
  object().setName(data.RecipeIdentifier);
  productLabel_->setKey("World/" + data.RecipeName);
  // A message still floating would belong to the recipe shown before.
  floatingText_->object().setActive(false);
  ingredients_->Show(data);
  if (data.Unlocked) progress_->Bind(data);
  SetUpInformation();
}

void SingleFoodUI::Refresh(const RecipeUIData& data) {
  // These two need the full way: only Bind fills the ingredients, and progress_ is not bound while
  // the recipe is locked.
  if (data.Unlocked != data_.Unlocked || data.Ingredients != data_.Ingredients) return Bind(data);
  // The new snapshot is stored even if it looks the same, so that fields outside the comparison,
  // such as RecipeUnlockPriceHC, stay current for the gem dialog.
  if (std::exchange(data_, data) == data) return;
  if (data.Unlocked) progress_->Refresh(data);
  SetUpInformation();
}

void SingleFoodUI::Exit() {
  RecipeContextViewUI& menu = Menu();
  // Done while data_ still names the recipe. The turn is completed further down, so that one
  // started by this cancelling does not run on in a spare row.
  if (menu.FoodInUse() == this) menu.CancelReplacement();
  menu.GemDialog().CloseCommonUI(upgradeButton_->object());
  menu.GemDialog().CloseCommonUI(lockedStateMoneyButton_->object());
  turning_.complete();
  upgradeButton_->LetGo();
  objectsLocked_ = false;
  // Without a source TakesTaps is false, and the callbacks given to the gem dialog stop at their
  // first check.
  data_ = {};
  object().setName("Spare");
}

// Its faces

void SingleFoodUI::SetUpInformation() {
  lockedState_->setActive(!data_.Unlocked);
  unlockedState_->setActive(data_.Unlocked);
  onDeckFrame_->setActive(data_.Unlocked && data_.OnDeck);
  backgroundFrame_->setFill(data_.Unlocked ? normalColor_ : lockedColor_);
  data_.Unlocked ? ShowUnlocked() : ShowLocked();
}

void SingleFoodUI::ShowLocked() {
  MoneyButton& button = *lockedStateMoneyButton_;
  const CurrencyValue& price = data_.RecipeUnlockPrice;
  bool canUnlock = data_.UnlockCanBeAfforded && data_.IngredientsFulfilled;
  lockedIcon_->SetUpIcon(data_);
  // Button, countdown and the note about the dish before exclude each other: a running timer hides
  // the other two, and without one PrerequisitesFulfilled decides between them.
  bool isOnItsWay = timer_->Follow(UnlockType::Recipe, data_.RecipeIdentifier);
  button.object().setActive(data_.PrerequisitesFulfilled && !isOnItsWay);
  button.SetPrice(price.Amount(), {canUnlock, data_.IngredientsFulfilled},
                  economy_->Get(price.Identifier()).IconAddress());
  // Once coins are enough, an open offer to pay with gems has lost its purpose.
  if (canUnlock) Menu().GemDialog().CloseCommonUI(button.object());
  comesAfter_->object().setActive(!data_.PrerequisitesFulfilled && !isOnItsWay);
  NameTheDishBefore();
}

void SingleFoodUI::NameTheDishBefore() {
  // Names only the first prerequisite that is still locked. If there is none, the label keeps its
  // old arguments.
  for (const std::string& before : recipes_->Get(data_.RecipeIdentifier).PrerequisiteRecipes())
    if (const RecipeAccessor& dish = recipes_->Get(before); !dish.IsUnlocked())
      return comesAfter_->setArguments({}, {{"dish", "World/" + dish.RecipeName()}});
}

void SingleFoodUI::ShowUnlocked() {
  UpgradeButton& button = *upgradeButton_;
  icon_->SetUpIcon(data_);
  useButton_->setActive(!data_.OnDeck);
  useDummyButton_->setActive(data_.OnDeck);
  maxButton_->setActive(data_.Max);
  button.object().setActive(!data_.Max);
  if (data_.Max || data_.UpgradeCanBeAfforded) Menu().GemDialog().CloseCommonUI(button.object());
  // The button is hidden at the maximum, so it needs no price.
  if (data_.Max) return;
  button.Show(data_.UpgradePrice(), data_.UpgradeCanBeAfforded,
              data_.Boosted ? std::optional(boosts_->BoostedGourmetPriceMultiplier()) : std::nullopt);
}

void SingleFoodUI::Say(const std::string& key, TextArguments values, TextArguments keys) {
  floatingText_->Text().setKey("Recipes/" + key, std::move(values), std::move(keys));
  floatingText_->Float();
}

void SingleFoodUI::TurnTo(float degrees) {
  // Killed where it stands, so the new turn starts from the angle in turn_. Closed at 120 degrees,
  // the row goes from 120 to 0, again in the full turnDuration_.
  turning_.kill();
  turning_ =
      tweenValue(*this, turn_, degrees, turnDuration_, [this](float now) { ShowTurn(now); }).ease(Ease::InOutSine);
}

void SingleFoodUI::ShowTurn(float degrees) {
  turn_ = degrees;
  twoSidedRotateable_->SetRotation(degrees);
  // The back is active at every angle above 0 and goes only when the front is fully round again.
  useState_->setActive(degrees > 0);
}

}  // namespace ladle::world::inline ui
