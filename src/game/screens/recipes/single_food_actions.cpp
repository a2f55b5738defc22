// What a recipe's row does when it is touched.
#include <algorithm>
#include <ranges>

#include "foundation/audio/zeph_audio_player.hpp"
#include "game/economy/accessors/product_line_accessor.hpp"
#include "game/economy/accessors/recipe_accessor.hpp"
#include "game/economy/service/menu_deck.hpp"
#include "game/presentation/cells/hc_spend_ui.hpp"
#include "game/presentation/cells/upgrade_button.hpp"
#include "game/presentation/widgets/haptic_player.hpp"
#include "game/presentation/widgets/money_button.hpp"
#include "game/presentation/widgets/purchase_widgets.hpp"
#include "game/production/ui/product_guide.hpp"
#include "game/screens/recipes/menu_food_icon.hpp"
#include "game/screens/recipes/menu_state_machine.hpp"
#include "game/screens/recipes/recipe_context_view_ui.hpp"
#include "game/screens/recipes/recipe_ingredients_ui.hpp"
#include "game/screens/recipes/recipe_progress_ui.hpp"
#include "game/screens/recipes/single_food_ui.hpp"
#include "game/world_core/events/analytics_events.hpp"
#include "game/world_core/events/analytics_text.hpp"
#include "kernel/signals.hpp"
#include "kernel/waits.hpp"

namespace ladle::world::inline ui {

// Upgrading

void SingleFoodUI::UpgradeRecipe(bool isRepeated) {
  // No levels means that the recipe is at its maximum or that the next level cannot be paid.
  if (!TakesTaps() || data_.UpgradeLevels() == 0) return;
  // A fresh press starts the notes from the beginning, while the repeats of a held button carry on
  // from the last one.
  if (!isRepeated) note_ = 0;
  // Kept from before the request, which replaces data_ on the way. CelebrateUpgrade needs the old
  // level to tell whether anything was bought.
  int level = data_.RecipeLevel;
  ReportUpgrade(data_.RecipeUpgradePrice, data_.IsMaxUpgrade ? data_.RecipeNextThreshold : level + 1);
  data_.Source->RequestRecipeUpgrade(data_.UpgradeLevels());
  CelebrateUpgrade(level);
}

void SingleFoodUI::OfferGemsForUpgrade() {
  if (!TakesTaps()) return;
  data_.Source->SendData();  // what he lacks changes with each coin, and nobody is told
  // The level is captured after the refresh above, so it belongs to the state that the dialog is
  // opened for.
  auto instantUpgrade = [this, level = data_.RecipeLevel](const CurrencyValue& soft, const CurrencyValue& hard) {
    // The dialog can stay open while the row changes. Exit leaves no source, and another level
    // means that the offer is out of date: opened at level 12, it buys nothing once the recipe is
    // at 13.
    if (!data_.Source || data_.RecipeLevel != level) return;
    ReportUpgrade(hard, level + 1);
    // One level even in the menu's mode, to match the single price that the dialog was given.
    data_.Source->RequestRecipeUpgrade(1, soft, hard);
    CelebrateUpgrade(level);
  };
  Menu().GemDialog().SetUp({.value = data_.RecipeUpgradePrice,  // as the button says, in either mode
                            .spendType = HCSpendType::Upgrade,
                            .spend = instantUpgrade,
                            .position = &upgradeButton_->object()});
}

void SingleFoodUI::ReportUpgrade(const CurrencyValue& cost, int level) {
  signals_->fire(UpgradeHappenedAnalyticsEvent{"Progression_Upgrade_Recipe", data_.RecipeIdentifier,
                                               AnalyticsText(cost), level, Menu().ScreenSequenceID()});
}

/// The request has refreshed the row already.
void SingleFoodUI::CelebrateUpgrade(int levelBefore) {
  // A request that was turned down leaves the level as it was, and then there is nothing to
  // celebrate.
  if (data_.RecipeLevel <= levelBefore) return;
  icon_->UpgradeHappened();
  progress_->AnimateOrderPrice();
  haptic_->Play();
  // Zero means that a threshold has just been reached. Between 10 and 25, level 24 stands at 14
  // and plays the next note, while level 25 stands at 0, resets the notes and celebrates.
  if (data_.RecipeLevelInThreshold != 0) return upgradeHappenedAudioPlayer_->PlayNote(note_++);
  note_ = 0;
  progress_->CelebrateThreshold();
  thresholdSurpassedAudioPlayer_->Play();
}

// Unlocking

void SingleFoodUI::UnlockPressed() {
  if (!TakesTaps() || data_.Unlocked) return;
  // Asked before the price, so that no gems are offered for a dish whose products are still
  // missing.
  if (!data_.IngredientsFulfilled) return SetMissingText();
  if (data_.UnlockCanBeAfforded) {
    ReportUnlock(data_.RecipeUnlockPrice);
    data_.Source->RequestRecipeUnlock();
    return unlockHappenedAudioPlayer_->Play();
  }
  auto instantUnlock = [this](const CurrencyValue& soft, const CurrencyValue& hard) {
    // The recipe may have been unlocked while the dialog was open, or the row emptied by Exit; in
    // both cases nothing is spent or reported.
    if (!data_.Source || data_.Unlocked) return;
    ReportUnlock(hard);
    data_.Source->RequestRecipeUnlock(soft, hard);
    unlockHappenedAudioPlayer_->Play();
  };
  Menu().GemDialog().SetUp({.value = data_.RecipeUnlockPrice,
                            .spendType = HCSpendType::Unlock,
                            .spend = instantUnlock,
                            .position = &lockedStateMoneyButton_->object(),
                            .constHC = data_.RecipeUnlockPriceHC.Amount()});
}

void SingleFoodUI::ReportUnlock(const CurrencyValue& cost) {
  signals_->fire(UnlockHappenedAnalyticsEvent{"Progression_Unlock_Recipe", data_.RecipeIdentifier, AnalyticsText(cost),
                                              Menu().ScreenSequenceID()});
}

void SingleFoodUI::SetMissingText() {
  // Finds the first locked ingredient in the row's order. With the flags true, false, false it
  // points at index 1, which fits because ingredients_ was shown the same list.
  auto missing = std::ranges::find(data_.Ingredients, false, &IngredientUIData::IsUnlocked);
  if (missing == data_.Ingredients.end()) return;
  ingredients_->PointAt(std::size_t(missing - data_.Ingredients.begin()));
  Say("ME_Missing", {}, {{"product", "World/" + missing->Name}});
  refusedAudioPlayer_->Play();
}

// The deck

void SingleFoodUI::UseRecipe() {
  // Asks for interactable_ alone and not TakesTaps, so a row locked for a tutorial can still be
  // put on the deck.
  if (!interactable_ || !data_.Unlocked) return;
  if (data_.OnDeck) return Say("ME_AlreadyInDeck");
  // The menu may refuse, and up to here nothing in the row has changed that would have to be
  // undone.
  if (!Menu().FoodClicked(*this)) return;
  // Stays off until CloseUseState, which also keeps TakesTaps false, so the row cannot buy
  // anything while its back is showing.
  interactable_ = false;
  Menu().ScrollTo(data_.RecipeIdentifier, turnDuration_);
  icon_->UpgradeHappened();
  // Filled before the turn, because the back becomes visible with the first degree.
  useIcon_->SetUpIcon(data_);
  TurnTo(180);
  // A new source for each use, since CloseUseState may have cancelled the last one and its token
  // would end the wait at once.
  using_ = {};
  WaitForTurn(using_.token()).forget();
}

Task<> SingleFoodUI::WaitForTurn(CancelToken token) {
  // As long as the turn itself, so the menu changes its state when the back has come round. A
  // cancelled wait ends here and leaves that state alone.
  if (!co_await seconds(turnDuration_, token).quietly()) co_return;
  RecipeContextViewStateMachine& modes = Menu().StateMachine();
  modes.Report(RecipeContextViewStateMachine::DeckStep::Begun, data_.RecipeIdentifier);
  modes.ChangeToUseClickedState(data_.RecipeIdentifier);
}

void SingleFoodUI::CloseUseState() {
  // Cancelled first, so that a wait still running cannot put the menu into the use state for a row
  // that is turning back.
  using_.cancel();
  interactable_ = true;
  TurnTo(0);
}

void SingleFoodUI::OnIconClicked() {
  Menu().CancelReplacementClicked();
}

// Explaining

void SingleFoodUI::OnLockedIconClicked() {
  // The first dishes bring their place on the menu along; any other takes the place of one.
  auto first = recipes_->GetAllRecipeIdentifiers() | std::views::take(MAX_RECIPES_AT_DECK);
  Say(std::ranges::count(first, data_.RecipeIdentifier) ? "ME_DeckLocked" : "ME_UnlockFirst");
}

void SingleFoodUI::OnRewardsClicked() {
  progress_->AnimateRewardText();
  Say("ME_Rewards");
}

void SingleFoodUI::OnOrderPriceClicked() {
  progress_->AnimateOrderPrice();
  Say("ME_OrderPrice");
}

void SingleFoodUI::GoToProductLine(int index) {
  // Sent before the check, so taps that the row then ignores are counted too.
  signals_->fire(UIClickAnalyticsEvent{"Visual_ClickUI_ProductButton", "on", Menu().ScreenSequenceID()});
  if (!TakesTaps()) return;
  // An index outside the list throws here instead of reading past its end.
  const IngredientUIData ingredient = data_.Ingredients.at(std::size_t(index));  // the row is let go on the way
  if (SayWhatComesBefore(lines_->Get(ingredient.Line))) return refusedAudioPlayer_->Play();
  guide_->GoTo(ingredient.Identifier, "RecipeIngredient");
}

/// The restaurant offers its lines one after the other, each from its level on, and the menu is no way round that.
bool SingleFoodUI::SayWhatComesBefore(const ProductLineAccessor& line) {
  if (line.IsUnlocked()) return false;
  const ProductLineAccessor* next = guide_->NextLineToBuild();
  // Compared by address, so the guide and lines_ have to hand out the same object for a line. If
  // another line is due, that one is named; if this one is due but its level is not reached, the
  // level is named; otherwise the way is free.
  if (next != &line)
    Say("ME_LineFirst", {}, {{"line", "World/" + next->DisplayName()}});
  else if (!line.PrerequisitesFulfilled())
    Say("ME_LevelFirst", {{"0", std::to_string(line.UnlockLevel())}});
  else
    return false;
  return true;
}

}  // namespace ladle::world::inline ui
